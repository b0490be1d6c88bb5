type Listener = () => void;

const listeners = new Set<Listener>();

/**
 * Calls the listener when live messages may have been lost during a disconnect. The listener should reload the data
 * that live messages normally keep up to date.
 */
export function onMissedMessages(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Called by a link when its connection is restored. */
export function reportMissedMessages(): void {
  for (const listener of listeners) listener();
}

const CHECK_MS = 30_000;
/**
 * Timers of a background page may run up to a minute late, so a shorter delay does not prove that the computer slept.
 */
const SLEEP_MS = 120_000;

/** Calls the listener after the computer has slept. A connection may then look open although it is dead. */
export function onWake(listener: Listener): () => void {
  let lastCheck = Date.now();
  const timer = setInterval(() => {
    const now = Date.now();
    if (now - lastCheck > SLEEP_MS) listener();
    lastCheck = now;
  }, CHECK_MS);
  return () => clearInterval(timer);
}
