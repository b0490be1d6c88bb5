import { tabValuesOf, uiOperations, useUiState } from './uiState';

/** What a tab keeps also when it is closed and opened again, and a way to change some of it. */
export function useTabValues<Values extends object>(tabId: string) {
  const kept = useUiState((ui) => tabValuesOf(ui, tabId)) as Partial<Values>;
  const keep = (values: Partial<Values>) => uiOperations.setActiveTabsData({ tabId, values });
  return [kept, keep] as const;
}
