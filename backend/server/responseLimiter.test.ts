/*
 * Checks that response slots are counted separately for each address and are handed on when a
 * response ends.
 */
import { expect, test } from 'vitest';
import { ResponseLimiter } from './responseLimiter';

test('a client with many requests does not delay other clients', async () => {
  const limiter = new ResponseLimiter();
  const started: (() => void)[] = [];
  for (let count = 0; count < 20; count += 1) void limiter.begin('a').then((end) => started.push(end));
  await limiter.begin('b');
  const limit = started.length;
  expect(limit).toBeLessThan(20);

  for (let ended = 0; ended < 20; ended += 1) {
    // With a limit of 8, ending the first response starts the ninth, and so on until all 20 have
    // started.
    await expect.poll(() => started.length).toBe(Math.min(20, limit + ended));
    started[ended]!();
  }
});
