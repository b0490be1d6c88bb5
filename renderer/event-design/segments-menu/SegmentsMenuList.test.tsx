import { act, cleanup, fireEvent, screen, within } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import type { Race, Segment } from '../../domain/generated/records';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { uiOperations } from '../../tabs/uiState';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { SegmentsMenuList } from './SegmentsMenuList';

const racesList = [
  { race_token: 'R', name: '10 K', timing_format: 'CLASSICAL' },
  { race_token: 'T', name: '6 Hours', timing_format: 'TIME_TRIAL' },
];
const segments: Segment[] = [
  {
    segment_token: 'S1',
    race_token: 'R',
    name: 'Climb',
    race_order_override_group_ids: [' Elite ', 'Elite'],
  },
  { segment_token: 'S2', race_token: 'T', name: 'Stray' },
];
const getResultsByRacePage = vi.fn();

async function renderList(changes: { racesList?: Race[]; segments?: Segment[] } = {}) {
  const backend = new FakeBackend({ getResultsByRacePage });
  const onEdit = vi.fn();
  renderInPage(
    <SegmentsMenuList
      event_token="E"
      racesList={racesList}
      segments={segments}
      onEdit={onEdit}
      {...changes}
    />,
    { backend },
  );
  await act(() => vi.advanceTimersByTimeAsync(0));
  return { backend, onEdit };
}

const rowOf = (race: string) => within(screen.getByText(race).closest('li')!);
const unfold = (race: string) => fireEvent.click(screen.getByRole('button', { name: `Segments: ${race}` }));
const missingRaceOrder = /Race order segment is missing/;

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

it('refetches the lap count once after a burst of passings', async () => {
  vi.useFakeTimers();
  uiOperations.setDrawerOpen(true);
  getResultsByRacePage.mockReturnValue(JSON.stringify({ items: [{ completed_laps_count: 7 }] }));
  const { backend } = await renderList();
  const pass = (race_token: string) => act(() => emitPassingEvent({ race_token }));
  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  rowOf('6 Hours').getByText('7');

  getResultsByRacePage.mockReturnValue(JSON.stringify({ items: [{ completed_laps_count: 8 }] }));
  pass('R');
  await wait(2_000);
  rowOf('6 Hours').getByText('7');
  for (let passing = 0; passing < 5; passing += 1) {
    pass('T');
    await wait(400);
  }
  rowOf('6 Hours').getByText('7');
  await wait(100);
  rowOf('6 Hours').getByText('8');
  expect(backend.count('GetResultsByRacePage')).toBe(2);

  // While the menu is closed, changes to the ranking must not cause requests.
  act(() => uiOperations.setDrawerOpen(false));
  getResultsByRacePage.mockReturnValue(JSON.stringify({ items: [{ completed_laps_count: 6 }] }));
  const raceDashboardStateUpdated = JSON.stringify({ event_token: 'E', race_token: 'T' });
  act(() => backend.send('RaceDashboardStateUpdated', { raceDashboardStateUpdated }));
  await wait(20_000);
  expect(backend.count('GetResultsByRacePage')).toBe(2);
  act(() => uiOperations.setDrawerOpen(true));
  await wait(100);
  rowOf('6 Hours').getByText('6');
  expect(backend.count('GetResultsByRacePage')).toBe(3);
});

it('warns if a race has no segment that determines its ranking', async () => {
  vi.useFakeTimers();
  getResultsByRacePage.mockReturnValue('no JSON');
  const { onEdit } = await renderList();
  rowOf('10 K').getByText('1');
  rowOf('10 K').getByLabelText(missingRaceOrder);
  rowOf('6 Hours').getByText('0');
  expect(rowOf('6 Hours').queryByLabelText(missingRaceOrder)).toBeNull();

  unfold('10 K');
  expect(screen.getAllByTitle('Override race order: Elite')).toHaveLength(1);
  fireEvent.click(screen.getByRole('button', { name: 'Edit Climb' }));
  expect(onEdit).toHaveBeenCalledExactlyOnceWith(segments[0]);

  unfold('6 Hours');
  screen.getByText(/created automatically for each lap/);
  expect(screen.queryByText('Stray')).toBeNull();
});

it('marks segments that start or end at a checkpoint that the race no longer passes', async () => {
  vi.useFakeTimers();
  const race = { ...racesList[0], checkpoints: [{ checkpoint_token: 'F', lap_id: 9999 }] };
  const toFinish = { race_token: 'R', checkpoint_from: 'GUNSHOT', checkpoint_to: 'F', lap_to: 9999 };
  const sound = { ...toFinish, segment_token: 'S1', name: 'Gun' };
  const lost = { ...toFinish, segment_token: 'S2', name: 'Chip', checkpoint_from: 'S', lap_from: 0 };
  const list = (ranking: Segment) =>
    [sound, lost].map((each) => ({ ...each, race_order_segment: each === ranking }));
  await renderList({ racesList: [race], segments: list(sound) });
  expect(rowOf('10 K').queryByLabelText(/race order segment/i)).toBeNull();
  unfold('10 K');
  within(screen.getByText('Chip').closest('li')!).getByLabelText(/no longer passes/);
  expect(screen.getAllByLabelText(/no longer passes/)).toHaveLength(1);

  cleanup();
  await renderList({ racesList: [race], segments: list(lost) });
  rowOf('10 K').getByLabelText(/The race order segment starts or ends/);
});
