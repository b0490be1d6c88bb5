import { getIdToken } from '../session/authSession';
import { sendToBackend } from '../session/sendToBackend';

const INTERVAL_MS = 30_000;

/**
 * Regularly sends the user's ID token to the backend, even while no screen sends requests. Errors are ignored, because
 * the next heartbeat follows soon.
 */
export function startIdentityHeartbeat(): void {
  let isSending = false;

  async function sendHeartbeat() {
    if (isSending) return;
    isSending = true;
    await sendIdToken().catch(() => {});
    isSending = false;
  }

  void sendHeartbeat();
  setInterval(() => void sendHeartbeat(), INTERVAL_MS);
}

async function sendIdToken(): Promise<void> {
  const idToken = await getIdToken();
  if (idToken) await sendToBackend(idToken, '{ __typename }');
}
