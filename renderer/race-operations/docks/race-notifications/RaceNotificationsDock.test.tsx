/*
 * Tests the dock as a whole and two of its hooks on their own, against a fake backend that answers
 * from arrays. The chat test holds back the backend's answer to look at the state in between. The
 * presence test steps a fake clock through the idle period. The last test checks that a flood of
 * chat messages does not push out other kinds of action.
 */
import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { PexlaAction } from '../../../domain/generated/records';
import { uiOperations } from '../../../tabs/uiState';
import { FakeBackend } from '../../../testing/fakeBackend';
import { renderHookInPage, renderInPage } from '../../../testing/renderInPage';
import { actionsOfView, type RaceNotificationsView } from './raceNotificationsModel';
import { RaceNotificationsDock } from './RaceNotificationsDock';
import { useDockPresence } from './useDockPresence';
import { useRaceActions } from './useRaceActions';

/**
 * Imitates the feed: filters by type if one is given, then cuts to the limit. An undefined limit
 * returns all matches. The arrays must be newest first, because nothing is sorted here.
 */
const feedOf =
  (actions: PexlaAction[]) =>
  ({ action_type, limit }: { action_type?: string; limit?: number }) =>
    actions.filter((action) => !action_type || action.action_type === action_type).slice(0, limit);

// The dock's widget state lives outside the component, so it must be cleared or one test's dock
// would start as the last one left it. Real timers come back for the tests that wait on promises.
afterEach(() => {
  vi.useRealTimers();
  act(() => uiOperations.clearWidgetState('pexlaActionsDockGlobal'));
});

it('sends no second chat message until the backend has responded', async () => {
  const sent: object[] = [];
  // Replaced by the promise's `resolve` when a message is sent, so that the test decides when the
  // backend responds.
  let answer = (_result: string | Error) => {};
  const backend = new FakeBackend({
    getPexlaActionsFeed: feedOf([
      { source_action_id: '1', action_type: 'TEAM_CHAT', chat_message: 'Anyone?' },
    ]),
    getEventDevicesList: () => [{ device_token: 'D', device_model: 'Pexla' }],
    getLocalUserInfo: () => ({ name: 'Ada', lastname: ' Timer ' }),
    sendPexlaTeamChatMessage: (message) => {
      sent.push(message);
      return new Promise((resolve) => (answer = resolve));
    },
  });
  renderInPage(<RaceNotificationsDock eventToken="E" />, { backend });
  // The newest alert is a chat message, so clicking its summary expands the dock on the chat view,
  // where the text field is.
  fireEvent.click(await screen.findByText('Anyone?'));
  const field = screen.getByRole<HTMLInputElement>('textbox');
  const write = (value: string) => fireEvent.change(field, { target: { value } });

  write(' Hello');
  fireEvent.submit(field);
  await screen.findByText('Sending...');
  // The user types on while the first message is pending. The submit that follows must not add a
  // second entry to `sent`.
  write(' Hello all');
  fireEvent.submit(field);
  await expect
    .poll(() => sent)
    .toEqual([{ event_token: 'E', message: 'Hello', sender_name: 'Ada Timer', checkpoint_token: null }]);
  answer('SUCCESS');
  // The sent draft " Hello", with its leading space, is cut from " Hello all". The remaining "
  // all" has 4 characters.
  await screen.findByText('4 / 500');
  expect(field.value).toBe(' all');

  fireEvent.submit(field);
  await expect.poll(() => sent).toHaveLength(2);
  // After a failure the draft must stay in the field, so that the user can send it again.
  answer(new Error('CloudUnavailable'));
  await screen.findByText('This computer is not connected to the cloud service.');
  expect(field.value).toBe(' all');
});

it('minimizes the idle dock until a new alert arrives', () => {
  // The fake clock must be in place before the hook renders, or its timers would run on the real
  // one.
  vi.useFakeTimers();
  const { result, rerender } = renderHook(useDockPresence, { initialProps: '' });
  const wait = (seconds: number) => act(() => void vi.advanceTimersByTime(seconds * 1000));
  expect(result.current.minimized).toBe(true);
  act(() => result.current.restore());
  // The idle limit is 90 seconds: after 89 the dock is only dimmed, and one second later it is
  // minimized.
  wait(89);
  expect(result.current).toMatchObject({ isDimmed: true, minimized: false });
  wait(1);
  expect(result.current).toMatchObject({ isDimmed: false, minimized: true });

  // A changed alert key brings the dock back and makes it pulse.
  rerender('alert');
  expect(result.current).toMatchObject({ minimized: false, isPulsing: true });
  // Hovering holds the dock open and undimmed beyond the 90 seconds. Since that time has already
  // passed, it minimizes as soon as the pointer leaves.
  act(() => result.current.setHovered(true));
  wait(100);
  expect(result.current).toMatchObject({ isDimmed: false, minimized: false, isPulsing: false });
  act(() => result.current.setHovered(false));
  wait(0);
  expect(result.current.minimized).toBe(true);

  // A detached dock neither dims nor minimizes, however long it is idle.
  act(() => result.current.toggleDetached());
  wait(100);
  expect(result.current).toMatchObject({
    detached: true,
    collapsed: true,
    isDimmed: false,
    minimized: false,
  });
});

it('shows the reason for a refused penalty in the collapsed dock', async () => {
  const error = 'No participant has this bib.';
  const penalty = { source_action_id: '1', action_type: 'PENALTY_BONUS', bib: '777', seconds: 30, error };
  const backend = new FakeBackend({ getPexlaActionsFeed: feedOf([penalty]) });
  renderInPage(<RaceNotificationsDock eventToken="E" />, { backend });
  await screen.findByText('Last alert');
  // The title of this penalty would be just "#777", so the reason has to appear without the dock
  // being expanded.
  expect(await screen.findByText(error)).toBeTruthy();
});

it('lists alerts and penalties even if there are many newer chat messages', async () => {
  const at = (minute: number) => `2026-05-01T10:${String(minute).padStart(2, '0')}:00.000`;
  // The chat runs from 10:59 down to 10:05, so all 55 messages are newer than the three other
  // actions at 10:02, 10:01 and 10:00.
  const chat = Array.from({ length: 55 }, (_, index) => ({
    source_action_id: `chat ${index}`,
    action_type: 'TEAM_CHAT',
    chat_message: `Message ${55 - index}`,
    timestamp: at(59 - index),
  }));
  const decision = { source_action_id: 'dsq', action_type: 'STATUS_CHANGE', bib: '9', timestamp: at(1) };
  const penalty = { source_action_id: 'penalty', action_type: 'PENALTY_BONUS', bib: '7', timestamp: at(2) };
  const alert = { source_action_id: 'alert', action_type: 'RACE_NOTIFICATION', bib: '8', timestamp: at(0) };
  const backend = new FakeBackend({
    getPexlaActionsFeed: feedOf([...chat, penalty, decision, alert]),
    getEventDevicesList: () => [{ device_token: 'D', device_model: 'Pexla' }],
  });
  const { result } = renderHookInPage(() => useRaceActions('E'), { backend });
  // 53 is 50 of the 55 chat messages plus the three other actions. A single limit shared by all
  // types would be used up by the chat.
  await waitFor(() => expect(result.current.actions).toHaveLength(53));
  const idsOf = (view: RaceNotificationsView) =>
    actionsOfView(result.current.actions, view).map(({ source_action_id }) => source_action_id);
  // Penalties and status changes share a view, newest first: 10:02 comes before 10:01.
  expect([idsOf('RACE_ALERTS'), idsOf('PENALTY_AND_BONUS')]).toEqual([['alert'], ['penalty', 'dsq']]);
});
