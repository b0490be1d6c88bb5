import { readFileSync } from 'node:fs';
import { access, readdir } from 'node:fs/promises';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { crashDumpsIn } from './browserSwitches';
import type { ShellFolders } from './DesktopShell';

const APPLICATION_NAME = 'TVK';

type Environment = Record<string, string | undefined>;

function applicationData(platform: NodeJS.Platform, env: Environment, home: string): string {
  if (platform === 'win32') return env.APPDATA ?? join(home, 'AppData', 'Roaming');
  if (platform === 'darwin') return join(home, 'Library', 'Application Support');
  return env.XDG_CONFIG_HOME || join(home, '.config');
}

/** On Linux, the name of the documents folder depends on the user's language. */
function documents(platform: NodeJS.Platform, env: Environment, home: string): string {
  const usual = join(home, 'Documents');
  if (platform === 'win32' || platform === 'darwin') return usual;
  try {
    const file = join(env.XDG_CONFIG_HOME || join(home, '.config'), 'user-dirs.dirs');
    const noted = /^XDG_DOCUMENTS_DIR="(.+)"/m.exec(readFileSync(file, 'utf8'))?.[1];
    return noted?.replace('$HOME', home) ?? usual;
  } catch {
    return usual;
  }
}

export function systemFolders(
  platform: NodeJS.Platform = process.platform,
  env: Environment = process.env,
  home = homedir(),
): ShellFolders {
  const defaultUserData = join(applicationData(platform, env, home), APPLICATION_NAME);
  return {
    defaultUserData,
    documents: documents(platform, env, home),
    temporary: tmpdir(),
    crashDumps: crashDumpsIn(join(defaultUserData, 'browser')),
  };
}

const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];
const VOLUMES = '/Volumes';
/** An unavailable network drive may take half a minute to respond. */
const DRIVE_TIMEOUT_MS = 1_000;

/** Returns places besides the home folder, such as a USB stick, as [name, path]. */
export async function drivesAndVolumes(platform = process.platform): Promise<[string, string][]> {
  if (platform === 'darwin') {
    const names = await readdir(VOLUMES).catch(() => []);
    return names.filter((name) => !name.startsWith('.')).map((name) => [name, join(VOLUMES, name)]);
  }
  if (platform !== 'win32') return [];
  const drives = await Promise.all(
    LETTERS.map(async (letter): Promise<[string, string][]> => {
      const path = `${letter}:\\`;
      const isThere = access(path).then(
        () => true,
        () => false,
      );
      return (await Promise.race([isThere, wait(DRIVE_TIMEOUT_MS, false)])) ? [[`${letter}:`, path]] : [];
    }),
  );
  return drives.flat();
}
