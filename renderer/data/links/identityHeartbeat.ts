import { getIdToken } from '../session/authSession';
import { tellBackend } from '../session/tellBackend';

const INTERVAL = 30_000;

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
  const idToken = await getIdToken();
  if (idToken) await tellBackend(idToken, '{ __typename }');
}
