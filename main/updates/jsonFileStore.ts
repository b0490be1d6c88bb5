/*
 * Keeps one JSON value in a file and replaces it as a whole.
 */
import { mkdir, readFile, rename, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { MAX_RELEASE_LIST_BYTES } from '../../renderer/domain/contracts/releases';

/** Reading a missing or oversized file returns null. */
export function createJsonFileStore(path: string) {
  return {
    async readCache(): Promise<unknown> {
      const found = await stat(path).catch(() => null);
      // Content that is not valid JSON makes the call reject instead of returning null.
      return found && found.size <= MAX_RELEASE_LIST_BYTES ? JSON.parse(await readFile(path, 'utf8')) : null;
    },
    async writeCache(value: unknown): Promise<void> {
      await mkdir(dirname(path), { recursive: true });
      await writeFile(`${path}.tmp`, JSON.stringify(value));
      // Renaming after the full write keeps the previous file if the write fails.
      await rename(`${path}.tmp`, path);
    },
  };
}
