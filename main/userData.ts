import { existsSync, realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, resolve } from 'node:path';

/** The folder that holds everything the application keeps for this user of the computer. */
export function resolveUserDataPath(
  defaultFolder: string,
  packaged: boolean,
  env: Record<string, string | undefined>,
): string {
  const isolated = env.TVK_TEST_PROFILE_DIR;
  if (isolated) {
    if (!isAbsolute(isolated)) throw new Error('TVK_TEST_PROFILE_DIR must be an absolute isolated path.');
    return withoutLinksAbove(resolve(isolated));
  }
  return withoutLinksAbove(packaged ? defaultFolder : `${defaultFolder}-development`);
}

/** Many a home folder is reached by a link, and account profiles accept none on their way. */
function withoutLinksAbove(folder: string): string {
  const parent = dirname(folder);
  if (parent === folder) return folder;
  return join(existsSync(parent) ? realpathSync(parent) : withoutLinksAbove(parent), basename(folder));
}
