import { useReactiveVar } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { isBackendThereVar } from '../../data/backendConnection';

/** At start the page is often there a moment before the backend. */
const PATIENCE = 3000;

/** Whether the local timing backend has been away for longer than a moment. */
export function useIsBackendAway(): boolean {
  const isThere = useReactiveVar(isBackendThereVar);
  const [isMissed, setIsMissed] = useState(false);

  useEffect(() => {
    if (isThere) return;
    const timer = setTimeout(() => setIsMissed(true), PATIENCE);
    return () => {
      clearTimeout(timer);
      setIsMissed(false);
    };
  }, [isThere]);
  return !isThere && isMissed;
}
