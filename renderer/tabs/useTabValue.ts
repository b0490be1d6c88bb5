import { useCallback } from 'react';
import { uiStateVar } from '../data/reactiveVars';
import { tabValuesOf, uiOperations, useUiState } from './uiState';

/** One value of a tab's data, which can be changed also after its screen has gone. Give a constant fallback. */
export function useTabValue<Value>(tabId: string, name: string, fallback: Value) {
  const value = useUiState((ui) => (tabValuesOf(ui, tabId)[name] as Value | undefined) ?? fallback);
  const read = useCallback(
    () => (tabValuesOf(uiStateVar(), tabId)[name] as Value | undefined) ?? fallback,
    [tabId, name, fallback],
  );
  const update = useCallback(
    (change: (value: Value) => Value) => {
      // A late answer must not leave anything behind for a tab that was closed.
      if (!uiStateVar().activeTabs.some((tab) => tab.tabId === tabId)) return;
      uiOperations.setActiveTabsData({ tabId, values: { [name]: change(read()) } });
    },
    [tabId, name, read],
  );
  return [value, update, read] as const;
}
