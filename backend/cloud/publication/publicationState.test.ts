import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { PublicationState } from './publicationState';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['a single change after five seconds', [0], 5],
  ['several changes three seconds after the last change', [0, 2, 4], 7],
  ['continuous changes after at most 30 seconds', Array.from({ length: 40 }, (_, index) => index * 2), 30],
])('publishes %s', (_name, changesAt, dueAt) => {
  const state = new PublicationState();
  let second = 0;
  for (; second < 100; second++) {
    if (changesAt.includes(second)) state.mark(['R'], 'passings', 1);
    if (state.countdown === 0) break;
    vi.advanceTimersByTime(1000);
  }
  expect(second).toBe(dueAt);
});

test('includes changes made during a publication in the next publication', async () => {
  const state = new PublicationState();
  const order: string[] = [];
  const send = (name: string, millis: number) => async () => {
    await new Promise((resolve) => setTimeout(resolve, millis));
    return order.push(name);
  };
  state.mark(['R'], 'passings', 1);
  const slow = state.run('AUTO', ['R'], send('older', 1000));
  await vi.advanceTimersByTimeAsync(500);
  expect(state.kept.races).toEqual(['R']);
  state.mark(['R'], 'passings', 1);
  const quick = state.run('MANUAL', ['other'], send('newer', 10));
  await vi.advanceTimersByTimeAsync(1000);
  await Promise.all([slow, quick]);
  expect(order).toEqual(['older', 'newer']);
  expect(state.dirtyRaces).toEqual(['R']);
});
