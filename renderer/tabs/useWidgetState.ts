import { useCallback, useMemo } from 'react';
import { uiOperations, useUiState } from './uiState';

/** The state is kept until the page is reloaded. `defaults` must be a constant. */
export function useWidgetState<State extends object>(widgetId: string, defaults: State) {
  const kept = useUiState(({ widgetStates }) => widgetStates[widgetId]);
  const state = useMemo<State>(() => ({ ...defaults, ...kept }), [defaults, kept]);
  const change = useCallback(
    (changes: Partial<State>) => uiOperations.setWidgetState(widgetId, changes),
    [widgetId],
  );
  return [state, change] as const;
}
