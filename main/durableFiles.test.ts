/*
 * Checks the retry and flush rules of both platforms on any machine, by passing in the platform,
 * the waiting and the file calls.
 */
import { describe, expect, it } from 'vitest';
import { createDurableFiles } from './durableFiles';

/**
 * Each rename uses up one code from the list and throws it; with the list empty, the rename
 * succeeds. Waits are noted, not waited for.
 */
function filesThatFail(platform: NodeJS.Platform, codes: string[]) {
  const waits: number[] = [];
  const flushed: string[] = [];
  const files = createDurableFiles({
    platform,
    wait: (milliseconds) => waits.push(milliseconds),
    files: {
      renameSync: () => {
        const code = codes.shift();
        if (code) throw Object.assign(new Error(code), { code });
      },
      openSync: (path: string) => flushed.push(path),
      fsyncSync: () => {},
      closeSync: () => {},
    } as never,
  });
  return { files, waits, flushed };
}

describe('renaming a file', () => {
  // Three EBUSY errors cost three waits, and the fourth attempt succeeds. Five EPERM errors
  // outlast the four waits, so the last attempt throws.
  it.each([
    ['win32', ['EBUSY', 'EBUSY', 'EBUSY'], null, [5, 10, 20]],
    ['win32', Array(5).fill('EPERM'), 'EPERM', [5, 10, 20, 40]],
    ['win32', ['ENOENT'], 'ENOENT', []],
    ['darwin', ['EPERM'], 'EPERM', []],
  ] as const)(
    'retries temporary errors only on Windows: %s, %j',
    (platform, codes, failure, expectedWaits) => {
      const { files, waits } = filesThatFail(platform, [...codes]);
      const move = () => files.renameFile('a', 'b');
      if (failure) expect(move).toThrow(failure);
      else move();
      expect(waits).toEqual(expectedWaits);
    },
  );
});

it('flushes new files to disk, so that they survive a power failure', () => {
  const mac = filesThatFail('darwin', []);
  mac.files.syncFileEntry('/folder/file');
  const windows = filesThatFail('win32', []);
  windows.files.syncDirectory('/folder');
  windows.files.syncFileEntry('/folder/file');
  // Windows skips the directory and flushes the file itself.
  expect([mac.flushed, windows.flushed]).toEqual([['/folder'], ['/folder/file']]);
});
