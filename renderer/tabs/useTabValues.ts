import { tabValuesOf, uiOperations, useUiState } from './uiState';

/** The values that a tab keeps after it is closed, and a function that changes some of them. */
export function useTabValues<Values extends object>(tabId: string) {
  const kept = useUiState((ui) => tabValuesOf(ui, tabId)) as Partial<Values>;
  const keep = (values: Partial<Values>) => uiOperations.setActiveTabsData({ tabId, values });
  return [kept, keep] as const;
}
