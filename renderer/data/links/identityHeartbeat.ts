import { getIdToken } from '../session/authSession';
import { backendGraphqlUrl } from './desktopLink';

const INTERVAL = 30_000;
const BEAT_LIMIT = 5000;

/**
 * Shows the backend who is signed in, also while no screen asks it anything. Whatever it answers, the page goes on:
 * the next beat follows.
 */
export function startIdentityHeartbeat(): void {
  let isBeating = false;

  async function beat() {
    if (isBeating) return;
    isBeating = true;
    await presentIdentity().catch(() => {});
    isBeating = false;
  }

  void beat();
  setInterval(() => void beat(), INTERVAL);
}

async function presentIdentity(): Promise<void> {
  const signal = AbortSignal.timeout(BEAT_LIMIT);
  const idToken = await getIdToken();
  if (!idToken) return;
  await fetch(backendGraphqlUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: idToken },
    body: JSON.stringify({ query: '{ __typename }' }),
    redirect: 'error',
    signal,
  });
}
