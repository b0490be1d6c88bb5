import { mkdir, readFile, rename, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { LARGEST_RELEASE_LIST } from '../../renderer/domain/contracts/releases';

/** One value in a file; a file that is missing or too large holds none. */
export function createJsonFileStore(path: string) {
  return {
    async readCache(): Promise<unknown> {
      const found = await stat(path).catch(() => null);
      return found && found.size <= LARGEST_RELEASE_LIST ? JSON.parse(await readFile(path, 'utf8')) : null;
    },
    async writeCache(value: unknown): Promise<void> {
      await mkdir(dirname(path), { recursive: true });
      await writeFile(`${path}.tmp`, JSON.stringify(value));
      await rename(`${path}.tmp`, path);
    },
  };
}
