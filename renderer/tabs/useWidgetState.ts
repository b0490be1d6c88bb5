import { useCallback, useMemo } from 'react';
import { uiOperations, useUiState } from './uiState';

/**
 * The state of a dock or panel, kept until the page reloads, and a function that changes part of it. `defaults` must be
 * a constant.
 */
export function useWidgetState<State extends object>(widgetId: string, defaults: State) {
  const kept = useUiState(({ widgetStates }) => widgetStates[widgetId]);
  const state = useMemo<State>(() => ({ ...defaults, ...kept }), [defaults, kept]);
  const change = useCallback(
    (changes: Partial<State>) => uiOperations.setWidgetState(widgetId, changes),
    [widgetId],
  );
  return [state, change] as const;
}
