import { backendGraphqlUrl } from '../backendConnection';

const TIMEOUT_MS = 5000;

/** Not sent through the GraphQL client, because that client always sends the current token. */
export async function sendToBackend(idToken: string, query: string): Promise<void> {
  await fetch(backendGraphqlUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: idToken },
    body: JSON.stringify({ query }),
    redirect: 'error',
    // Lets the request finish if a sign-out reloads the page.
    keepalive: true,
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
}
