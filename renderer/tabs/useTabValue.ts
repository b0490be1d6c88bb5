import { useCallback } from 'react';
import { uiStateVar, type UiState } from '../data/reactiveVars';
import { uiOperations, useUiState } from './uiState';

const valueOf = ({ activeTabsData }: UiState, tabId: string, name: string) =>
  activeTabsData.find((data) => data.tabId === tabId)?.values[name];

/** One value of a tab's data, which can be changed also after its screen has gone. Give a constant fallback. */
export function useTabValue<Value>(tabId: string, name: string, fallback: Value) {
  const value = useUiState((ui) => (valueOf(ui, tabId, name) as Value | undefined) ?? fallback);
  const read = useCallback(
    () => (valueOf(uiStateVar(), tabId, name) as Value | undefined) ?? fallback,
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
