import { handOver } from './shell/instanceLock';
import { systemFolders } from './shell/systemFolders';
import { resolveUserDataPath } from './userData';

/** Turns to the copy that runs already on this user's data, if there is one, and answers whether there is. */
export async function turnToRunningCopy(
  launchArguments: string[],
  env: Record<string, string | undefined> = process.env,
): Promise<boolean> {
  const isPackaged = env.TVK_DEVELOPMENT !== 'true';
  const userData = resolveUserDataPath(systemFolders().defaultUserData, isPackaged, env);
  return handOver(userData, launchArguments);
}
