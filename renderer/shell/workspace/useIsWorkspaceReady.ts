import { useLayoutEffect, useState } from 'react';
import { uiOperations } from '../../tabs/uiState';

let lastEvent = '';

/** The tabs are kept after a forced sign-out, but another event must never show them. */
export function useIsWorkspaceReady(eventToken: string): boolean {
  const [readyFor, setReadyFor] = useState('');
  useLayoutEffect(() => {
    if (eventToken && eventToken !== lastEvent) {
      uiOperations.clearUi();
      lastEvent = eventToken;
    }
    setReadyFor(eventToken);
  }, [eventToken]);
  return eventToken !== '' && readyFor === eventToken;
}
