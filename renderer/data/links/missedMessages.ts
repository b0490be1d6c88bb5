type Listener = () => void;

const listeners = new Set<Listener>();

/** Calls the listener when live messages may have been lost. The listener should reload its data. */
export function onMissedMessages(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function reportMissedMessages(): void {
  for (const listener of listeners) listener();
}

const CHECK_MS = 30_000;
/**
 * Timers of a background page may run up to a minute late, so a shorter delay does not prove that the computer slept.
 */
const SLEEP_MS = 120_000;

/** After a sleep, a connection may look open although it is dead. */
export function onWake(listener: Listener): () => void {
  let lastCheck = Date.now();
  const timer = setInterval(() => {
    const now = Date.now();
    if (now - lastCheck > SLEEP_MS) listener();
    lastCheck = now;
  }, CHECK_MS);
  return () => clearInterval(timer);
}
