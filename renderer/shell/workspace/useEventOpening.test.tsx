/*
 * Runs the hook against an Apollo client whose link records the name of each operation and answers
 * at once. Fake timers control the delay before the dashboards are prepared, and the UI state is
 * read directly to see which tabs are open. Both that state and the mocked configuration outlive a
 * single test, so they are reset before each one.
 */
import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client';
import { act, cleanup } from '@testing-library/react';
import { of } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { initialUiState, uiStateVar } from '../../data/reactiveVars';
import { uiOperations } from '../../tabs/uiState';
import { renderHookInPage } from '../../testing/renderInPage';
import { useEventOpening } from './useEventOpening';

/**
 * Vitest moves `vi.mock` above the imports, so the object its factory returns has to be hoisted
 * too. Tests change `appVersion` on this one object, and the hook reads the new value at the next
 * render.
 */
const application = vi.hoisted(() => ({ appVersion: '' }));
vi.mock('../../data/AppConfigurationProvider', () => ({ useAppConfiguration: () => application }));

let requests: string[];

function openEvent(event: EventConfig | null) {
  // The link ends the chain, so no request leaves the test. One answer holds the result fields of
  // both operations, which saves telling them apart.
  const link = new ApolloLink(({ operationName }) => {
    requests.push(operationName ?? '');
    return of({ data: { watchEvent: 'SUCCESS', prewarmEventCompactState: 'SUCCESS' } });
  });
  const client = new ApolloClient({ link, cache: new InMemoryCache() });
  return renderHookInPage((props) => useEventOpening('e1', props.event), {
    initialProps: { event },
    backend: { client },
  });
}

/**
 * Advancing the timers inside `act` lets React apply the updates they cause before the next
 * expectation.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const openTabs = () => uiStateVar().activeTabs.map((tab) => tab.tabId);

beforeEach(() => {
  vi.useFakeTimers();
  // Tabs opened by an earlier test would otherwise still be in the shared state.
  uiOperations.clearUi();
  application.appVersion = '';
  requests = [];
  // Vitest runs the returned function after each test. Unmounting comes first, so that the effects
  // clear their timers while the fake ones are still installed.
  return () => {
    cleanup();
    vi.useRealTimers();
  };
});

it('prepares the dashboards of an event once it has stayed open for a while', async () => {
  const { rerender, unmount } = openEvent(null);
  await wait(1000);
  expect(requests).toEqual([]);
  application.appVersion = '1.1.8';
  rerender({ event: { event_token: 'e1' } });
  expect(requests).toEqual(['WatchEvent']);
  await wait(250);
  // Only the object and its name are new, the token is the same. The second wait must therefore
  // not lead to another preparation request.
  rerender({ event: { event_token: 'e1', name: 'City Run' } });
  await wait(1000);
  expect(requests).toEqual(['WatchEvent', 'PrewarmEventCompactState']);
  unmount();

  // Unmounting before the delay has passed cancels the preparation, but the visit has already been
  // recorded. Hence only 'WatchEvent' follows the first two requests.
  openEvent({ event_token: 'e1' }).unmount();
  await wait(1000);
  expect(requests.slice(2)).toEqual(['WatchEvent']);
});

it.each([
  [{ dismissed: false }, ['welcome-guide']],
  [{ dismissed: null }, []],
  [{ dismissed: true }, []],
  [null, []],
])('opens the welcome guide only if `dismissed` is false: %o opens %j', (welcome_guide, expected) => {
  const { rerender } = openEvent({ event_token: 'e1', welcome_guide });
  // A changed event object runs the check again. The guide must still be listed only once.
  rerender({ event: { event_token: 'e1', welcome_guide, name: 'City Run' } });
  expect(openTabs()).toEqual(expected);
});

it.each([
  ['2', ['old', 'groups', 'devices'], ['groups', 'devices'], '2'],
  ['1', ['old', 'groups', 'devices'], ['groups', 'devices'], '2'],
  ['1', ['old'], [], '0'],
])(
  'removes tabs of a type that no longer exists (selected: tab %s of %j)',
  (activeTabIndex, before, after, shown) => {
    // Indexes start at '1', so 'old' has '1' and 'groups' has '2'. Removing the selected 'old'
    // moves the selection to '2', and with no tab left it becomes '0'.
    const activeTabs = before.map((tabId, index) => ({
      tabId,
      tabLabel: tabId,
      tabType: tabId === 'old' ? 'vistrel' : tabId,
      tabIndex: String(index + 1),
      tabProps: {},
    }));
    const activeTabsData = before.map((tabId) => ({ tabId, values: {} }));
    uiStateVar({ ...initialUiState, activeTabs, activeTabsData, activeTabIndex });
    openEvent(null);
    expect(openTabs()).toEqual(after);
    expect(uiStateVar().activeTabsData.map((data) => data.tabId)).toEqual(after);
    expect(uiStateVar().activeTabIndex).toBe(shown);
  },
);
