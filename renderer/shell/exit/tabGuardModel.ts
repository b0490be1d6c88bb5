import type { UiState, WorkspaceTab } from '../../data/reactiveVars';
import { TAB_TYPE } from '../../tabs/tabTypes';

type Tabs = Pick<UiState, 'activeTabs' | 'activeTabsData'>;

export function hasUnsavedCourse(
  { activeTabsData }: Pick<Tabs, 'activeTabsData'>,
  tab: WorkspaceTab,
): boolean {
  return (
    tab.tabType === TAB_TYPE.COURSE_DESIGNER && tabValues(activeTabsData, tab).hasUnsavedChanges === true
  );
}

export function hasUnsavedParticipant(
  { activeTabsData }: Pick<Tabs, 'activeTabsData'>,
  tab: WorkspaceTab,
): boolean {
  return tabValues(activeTabsData, tab).hasUnsavedParticipantChanges === true;
}

export function firstUnsavedTab(tabs: Tabs): WorkspaceTab | undefined {
  return tabs.activeTabs.find((tab) => hasUnsavedCourse(tabs, tab) || hasUnsavedParticipant(tabs, tab));
}

function tabValues(activeTabsData: Tabs['activeTabsData'], { tabId }: WorkspaceTab): Record<string, unknown> {
  return activeTabsData.find((data) => data.tabId === tabId)?.values ?? {};
}
