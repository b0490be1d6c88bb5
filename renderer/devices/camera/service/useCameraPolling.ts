import { useCallback, useEffect, useRef, useState } from 'react';

const ASSIGNMENT_CHANGED = 'vistrel-assignment-changed';

/** Makes all lists and panels of cameras reload their data. */
export function notifyVistrelAssignmentChanged(): void {
  window.dispatchEvent(new Event(ASSIGNMENT_CHANGED));
}

/** Loads data, and returns a function that shows it. The function is not called if the response is outdated. */
type Read = () => Promise<() => void>;

/** Calls `read` at regular intervals while the page is visible, and whenever a camera was assigned or moved. */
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
