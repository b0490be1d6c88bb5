import { useCallback, useMemo } from 'react';
import { uiOperations, useUiState } from './uiState';

/** What a dock or panel keeps as long as the page lasts, and a way to change some of it. Give constant defaults. */
export function useWidgetState<State extends object>(widgetId: string, defaults: State) {
  const kept = useUiState(({ widgetStates }) => widgetStates[widgetId]);
  const state = useMemo<State>(() => ({ ...defaults, ...kept }), [defaults, kept]);
  const change = useCallback(
    (changes: Partial<State>) => uiOperations.setWidgetState(widgetId, changes),
    [widgetId],
  );
  return [state, change] as const;
}
