/*
 * Runs both waiting helpers on fake timers, so that polls and refreshes spread over many seconds
 * finish at once and can be counted exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { refreshingDuring, waitForCloudReadModel } from './cloudReadModel';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const after = (millis: number) => new Promise((resolve) => setTimeout(resolve, millis));
const model = (read_model_status: string, read_model_version: number) => ({
  source: 'cloud-read-model',
  read_model_status,
  read_model_version,
});

test.each([
  [
    'when a newer version is ready',
    model('ready', 4),
    [model('ready', 4), model('building', 5), model('ready', 5)],
    3,
  ],
  ['when the update has failed', model('ready', 4), [model('failed', 4)], 1],
  ['after 15 seconds', model('ready', 4), [model('ready', 4)], 44],
  ['immediately if there is no cloud read model', { result: {} }, [], 0],
])('stops waiting for new results %s', async (_name, before, answers, expectedReads) => {
  let reads = 0;
  // The last answer repeats once the list is used up. In the timeout row, reads come every 350 ms
  // from 0, so the 44th, at 15,050 ms, is the first past the deadline.
  const waiting = waitForCloudReadModel(before, () => Promise.resolve(answers[reads++] ?? answers.at(-1)));
  await vi.runAllTimersAsync();
  await waiting;
  expect(reads).toBe(expectedReads);
});

test('never runs two refreshes at the same time', async () => {
  const refresh = vi.fn(() => after(600));
  // Ticks at 0 and 900 ms start a refresh. Those at 450 and 1350 ms find one still running.
  void refreshingDuring(refresh, () => after(1500));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(refresh).toHaveBeenCalledTimes(2);
});
