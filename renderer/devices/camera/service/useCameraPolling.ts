import { useCallback, useEffect, useRef, useState } from 'react';

const ASSIGNMENT_CHANGED = 'vistrel-assignment-changed';

/** Lets every list and panel of cameras read again. */
export function notifyVistrelAssignmentChanged(): void {
  window.dispatchEvent(new Event(ASSIGNMENT_CHANGED));
}

/** Reads from the service, and answers how to show what it read: that is called only for the newest read. */
type Read = () => Promise<() => void>;

/**
 * Reads at once, at intervals while the page is in view, and when an assignment has changed. Another `read` begins
 * anew; with null nothing is read.
 */
export function useCameraPolling(read: Read | null, intervalMs: number) {
  const running = useRef<object | null>(null);
  const [failure, setFailure] = useState<{ read: Read; error: unknown } | null>(null);

  const load = useCallback(() => {
    if (!read) return;
    const request = {};
    running.current = request;
    const settle = (show: (() => void) | null, error?: unknown) => {
      if (running.current !== request) return;
      running.current = null;
      setFailure(show ? null : { read, error });
      show?.();
    };
    read().then(settle, (error: unknown) => settle(null, error));
  }, [read]);

  useEffect(() => {
    if (!read) return;
    load();
    const timer = setInterval(() => {
      if (document.visibilityState === 'visible' && !running.current) load();
    }, intervalMs);
    window.addEventListener(ASSIGNMENT_CHANGED, load);
    return () => {
      running.current = null;
      clearInterval(timer);
      window.removeEventListener(ASSIGNMENT_CHANGED, load);
    };
  }, [read, load, intervalMs]);

  return { load, error: failure?.read === read ? failure.error : null };
}
