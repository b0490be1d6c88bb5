import { randomUUID } from 'node:crypto';
import { existsSync, lstatSync, mkdirSync, readFileSync, realpathSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { durableFiles } from '../durableFiles';

const MAX_FILE_BYTES = 262_144;

/** Only the owner can access the folder. Refuses a path that contains a symbolic link. */
export function ensurePrivateDirectory(directory: string): void {
  mkdirSync(directory, { recursive: true, mode: 0o700 });
  if (!isOwnRealPath(directory)) throw new Error('ACCOUNT_PROFILE_PATH_REQUIRED');
}

export function isOwnRealPath(directory: string): boolean {
  return existsSync(directory) && realpathSync(directory) === directory;
}

export function readProfileJson<T>(path: string): T | null {
  try {
    const file = lstatSync(path, { throwIfNoEntry: false });
    if (!file) return null;
    if (!file.isSymbolicLink() && file.size <= MAX_FILE_BYTES)
      return JSON.parse(readFileSync(path, 'utf8')) as T;
  } catch {
    // Reported below, like every other unusable file.
  }
  throw new Error('ACCOUNT_PROFILE_UNAVAILABLE', { cause: path });
}

/** After a power failure, the file contains either all of the old content or all of the new content. */
export function writeProfileJson(path: string, content: unknown): void {
  const temporary = `${path}.${randomUUID()}.tmp`;
  try {
    writeFileSync(temporary, `${JSON.stringify(content)}\n`, { flag: 'wx', mode: 0o600 });
    durableFiles.syncFile(temporary);
    durableFiles.renameFile(temporary, path);
    durableFiles.syncFileEntry(path);
  } finally {
    rmSync(temporary, { force: true });
  }
}

export function removeProfileJson(path: string): void {
  rmSync(path, { force: true });
  durableFiles.syncDirectory(dirname(path));
}
