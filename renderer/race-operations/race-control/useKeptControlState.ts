import type { GridState } from '../../grids/gridHandle';
import { buildActiveTabsDataEntry } from '../../grids/panels/activeTabsData';
import { uiOperations, useUiState } from '../../tabs/uiState';

interface KeptControlState {
  classicalRaceControlGridState?: GridState;
  classicalRaceControlSelectedRows?: string[];
  classicalRaceControlShowLastArrivalsFirst?: boolean;
  raceControlGridState?: GridState;
  raceControlSelectedRows?: string[];
}

const NOTHING_KEPT: KeptControlState = {};

/** What a tab keeps of its control grid, and how to change one of these values. */
export function useKeptControlState(tabId: string) {
  const kept = useUiState(({ activeTabsData }) => {
    const data = activeTabsData.find((tab) => tab.tabId === tabId);
    return (data?.values ?? NOTHING_KEPT) as KeptControlState;
  });
  function keep<Key extends keyof KeptControlState>(key: Key, value: KeptControlState[Key]): void {
    uiOperations.setActiveTabsData(buildActiveTabsDataEntry(key, value, tabId));
  }
  return [kept, keep] as const;
}
