import { useLayoutEffect, useState } from 'react';
import { uiOperations } from '../../tabs/uiState';

let lastEvent = '';

/**
 * Whether the workspace of the open event may show. Tabs of the last event stay over a forced
 * sign-out, but another event must never get them.
 */
export function useOwnWorkspace(eventToken: string): boolean {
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
