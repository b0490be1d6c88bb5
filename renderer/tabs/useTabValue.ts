import { useCallback } from 'react';
import { uiStateVar } from '../data/reactiveVars';
import { tabValuesOf, uiOperations, useUiState } from './uiState';

/** The returned function also works after the tab's screen was unmounted. `fallback` must be a constant. */
export function useTabValue<Value>(tabId: string, name: string, fallback: Value) {
  const value = useUiState((ui) => (tabValuesOf(ui, tabId)[name] as Value | undefined) ?? fallback);
  const read = useCallback(
    () => (tabValuesOf(uiStateVar(), tabId)[name] as Value | undefined) ?? fallback,
    [tabId, name, fallback],
  );
  const update = useCallback(
    (change: (value: Value) => Value) => {
      // If the tab has been closed, a late response must not store data for it.
      if (!uiStateVar().activeTabs.some((tab) => tab.tabId === tabId)) return;
      uiOperations.setActiveTabsData({ tabId, values: { [name]: change(read()) } });
    },
    [tabId, name, read],
  );
  return [value, update, read] as const;
}
