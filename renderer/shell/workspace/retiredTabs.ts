import type { UiState } from '../../data/reactiveVars';

const RETIRED_TYPE = 'vistrel';

/** The record without tabs of a type that the workspace no longer shows; the same record when it has none. */
export function withoutRetiredTabs(state: UiState): UiState {
  const retired = state.activeTabs.filter((tab) => tab.tabType === RETIRED_TYPE).map((tab) => tab.tabId);
  if (retired.length === 0) return state;

  const activeTabs = state.activeTabs.filter((tab) => tab.tabType !== RETIRED_TYPE);
  const shownRemains = activeTabs.some((tab) => tab.tabIndex === state.activeTabIndex);
  return {
    ...state,
    activeTabs,
    activeTabsData: state.activeTabsData.filter((data) => !retired.includes(data.tabId)),
    activeTabIndex: shownRemains ? state.activeTabIndex : (activeTabs[0]?.tabIndex ?? '0'),
  };
}
