import { useSyncExternalStore } from 'react';
import { initialUiState, uiStateVar, type UiState, type WorkspaceTabData } from '../data/reactiveVars';
import { isRecord } from '../domain/formats/isRecord';
import { closeParticipantDrawer, openParticipantDrawer } from './participantDrawerSlots';
import { TAB_TYPE, type NewTab } from './tabTypes';

/** Returns the current state. If called with a state, stores that state first. */
type UiStore = (state?: UiState) => UiState;

/**
 * When a tab of these types is closed, its data is deleted. Other tabs, such as grids, reopen as the operator left
 * them.
 */
const TYPES_CLEARED_ON_CLOSE: string[] = [
  TAB_TYPE.AGE_GROUPS,
  TAB_TYPE.GROUPS,
  TAB_TYPE.EVENT_SETTINGS,
  TAB_TYPE.EDIT_PARTICIPANT,
  TAB_TYPE.COURSE_DESIGNER,
];

/**
 * The workspace's state must not be changed in any other way. Each operation reads the current state when it is called.
 */
export function createUiOperations(store: UiStore) {
  const change = (changes: Partial<UiState>) => void store({ ...store(), ...changes });

  return {
    setShowLoginModal: (showLoginModal: boolean) => change({ showLoginModal }),
    setShowNewEventModal: (showNewEventModal: boolean) => change({ showNewEventModal }),
    setDrawerOpen: (drawerOpen: boolean) => change({ drawerOpen }),
    setSelectedRoute: (selectedRoute: string) => change({ selectedRoute }),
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

    /**
     * If a tab with the same `tabId` is already open, shows that tab. Participants open in the drawer if there is one.
     */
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

    /** Shows the oldest of the remaining tabs afterwards. */
    closeTab(tabIndex: string): void {
      const { activeTabs, activeTabsData, activeTabIndex } = store();
      const closed = activeTabs.find((tab) => tab.tabIndex === tabIndex);
      const clearsData = closed !== undefined && TYPES_CLEARED_ON_CLOSE.includes(closed.tabType);
      const remaining = activeTabs.filter((tab) => tab !== closed);
      change({
        activeTabs: remaining,
        activeTabsData: clearsData
          ? activeTabsData.filter((data) => data.tabId !== closed.tabId)
          : activeTabsData,
        activeTabIndex: remaining[0]?.tabIndex ?? activeTabIndex,
      });
    },

    setActiveTabsData({ tabId, values }: WorkspaceTabData): void {
      const { activeTabsData } = store();
      const old = activeTabsData.find((data) => data.tabId === tabId);
      const merged = { ...old?.values, ...values };
      if ('gridState' in merged) merged.gridState = stripGridPreferencePanel(merged.gridState);
      change({
        activeTabsData: [...activeTabsData.filter((data) => data !== old), { tabId, values: merged }],
      });
    },

    clearTabData(tabId: string): void {
      change({ activeTabsData: store().activeTabsData.filter((data) => data.tabId !== tabId) });
    },

    setShowConfirmationModal(
      showConfirmationModal: boolean,
      confirmationModalTitle = '',
      confirmationModalDescription = '',
      confirmationModalAction = '',
    ): void {
      change({
        showConfirmationModal,
        confirmationModalTitle,
        confirmationModalDescription,
        confirmationModalAction,
      });
    },

    setShowChangeModal(
      showChangeModal: boolean,
      changeModalTitle = '',
      changeModalDescription = '',
      changeModalAction = '',
      changeModalOptions: unknown[] = [],
    ): void {
      change({
        showChangeModal,
        changeModalTitle,
        changeModalDescription,
        changeModalAction,
        changeModalOptions,
      });
    },

    clearUi: () => void store(initialUiState),
  };
}

export const uiOperations = createUiOperations(uiStateVar);

/** The calling component renders again only if the selected part changes. */
export function useUiState<T>(select: (state: UiState) => T): T {
  return useSyncExternalStore(subscribeToUiState, () => select(uiStateVar()));
}

const NO_VALUES: WorkspaceTabData['values'] = {};

export function tabValuesOf({ activeTabsData }: UiState, tabId: string) {
  return activeTabsData.find((data) => data.tabId === tabId)?.values ?? NO_VALUES;
}

function subscribeToUiState(listener: () => void): () => void {
  let stop = uiStateVar.onNextChange(changed);
  function changed(): void {
    stop = uiStateVar.onNextChange(changed);
    listener();
  }
  return () => stop();
}

function stripGridPreferencePanel(gridState: unknown): unknown {
  if (!isRecord(gridState)) return gridState;
  const { preferencePanel: _panel, ...kept } = gridState;
  return kept;
}
