type Listener = () => void;

const listeners = new Set<Listener>();

/** Live messages that came while the connection was down are lost: whoever shows what they tell reads it again. */
export function onMissedMessages(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** For a link whose connection has come back. */
export function reportMissedMessages(): void {
  for (const listener of listeners) listener();
}

const CHECK_MS = 30_000;
/** Timers of a page in the background may come a minute late. */
const SLEEP_MS = 120_000;

/** Calls after the computer has slept: a connection can look alive then, and be dead. */
export function onWake(listener: Listener): () => void {
  let lastCheck = Date.now();
  const timer = setInterval(() => {
    const now = Date.now();
    if (now - lastCheck > SLEEP_MS) listener();
    lastCheck = now;
  }, CHECK_MS);
  return () => clearInterval(timer);
}
