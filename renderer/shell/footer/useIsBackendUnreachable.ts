/*
 * Reports the backend as unreachable only once an outage has lasted 3000 ms. Recovery cancels the
 * timer and clears the flag, so the next outage waits the full period again.
 */
import { useReactiveVar } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { isBackendReachableVar } from '../../data/backendConnection';

/** At startup, the page is often ready a moment before the backend. */
const GRACE_PERIOD = 3000;

export function useIsBackendUnreachable(): boolean {
  const isReachable = useReactiveVar(isBackendReachableVar);
  const [isOverdue, setIsOverdue] = useState(false);

  useEffect(() => {
    if (isReachable) return;
    const timer = setTimeout(() => setIsOverdue(true), GRACE_PERIOD);
    return () => {
      clearTimeout(timer);
      setIsOverdue(false);
    };
  }, [isReachable]);
  // Testing isReachable too gives false in the very render where the backend returns, before the
  // effect's cleanup has run.
  return !isReachable && isOverdue;
}
