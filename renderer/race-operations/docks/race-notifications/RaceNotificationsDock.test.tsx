import { act, fireEvent, renderHook, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { uiOperations } from '../../../tabs/uiState';
import { FakeBackend } from '../../../testing/fakeBackend';
import { renderInPage } from '../../../testing/renderInPage';
import { RaceNotificationsDock } from './RaceNotificationsDock';
import { useDockPresence } from './useDockPresence';

afterEach(() => {
  vi.useRealTimers();
  act(() => uiOperations.clearWidgetState('pexlaActionsDockGlobal'));
});

it('sends a message once, keeps what was typed meanwhile, and keeps one that failed', async () => {
  const sent: object[] = [];
  let answer = (_result: string | Error) => {};
  const backend = new FakeBackend({
    getPexlaActionsFeed: () => [{ source_action_id: '1', action_type: 'TEAM_CHAT', chat_message: 'Anyone?' }],
    getEventDevicesList: () => [{ device_token: 'D', device_model: 'Pexla' }],
    getLocalUserInfo: () => ({ name: 'Ada', lastname: ' Timer ' }),
    sendPexlaTeamChatMessage: (message) => {
      sent.push(message);
      return new Promise((resolve) => (answer = resolve));
    },
  });
  renderInPage(<RaceNotificationsDock eventToken="E" />, { backend });
  fireEvent.click(await screen.findByText('Anyone?'));
  const field = screen.getByRole<HTMLInputElement>('textbox');
  const write = (value: string) => fireEvent.change(field, { target: { value } });

  write(' Hello');
  fireEvent.submit(field);
  await screen.findByText('Sending...');
  write(' Hello all');
  fireEvent.submit(field);
  await expect
    .poll(() => sent)
    .toEqual([{ event_token: 'E', message: 'Hello', sender_name: 'Ada Timer', checkpoint_token: null }]);
  answer('SUCCESS');
  await screen.findByText('4 / 500');
  expect(field.value).toBe(' all');

  fireEvent.submit(field);
  await expect.poll(() => sent).toHaveLength(2);
  answer(new Error('CloudUnavailable'));
  await screen.findByText('This computer is not connected to the cloud service.');
  expect(field.value).toBe(' all');
});

it('steps back when nothing happens, though not from under the pointer, and comes forward with an alert', () => {
  vi.useFakeTimers();
  const { result, rerender } = renderHook(useDockPresence, { initialProps: '' });
  const wait = (seconds: number) => act(() => void vi.advanceTimersByTime(seconds * 1000));
  wait(89);
  expect(result.current).toMatchObject({ isDimmed: true, minimized: false });
  wait(1);
  expect(result.current).toMatchObject({ isDimmed: false, minimized: true });

  rerender('alert');
  expect(result.current).toMatchObject({ minimized: false, isPulsing: true });
  act(() => result.current.setHovered(true));
  wait(100);
  expect(result.current).toMatchObject({ isDimmed: false, minimized: false, isPulsing: false });
  act(() => result.current.setHovered(false));
  wait(0);
  expect(result.current.minimized).toBe(true);

  act(() => result.current.toggleDetached());
  wait(100);
  expect(result.current).toMatchObject({
    detached: true,
    collapsed: true,
    isDimmed: false,
    minimized: false,
  });
});

it('does not let a penalty that was refused look given while the dock is collapsed', async () => {
  const error = 'No participant has this bib.';
  const penalty = { source_action_id: '1', action_type: 'PENALTY_BONUS', bib: '777', seconds: 30, error };
  const backend = new FakeBackend({ getPexlaActionsFeed: () => [penalty] });
  renderInPage(<RaceNotificationsDock eventToken="E" />, { backend });
  await screen.findByText('Last alert');
  expect(await screen.findByText(error)).toBeTruthy();
});
