import { backendGraphqlUrl } from '../backendConnection';

const LONGEST_WAIT = 5000;

/** Sends a document with this very token. The GraphQL client always asks for the one of the moment. */
export async function tellBackend(idToken: string, query: string): Promise<void> {
  await fetch(backendGraphqlUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: idToken },
    body: JSON.stringify({ query }),
    redirect: 'error',
    // A sign-out may load the page anew.
    keepalive: true,
    signal: AbortSignal.timeout(LONGEST_WAIT),
  });
}
