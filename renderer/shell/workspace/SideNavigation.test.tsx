/*
 * Tests the navigation rail and the side drawer together, as they share the UI state and the hover
 * zones. Clicks, pointer events and focus changes go in through the DOM, and the results are read
 * from the state variable. Fake timers make the closing delay exact.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { uiStateVar } from '../../data/reactiveVars';
import { uiOperations } from '../../tabs/uiState';
import { renderInPage } from '../../testing/renderInPage';
import { SideDrawer } from './SideDrawer';
import { SideNavigation } from './SideNavigation';

// The fake timers have to be in place before rendering, so that the components use them. Vitest
// runs the returned function after each test, and it unmounts the page before the real timers come
// back.
beforeEach(() => {
  vi.useFakeTimers();
  uiOperations.clearUi();
  renderInPage(
    <>
      <SideNavigation />
      <SideDrawer event_token="e1" company_api_token="c1" />
    </>,
  );
  return () => {
    cleanup();
    vi.useRealTimers();
  };
});

const click = (name: string) => fireEvent.click(screen.getByRole('button', { name }));
const isOpen = () => uiStateVar().drawerOpen;
const openTabs = () => uiStateVar().activeTabs.map((tab) => tab.tabId);
const wait = (milliseconds: number) => act(() => void vi.advanceTimersByTime(milliseconds));

it('opens and closes the menu of an area with a click', () => {
  click('Groups');
  expect(isOpen()).toBe(true);
  click('Groups');
  expect(isOpen()).toBe(false);

  click('Groups');
  fireEvent.keyDown(window, { key: 'Escape' });
  expect(isOpen()).toBe(false);
});

it('opens a tab instead of a menu for areas such as the event dashboard', () => {
  click('Groups');
  click('Event Dashboard');
  expect(isOpen()).toBe(false);
  click('Settings');
  click('Event Dashboard');
  // The second click on the dashboard adds no tab. It selects the one that was opened first, which
  // has the index '1'.
  expect(openTabs()).toEqual(['event-control', 'settings']);
  expect(uiStateVar().activeTabIndex).toBe('1');
});

it('closes the menu shortly after the pointer has left both the navigation rail and the menu', () => {
  const rail = screen.getByRole('navigation');
  fireEvent.mouseEnter(rail);
  click('Groups');
  wait(1000);
  expect(isOpen()).toBe(true);

  const menu = screen.getByRole('complementary').parentElement!;
  fireEvent.mouseLeave(rail);
  // Entering the menu 50 ms after leaving the rail is soon enough to stop the closing.
  wait(50);
  fireEvent.mouseEnter(menu);
  wait(1000);
  expect(isOpen()).toBe(true);

  fireEvent.mouseLeave(menu);
  // The delay is 100 ms: the menu is still open after 99 and closed one millisecond later.
  wait(99);
  expect(isOpen()).toBe(true);
  wait(1);
  expect(isOpen()).toBe(false);

  // When a dialog is cancelled, the pointer may be beside the menu, although there was no mouseleave event.
  click('Groups');
  fireEvent.mouseEnter(menu);
  // The element before the menu is the backdrop, which is rendered while the drawer is open.
  fireEvent.mouseEnter(menu.previousElementSibling!);
  wait(100);
  expect(isOpen()).toBe(false);
});

it('closes the menu when the menu loses the focus', () => {
  const area = screen.getByRole('button', { name: 'Groups' });
  const enterMenu = () => {
    area.focus();
    fireEvent.click(area);
    const menu = screen.getByRole('complementary');
    // An element without a tab index cannot take the focus, so the test gives it one.
    menu.tabIndex = -1;
    menu.focus();
    return menu;
  };

  const menu = enterMenu();
  wait(1000);
  expect(isOpen()).toBe(true);
  act(() => menu.blur());
  wait(100);
  expect(isOpen()).toBe(false);

  // The key event starts in the menu and bubbles up to the listener on the window.
  fireEvent.keyDown(enterMenu(), { key: 'Escape' });
  expect(document.activeElement).toBe(area);
});
