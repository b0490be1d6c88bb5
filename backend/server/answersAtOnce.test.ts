/*
 * Checks that one address gets only some of 20 answers at once while another is served
 * immediately.
 */
import { expect, test } from 'vitest';
import { AnswersAtOnce } from './answersAtOnce';

test('who asks for many answers waits for his own, and holds nobody else up', async () => {
  const answers = new AnswersAtOnce();
  const begun: (() => void)[] = [];
  for (let count = 0; count < 20; count += 1) void answers.begin('a').then((end) => begun.push(end));
  await answers.begin('b');
  const atOnce = begun.length;
  expect(atOnce).toBeLessThan(20);

  // Eight begin at once, so after three have ended eleven have begun.
  for (let ended = 0; ended < 20; ended += 1) {
    await expect.poll(() => begun.length).toBe(Math.min(20, atOnce + ended));
    begun[ended]!();
  }
});
