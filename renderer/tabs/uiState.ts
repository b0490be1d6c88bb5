import { useSyncExternalStore } from 'react';
import { initialUiState, uiStateVar, type UiState, type WorkspaceTabData } from '../data/reactiveVars';
import { isRecord } from '../domain/formats/isRecord';
import { closeParticipantDrawer, openParticipantDrawer } from './participantDrawerSlots';
import { TAB_TYPE, type NewTab } from './tabTypes';

/** Answers the record when called without one, else stores it. */
type UiStore = (state?: UiState) => UiState;

/** Closing a tab of these types forgets what the tab kept; grids come back as they were left. */
const FORGETTING_TYPES: string[] = [
  TAB_TYPE.AGE_GROUPS,
  TAB_TYPE.GROUPS,
  TAB_TYPE.EVENT_SETTINGS,
  TAB_TYPE.EDIT_PARTICIPANT,
  TAB_TYPE.COURSE_DESIGNER,
];

/** The only way to change the workspace's record. Every operation works on the record as it is when called. */
export function createUiOperations(store: UiStore) {
  const change = (changes: Partial<UiState>) => void store({ ...store(), ...changes });

  return {
    setDrawerOpen: (drawerOpen: boolean) => change({ drawerOpen }),
    setRouteAndDrawer: (selectedRoute: string, drawerOpen: boolean) => change({ selectedRoute, drawerOpen }),

    setWidgetState(widgetId: string, values: Record<string, unknown>): void {
      if (!widgetId) return;
      const { widgetStates } = store();
      change({ widgetStates: { ...widgetStates, [widgetId]: { ...widgetStates[widgetId], ...values } } });
    },

    getWidgetState<T>(widgetId: string, fallback: T): T {
      return (store().widgetStates[widgetId] as T | undefined) ?? fallback;
    },

    clearWidgetState(widgetId: string): void {
      if (!widgetId) return;
      const { [widgetId]: _cleared, ...widgetStates } = store().widgetStates;
      change({ widgetStates });
    },

    changeActiveTabIndex(tabIndex: string): void {
      const { activeTabs, activeTabIndex } = store();
      const isOpen = activeTabs.some((tab) => tab.tabIndex === tabIndex);
      change({ activeTabIndex: isOpen ? tabIndex : activeTabIndex });
    },

    /** Opens a tab, or shows the open tab of the same `tabId`. Participants open in their drawer where there is one. */
    createNewTab(newTab: NewTab, { bypassParticipantDrawer = false } = {}): void {
      const { activeTabs, tabIndex: counter } = store();
      const belongsInDrawer = newTab.tabType === TAB_TYPE.EDIT_PARTICIPANT && !bypassParticipantDrawer;

      const openTab = activeTabs.find((tab) => tab.tabId === newTab.tabId);
      if (openTab) {
        change({ activeTabIndex: openTab.tabIndex });
        if (belongsInDrawer) closeParticipantDrawer();
        return;
      }
      if (belongsInDrawer && openParticipantDrawer(newTab)) return;

      const tabIndex = String(counter);
      change({
        activeTabs: [...activeTabs, { ...newTab, tabProps: newTab.tabProps ?? {}, tabIndex }],
        activeTabIndex: tabIndex,
        tabIndex: counter + 1,
      });
    },

    renameTab(tabId: string, tabLabel: string): void {
      const { activeTabs } = store();
      const renamed = activeTabs.find((tab) => tab.tabId === tabId && tab.tabLabel !== tabLabel);
      if (renamed)
        change({ activeTabs: activeTabs.with(activeTabs.indexOf(renamed), { ...renamed, tabLabel }) });
    },

    /** Closes a tab and shows the oldest one left. */
    closeTab(tabIndex: string): void {
      const { activeTabs, activeTabsData, activeTabIndex } = store();
      const closed = activeTabs.find((tab) => tab.tabIndex === tabIndex);
      const forgets = closed !== undefined && FORGETTING_TYPES.includes(closed.tabType);
      const remaining = activeTabs.filter((tab) => tab !== closed);
      change({
        activeTabs: remaining,
        activeTabsData: forgets
          ? activeTabsData.filter((data) => data.tabId !== closed.tabId)
          : activeTabsData,
        activeTabIndex: remaining[0]?.tabIndex ?? activeTabIndex,
      });
    },

    /** Lays values over what a tab keeps; the tab need not be open. */
    setActiveTabsData({ tabId, values }: WorkspaceTabData): void {
      const { activeTabsData } = store();
      const old = activeTabsData.find((data) => data.tabId === tabId);
      const merged = { ...old?.values, ...values };
      if ('gridState' in merged) merged.gridState = stripGridPreferencePanel(merged.gridState);
      change({
        activeTabsData: [...activeTabsData.filter((data) => data !== old), { tabId, values: merged }],
      });
    },

    /** Back to an empty workspace, for leaving the event. */
    clearUi: () => void store(initialUiState),
  };
}

/** The operations over this page's workspace. */
export const uiOperations = createUiOperations(uiStateVar);

/** Reads a part of the workspace's record; renders again only when that part changes. */
export function useUiState<T>(select: (state: UiState) => T): T {
  return useSyncExternalStore(subscribeToUiState, () => select(uiStateVar()));
}

const NOTHING_KEPT: WorkspaceTabData['values'] = {};

/** What a tab keeps, open or not. */
export function tabValuesOf({ activeTabsData }: UiState, tabId: string) {
  return activeTabsData.find((data) => data.tabId === tabId)?.values ?? NOTHING_KEPT;
}

function subscribeToUiState(listener: () => void): () => void {
  let stop = uiStateVar.onNextChange(changed);
  function changed(): void {
    stop = uiStateVar.onNextChange(changed);
    listener();
  }
  return () => stop();
}

/** A grid's open column or filter panel is never stored with its state. */
function stripGridPreferencePanel(gridState: unknown): unknown {
  if (!isRecord(gridState)) return gridState;
  const { preferencePanel: _panel, ...kept } = gridState;
  return kept;
}
