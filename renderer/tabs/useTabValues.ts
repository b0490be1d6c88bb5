import { tabValuesOf, uiOperations, useUiState } from './uiState';

/** Returns the values that are kept after a tab is closed, and a function to change them. */
export function useTabValues<Values extends object>(tabId: string) {
  const kept = useUiState((ui) => tabValuesOf(ui, tabId)) as Partial<Values>;
  const keep = (values: Partial<Values>) => uiOperations.setActiveTabsData({ tabId, values });
  return [kept, keep] as const;
}
