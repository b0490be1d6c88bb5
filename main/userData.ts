import { existsSync, realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, resolve } from 'node:path';

export function resolveUserDataPath(
  defaultFolder: string,
  packaged: boolean,
  env: Record<string, string | undefined>,
): string {
  const isolated = env.TVK_TEST_PROFILE_DIR;
  if (isolated) {
    if (!isAbsolute(isolated)) throw new Error('TVK_TEST_PROFILE_DIR must be an absolute isolated path.');
    return resolveParentLinks(resolve(isolated));
  }
  return resolveParentLinks(packaged ? defaultFolder : `${defaultFolder}-development`);
}

/** Many home folders are reached through a symbolic link, which account profiles do not accept in their path. */
function resolveParentLinks(folder: string): string {
  const parent = dirname(folder);
  if (parent === folder) return folder;
  return join(existsSync(parent) ? realpathSync(parent) : resolveParentLinks(parent), basename(folder));
}
