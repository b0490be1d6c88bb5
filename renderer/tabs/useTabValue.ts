import { useCallback } from 'react';
import { uiStateVar, type UiState } from '../data/reactiveVars';
import { uiOperations, useUiState } from './uiState';

const valueOf = ({ activeTabsData }: UiState, tabId: string, name: string) =>
  activeTabsData.find((data) => data.tabId === tabId)?.values[name];

/** One value of a tab's data, which can be changed also after its screen has gone. Give a constant fallback. */
export function useTabValue<Value>(tabId: string, name: string, fallback: Value) {
  const value = useUiState((ui) => (valueOf(ui, tabId, name) as Value | undefined) ?? fallback);
  const update = useCallback(
    (change: (value: Value) => Value) => {
      const state = uiStateVar();
      // A late answer must not leave anything behind for a tab that was closed.
      if (!state.activeTabs.some((tab) => tab.tabId === tabId)) return;
      const present = (valueOf(state, tabId, name) as Value | undefined) ?? fallback;
      uiOperations.setActiveTabsData({ tabId, values: { [name]: change(present) } });
    },
    [tabId, name, fallback],
  );
  return [value, update] as const;
}
