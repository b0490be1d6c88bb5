/*
 * Drives the barrier with a simulated disk, whose syncs end only when the test confirms or rejects
 * them. This makes it visible which waiting callers each sync releases.
 */
import { expect, test } from 'vitest';
import { DiskBarrier } from './diskBarrier';

test('waits for the next sync if data was written during the current one', async () => {
  let written = 0;
  const confirmations: ((error?: Error) => void)[] = [];
  const barrier = new DiskBarrier({
    written: () => written,
    sync: () =>
      new Promise((resolve, reject) => confirmations.push((error) => (error ? reject(error) : resolve()))),
  });
  const passed: string[] = [];
  const leave = async (name: string) => {
    await barrier.passed();
    passed.push(name);
  };
  const confirm = async (error?: Error) => {
    confirmations.shift()!(error);
    // Lets the pending promise callbacks run, so that `passed` is up to date.
    await new Promise((resolve) => setImmediate(resolve));
  };

  await leave('nothing written');
  written += 1;
  void leave('first');
  written += 1;
  void leave('second');
  void leave('third');
  expect(confirmations).toHaveLength(1);
  await confirm();
  // The sync began after the first write, so it does not cover the second.
  expect(passed).toEqual(['nothing written', 'first']);
  await confirm();
  expect(passed).toEqual(['nothing written', 'first', 'second', 'third']);

  written += 1;
  // The expectation is attached before the sync fails, so the rejection is handled.
  const refused = expect(leave('lost')).rejects.toThrow('disk full');
  await confirm(new Error('disk full'));
  await refused;
  void leave('tried again');
  await confirm();
  expect(passed.at(-1)).toBe('tried again');
});
