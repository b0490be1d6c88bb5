import { closeSync, existsSync, fstatSync, openSync, readSync, renameSync, rmSync, statSync } from 'node:fs';
import { basename } from 'node:path';

/** Larger log files are rotated. One older file is kept. */
export const MAX_DIAGNOSTIC_FILE_BYTES = 5_242_880;
const TAIL_BYTES = 131_072;

/** Adds ".1" to the name of a file that has reached the limit. */
export function rotateDiagnosticFile(path: string, limit: number): void {
  if (!path || (statSync(path, { throwIfNoEntry: false })?.size ?? 0) < limit) return;
  rmSync(`${path}.1`, { force: true });
  renameSync(path, `${path}.1`);
}

export function readFileTail(path: string): string {
  if (!path || !existsSync(path)) return '';
  try {
    const file = openSync(path, 'r');
    try {
      const { size } = fstatSync(file);
      const tail = Buffer.alloc(Math.min(size, TAIL_BYTES));
      const read = readSync(file, tail, 0, tail.length, size - tail.length);
      return tail.toString('utf8', 0, read);
    } finally {
      closeSync(file);
    }
  } catch (error) {
    return `[unable to read ${basename(path)}: ${String(error)}]`;
  }
}
