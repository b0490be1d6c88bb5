import { getIdToken } from '../session/authSession';
import { tellBackend } from '../session/tellBackend';

const INTERVAL = 30_000;

/**
 * Regularly sends the signed-in user's ID token to the backend, even while no screen sends requests. Errors are
 * ignored, because the next heartbeat follows soon.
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
