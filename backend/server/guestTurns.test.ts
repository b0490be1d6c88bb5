/*
 * Checks the order in which two guests get their turns, with a mocked clock that advances only by
 * the work's stated cost.
 */
import { expect, test, vi } from 'vitest';
import { GuestTurns } from './guestTurns';

test('who has taken the least time comes next, and this computer’s input is let in between', async () => {
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const turns = new GuestTurns();
  const done: string[] = [];
  const work = async (guest: string, ms: number) => {
    await turns.take(guest);
    done.push(guest);
    now += ms;
    setImmediate(() => done.push('reading'));
  };
  await Promise.all([
    ...Array.from({ length: 3 }, () => work('greedy', 10)),
    ...Array.from({ length: 3 }, () => work('modest', 1)),
  ]);
  // Greedy asked first and then stands at 10 ms. Modest, at 0, 1 and 2 ms, goes before it three
  // times.
  const order = ['greedy', 'modest', 'modest', 'modest', 'greedy', 'greedy'];
  expect(done.join()).toBe(order.join(',reading,'));
  vi.restoreAllMocks();
});
