import { useCallback } from 'react';
import { uiStateVar } from '../data/reactiveVars';
import { tabValuesOf, uiOperations, useUiState } from './uiState';

/**
 * One value of a tab's data. It can be updated even after the tab's screen has unmounted. `fallback` must be a
 * constant.
 */
export function useTabValue<Value>(tabId: string, name: string, fallback: Value) {
  const value = useUiState((ui) => (tabValuesOf(ui, tabId)[name] as Value | undefined) ?? fallback);
  const read = useCallback(
    () => (tabValuesOf(uiStateVar(), tabId)[name] as Value | undefined) ?? fallback,
    [tabId, name, fallback],
  );
  const update = useCallback(
    (change: (value: Value) => Value) => {
      // A late response must not store data for a closed tab.
      if (!uiStateVar().activeTabs.some((tab) => tab.tabId === tabId)) return;
      uiOperations.setActiveTabsData({ tabId, values: { [name]: change(read()) } });
    },
    [tabId, name, read],
  );
  return [value, update, read] as const;
}
