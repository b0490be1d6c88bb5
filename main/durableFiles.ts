/*
 * Wraps flushing and renaming so that callers needn't care about the platform. All calls are
 * synchronous, and a rename on Windows may block the thread between attempts.
 */
import * as fileSystem from 'node:fs';
import { dirname } from 'node:path';

export interface DurableFiles {
  syncFile(path: string): void;
  syncDirectory(path: string): void;
  /** Makes a created or renamed file survive a power failure. */
  syncFileEntry(path: string): void;
  renameFile(from: string, to: string): void;
}

interface DurableFilesOptions {
  platform?: NodeJS.Platform;
  files?: Pick<typeof fileSystem, 'openSync' | 'fsyncSync' | 'closeSync' | 'renameSync'>;
  /** Blocks the calling thread. */
  wait?: (milliseconds: number) => void;
}

/** On Windows, a virus scanner or indexer may lock a file for a moment. */
const TEMPORARY_ERRORS = new Set(['EPERM', 'EACCES', 'EBUSY']);
/**
 * Four waits allow five attempts and add up to at most 75 ms.
 */
const RETRY_WAITS_MS = [5, 10, 20, 40];

function waitBlocking(milliseconds: number): void {
  // Nothing ever wakes this private buffer, so the wait ends by its timeout.
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, milliseconds);
}

export function createDurableFiles({
  platform = process.platform,
  files = fileSystem,
  wait = waitBlocking,
}: DurableFilesOptions = {}): DurableFiles {
  const isWindows = platform === 'win32';

  const flush = (path: string, flags: string) => {
    const file = files.openSync(path, flags);
    try {
      files.fsyncSync(file);
    } finally {
      files.closeSync(file);
    }
  };
  // Windows flushes only a file that is open for writing, hence r+, which doesn't truncate it.
  const syncFile = (path: string) => flush(path, isWindows ? 'r+' : 'r');
  const syncDirectory = (path: string) => {
    if (!isWindows) flush(path, 'r');
  };

  return {
    syncFile,
    syncDirectory,
    syncFileEntry: (path) => (isWindows ? syncFile(path) : syncDirectory(dirname(path))),
    renameFile(from, to) {
      for (const pause of isWindows ? RETRY_WAITS_MS : []) {
        try {
          return files.renameSync(from, to);
        } catch (error) {
          // Other errors, such as ENOENT, wouldn't go away by waiting.
          if (!TEMPORARY_ERRORS.has((error as NodeJS.ErrnoException).code ?? '')) throw error;
          wait(pause);
        }
      }
      // The last attempt on Windows and the sole one elsewhere; its error reaches the caller.
      files.renameSync(from, to);
    },
  };
}

export const durableFiles = createDurableFiles();
