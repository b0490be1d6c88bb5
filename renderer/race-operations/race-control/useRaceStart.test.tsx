import { act, fireEvent } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { toLocalIsoString } from '../../domain/formats/dates';
import { renderHookInPage, renderInPage } from '../../testing/renderInPage';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { RaceStartControl } from './RaceStartControl';
import { useRaceStart, type RaceStartProps } from './useRaceStart';

vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn(), showSuccessToast: vi.fn() }));

let answer: () => unknown;
let sent: (string | undefined)[];
const stored = { race_token: 'R', start_timestamp: '2026-05-01T10:00:00.000' };

beforeEach(() => {
  vi.clearAllMocks();
  vi.useRealTimers();
  answer = () => 'SUCCESS';
  sent = [];
});

function open(props: Partial<RaceStartProps>) {
  const { client } = new FakeBackend({
    saveRace: ({ race }) => {
      sent.push((race as { start_timestamp: string }).start_timestamp);
      return answer();
    },
    setGunTimeNow: ({ start_timestamp }) => {
      sent.push(start_timestamp as string);
      return answer();
    },
  });
  const { result, rerender } = renderHookInPage(useRaceStart, {
    backend: { client },
    initialProps: { event_token: 'E', ...props },
  });
  const press = () => act(() => result.current.set({ timeStamp: performance.now() }));
  const type = (time: string) => act(() => result.current.change('time', time));
  return { start: result, rerender, press, type };
}

it('replaces typed text if another operator changes the start time', async () => {
  const { start, rerender, press, type } = open({ race: stored });
  expect(start.current).toMatchObject({ entry: { date: '01.05.2026', time: '10:00:00' }, canSet: false });
  type('25:00:00');
  await press();
  expect(start.current.errors.time).toContain('Invalid time');
  type('10:05:00');
  await press();
  expect(sent).toEqual(['2026-05-01T10:05:00.000']);
  expect(start.current.canSet).toBe(false);

  type('10:07:00');
  rerender({ event_token: 'E', race: { ...stored, start_timestamp: '2026-05-01T10:05:00.000' } });
  expect(start.current.entry.time).toBe('10:07:00');
  rerender({ event_token: 'E', race: { ...stored, start_timestamp: '2026-05-01T11:00:00.000' } });
  expect(start.current.entry.time).toBe('11:00:00');
});

it.each([
  ['"Not today" for a start date in the past', stored.start_timestamp, 1],
  ['no notice for a start date of today', toLocalIsoString(new Date()), 0],
])('shows %s when the operator types a start time', (_name, start_timestamp, notices) => {
  const view = renderInPage(<RaceStartControl event_token="E" race={{ race_token: 'R', start_timestamp }} />);
  expect(view.queryAllByText('Not today')).toHaveLength(0);
  fireEvent.input(view.getByLabelText('Start time'), { target: { value: '10:30:31' } });
  expect(view.queryAllByText('Not today')).toHaveLength(notices);
});

it('keeps the typed start time if the backend refuses it', async () => {
  answer = () => 'Refused';
  const { start, press, type } = open({ race: stored });
  type('10:05:00');
  await press();
  expect(showErrorToast).toHaveBeenCalledWith('Refused');
  expect(start.current).toMatchObject({ entry: { time: '10:05:00' }, canSet: true });
  await press();
  expect(sent).toHaveLength(2);
});

it('sends the original gun time again if the first request fails', async () => {
  vi.useFakeTimers({
    toFake: ['Date', 'setInterval', 'clearInterval'],
    now: new Date(2026, 4, 1, 10, 0, 0, 500),
  });
  answer = () => {
    throw new Error('No connection');
  };
  const { start, press } = open({ race: { race_token: 'R' } });
  act(() => start.current.toggleNow());
  await press();
  act(() => void vi.advanceTimersByTime(4000));
  expect(start.current).toMatchObject({ entry: { time: '10:00:00' }, isNow: false, canSet: true });
  await press();
  expect(sent[0]).toMatch(/^2026-05-01T10:00:00\.[45]/);
  expect(sent).toEqual([sent[0], sent[0]]);
});

it.each([
  ['SUCCESS', 'Gun time set for open races'],
  ['NO_ELIGIBLE_RACES', 'All processing races already have a gun time'],
])('sets the gun time of all open races (result: %s)', async (code, notice) => {
  answer = () => code;
  const { start, press, type } = open({ mode: 'bulk-gun-time' });
  expect(start.current.canSet).toBe(false);
  type('09:00:00');
  await press();
  expect(sent[0]).toMatch(/^\d{4}-\d\d-\d\dT09:00:00.000$/);
  expect(showSuccessToast).toHaveBeenCalledWith(notice);
});

it('turns "Now" off permanently when no race is left to start', () => {
  const bulk = { event_token: 'E', mode: 'bulk-gun-time' } as const;
  const { start, rerender } = open(bulk);
  act(() => start.current.toggleNow());
  expect(start.current.isNow).toBe(true);
  rerender({ ...bulk, actionEnabled: false });
  rerender(bulk);
  expect(start.current.isNow).toBe(false);
});
