import { expect, test } from 'vitest';
import { FairSlotPool } from './fairSlotPool';

test('takes a slot from the client with the most slots if no slot is free', () => {
  const shares = new FairSlotPool(4);
  const lost: string[] = [];
  const take = (what: string) => shares.acquire(what[0]!, () => lost.push(what));
  take('a1');
  const release = take('b1');
  take('b2');
  take('b3');
  expect(lost).toEqual([]);

  take('c1');
  expect(lost).toEqual(['b1']);
  // This slot is already lost and must not be released twice.
  release();
  take('d1');
  expect(lost).toEqual(['b1', 'b2']);
});
