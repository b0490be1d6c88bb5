/*
 * Checks the order of turns with a fake clock that moves only when work is done, so costs are
 * exact.
 */
import { expect, test, vi } from 'vitest';
import { RemoteClientTurns } from './remoteClientTurns';

test('gives the next turn to the client that has used the least processing time', async () => {
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const turns = new RemoteClientTurns();
  const done: string[] = [];
  const work = async (client: string, ms: number) => {
    await turns.take(client);
    done.push(client);
    now += ms;
    setImmediate(() => done.push('reading'));
  };
  await Promise.all([
    ...Array.from({ length: 3 }, () => work('greedy', 10)),
    ...Array.from({ length: 3 }, () => work('modest', 1)),
  ]);
  // Both start at 0. One greedy step leads to 10, modest stays below that with 1, 2 and 3, then
  // greedy finishes.
  const order = ['greedy', 'modest', 'modest', 'modest', 'greedy', 'greedy'];
  expect(done.join()).toBe(order.join(',reading,'));
  vi.restoreAllMocks();
});
