import { beforeEach, describe, expect, it, vi } from 'vitest';
import { initialUiState, type UiState } from '../data/reactiveVars';
import { registerParticipantDrawerCloser, registerParticipantDrawerOpener } from './participantDrawerSlots';
import type { NewTab } from './tabTypes';
import { TAB_TYPE } from './tabTypes';
import { createUiOperations } from './uiState';

let state: UiState;
const store = (next?: UiState) => (next ? (state = next) : state);
const ui = createUiOperations(store);
const open = (tabId: string, tabType: string = TAB_TYPE.GROUPS) =>
  ui.createNewTab({ tabId, tabLabel: tabId, tabType } as NewTab);
const tabs = () => state.activeTabs.map((tab) => `${tab.tabIndex}:${tab.tabId}`);

beforeEach(() => {
  state = initialUiState;
  return () => {
    registerParticipantDrawerOpener();
    registerParticipantDrawerCloser();
  };
});

describe('tabs', () => {
  it('never reuses the index of a closed tab', () => {
    open('a');
    open('b');
    ui.closeTab('2');
    open('c');
    expect(tabs()).toEqual(['1:a', '3:c']);
    expect(state.activeTabIndex).toBe('3');

    ui.closeTab('3');
    expect(state.activeTabIndex).toBe('1');
    ui.clearUi();
    open('d');
    expect(tabs()).toEqual(['1:d']);
  });

  it('shows the existing tab if a tab with the same id is opened', () => {
    open('a');
    open('b');
    ui.createNewTab({ tabId: 'a', tabLabel: 'another label', tabType: TAB_TYPE.GROUPS });
    expect(state.activeTabs.map((tab) => tab.tabLabel)).toEqual(['a', 'b']);
    expect(state.activeTabIndex).toBe('1');
  });

  it('keeps the current tab if the new index belongs to no tab', () => {
    open('a');
    ui.changeActiveTabIndex('7');
    expect(state.activeTabIndex).toBe('1');
  });

  it('opens a participant in the drawer instead of a tab if there is a drawer', () => {
    const opener = vi.fn();
    const closer = vi.fn();
    registerParticipantDrawerOpener(opener);
    registerParticipantDrawerCloser(closer);
    const participant = { bib: '7' };
    const tab = {
      tabId: 'p7',
      tabLabel: '#7',
      tabType: TAB_TYPE.EDIT_PARTICIPANT,
      tabProps: { participant, participant_token: 'p7' },
    };

    ui.createNewTab(tab);
    expect(opener).toHaveBeenCalledWith({ participant, participant_token: 'p7' });
    expect(tabs()).toEqual([]);

    ui.createNewTab(tab, { bypassParticipantDrawer: true });
    expect(tabs()).toEqual(['1:p7']);
    expect(closer).not.toHaveBeenCalled();

    ui.createNewTab(tab);
    expect(closer).toHaveBeenCalledOnce();
  });
});

describe('data of a tab', () => {
  it('stays stored after a tab with a grid is closed', () => {
    open('grid', TAB_TYPE.PARTICIPANTS_ALL);
    open('course', TAB_TYPE.COURSE_DESIGNER);
    ui.setActiveTabsData({ tabId: 'grid', values: { gridState: { sort: 1 } } });
    ui.setActiveTabsData({ tabId: 'course', values: { hasUnsavedChanges: true } });
    ui.closeTab('1');
    ui.closeTab('2');
    expect(state.activeTabsData).toEqual([{ tabId: 'grid', values: { gridState: { sort: 1 } } }]);
  });

  it('is merged with the data that is already stored for the tab', () => {
    const gridState = { sort: 1, preferencePanel: { open: true } };
    ui.setActiveTabsData({ tabId: 'a', values: { gridState } });
    ui.setActiveTabsData({ tabId: 'b', values: {} });
    ui.setActiveTabsData({ tabId: 'a', values: { selected: [1] } });
    expect(state.activeTabsData).toEqual([
      { tabId: 'b', values: {} },
      { tabId: 'a', values: { gridState: { sort: 1 }, selected: [1] } },
    ]);
    expect(gridState.preferencePanel).toEqual({ open: true });
  });

  it('merges the new values of a widget with its stored values', () => {
    ui.setWidgetState('clock', { a: 1 });
    ui.setWidgetState('clock', { b: 2 });
    ui.setWidgetState('', { c: 3 });
    expect(state.widgetStates).toEqual({ clock: { a: 1, b: 2 } });
    ui.clearWidgetState('clock');
    expect(ui.getWidgetState('clock', 'none')).toBe('none');
  });
});
