import { act } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { useParticipantReads } from './useParticipantReads';

afterEach(() => void vi.useRealTimers());

it('limits how often it refetches the participant while the race changes', async () => {
  vi.useFakeTimers();
  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  let time = 2_700_000;
  const backend = new FakeBackend({
    getParticipantInfo: () => ({ participant_token: 'a', race_token: 'R' }),
    getPassingsByParticipant: () => [{ passing_token: 'p', race_time_millis: time }],
  });
  getEventDataStore('E').setSlice('races', [{ race_token: 'R' }, { race_token: 'S' }]);
  const { result } = renderHookInPage(useParticipantReads, {
    backend,
    initialProps: { event_token: 'E', participant_token: 'a', isRaceInSight: false },
  });
  await wait(100);
  const change = (race_token: string) =>
    act(() =>
      backend.send('RaceDashboardStateUpdated', {
        raceDashboardStateUpdated: JSON.stringify({ event_token: 'E', race_token }),
      }),
    );
  const shownTime = () => result.current.participantPassings[0]?.race_time_millis;
  const reads = () => backend.count('GetPassingsByParticipant');

  time = 2_400_000;
  change('S');
  await wait(5000);
  expect([shownTime(), reads()]).toEqual([2_700_000, 1]);
  change('R');
  await wait(1100);
  expect([shownTime(), reads()]).toEqual([2_400_000, 2]);

  for (let second = 0; second < 20; second += 0.5) {
    change('R');
    await wait(500);
  }
  expect(reads()).toBe(4);
});
