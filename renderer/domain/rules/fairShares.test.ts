import { expect, test } from 'vitest';
import { FairShares } from './fairShares';

test('whoever holds most loses what he took first, and only when everything is taken', () => {
  const shares = new FairShares(4);
  const lost: string[] = [];
  const take = (what: string) => shares.take(what[0]!, () => lost.push(what));
  take('a1');
  const giveBack = take('b1');
  take('b2');
  take('b3');
  expect(lost).toEqual([]);

  take('c1');
  expect(lost).toEqual(['b1']);
  // It is gone already, and counts once.
  giveBack();
  take('d1');
  expect(lost).toEqual(['b1', 'b2']);
});
