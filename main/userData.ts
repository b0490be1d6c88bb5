import { isAbsolute, resolve } from 'node:path';

/** The folder that holds everything the application keeps for this user of the computer. */
export function resolveUserDataPath(
  defaultFolder: string,
  packaged: boolean,
  env: Record<string, string | undefined>,
): string {
  const isolated = env.TVK_TEST_PROFILE_DIR;
  if (isolated) {
    if (!isAbsolute(isolated)) throw new Error('TVK_TEST_PROFILE_DIR must be an absolute isolated path.');
    return resolve(isolated);
  }
  return packaged ? defaultFolder : `${defaultFolder}-development`;
}
