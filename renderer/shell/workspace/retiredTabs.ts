import type { UiState } from '../../data/reactiveVars';

const RETIRED_TYPE = 'vistrel';

/** Removes tabs of a type that no longer exists. Returns the same object if there are none. */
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
