import { uiOperations, useUiState } from './uiState';

const NOTHING_KEPT = {};

/** What a tab keeps also when it is closed and opened again, and a way to change some of it. */
export function useTabValues<Values extends object>(tabId: string) {
  const kept: Partial<Values> = useUiState(
    ({ activeTabsData }) => activeTabsData.find((tab) => tab.tabId === tabId)?.values ?? NOTHING_KEPT,
  );
  const keep = (values: Partial<Values>) => uiOperations.setActiveTabsData({ tabId, values });
  return [kept, keep] as const;
}
