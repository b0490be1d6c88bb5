import { handOver } from './shell/instanceLock';
import { systemFolders } from './shell/systemFolders';
import { resolveUserDataPath } from './userData';

/** Passes the launch arguments to a copy that already runs on this user's data. Returns false if there is none. */
export async function turnToRunningCopy(
  launchArguments: string[],
  env: Record<string, string | undefined> = process.env,
): Promise<boolean> {
  const isPackaged = env.TVK_DEVELOPMENT !== 'true';
  const userData = resolveUserDataPath(systemFolders().defaultUserData, isPackaged, env);
  return handOver(userData, launchArguments);
}
