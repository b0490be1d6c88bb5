import { accessSync, constants, readFileSync, realpathSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { basename, delimiter, join } from 'node:path';

type Environment = Record<string, string | undefined>;

export const MISSING_BROWSER =
  'TVK shows its window in Chromium, Google Chrome or Microsoft Edge: install one of them, or name it in TVK_BROWSER.';

export const OTHER_BROWSER =
  'If that stays so, install Google Chrome, or name another browser in TVK_BROWSER.';

const COMMANDS = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
  'microsoft-edge-stable',
  'msedge',
];

const MAC_APPLICATIONS = ['Google Chrome', 'Chromium', 'Microsoft Edge'];

const WINDOWS_PROGRAMS = [
  ['Google', 'Chrome', 'Application', 'chrome.exe'],
  ['Microsoft', 'Edge', 'Application', 'msedge.exe'],
  ['Chromium', 'Application', 'chrome.exe'],
];

/** Every place where this system may keep a browser that can show the application's window, the best first. */
function browserPlaces(platform: NodeJS.Platform, env: Environment): string[] {
  const searchPath = (env.PATH ?? env.Path ?? '').split(delimiter).filter(Boolean);
  const suffix = platform === 'win32' ? '.exe' : '';
  const onSearchPath = COMMANDS.flatMap((command) =>
    searchPath.map((folder) => join(folder, command + suffix)),
  );

  if (platform === 'win32') {
    const roots = [env.PROGRAMFILES, env['PROGRAMFILES(X86)'], env.LOCALAPPDATA].filter(
      (root) => root != null,
    );
    return [
      ...WINDOWS_PROGRAMS.flatMap((program) => roots.map((root) => join(root, ...program))),
      ...onSearchPath,
    ];
  }
  if (platform === 'darwin') {
    const roots = ['/Applications', join(env.HOME ?? '/', 'Applications')];
    const installed = MAC_APPLICATIONS.flatMap((name) =>
      roots.map((root) => join(root, `${name}.app`, 'Contents', 'MacOS', name)),
    );
    return [...installed, ...onSearchPath];
  }
  return [...onSearchPath, '/opt/google/chrome/chrome', '/opt/microsoft/msedge/msedge', '/snap/bin/chromium'];
}

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

const LARGEST_SCRIPT = 10_000;

/** Ubuntu's own Chromium: started through a link to the program `snap`, or a small script that names the link. */
function isSnap(executable: string): boolean {
  const program = realpathSync(executable);
  if (basename(program) === 'snap') return true;
  return statSync(program).size < LARGEST_SCRIPT && readFileSync(program, 'utf8').includes('/snap/bin/');
}

/** Where the browser keeps its own files. A snap may write to no hidden folder, and such is the application's. */
export function browserFolder(executable: string, userData: string): string {
  if (!isSnap(executable)) return join(userData, 'browser');
  return join(homedir(), 'snap', 'chromium', 'common', basename(userData));
}

/** The installed Chromium, Chrome or Edge, or the one that `TVK_BROWSER` names; null when there is none. */
export function findBrowser(
  env: Environment = process.env,
  platform: NodeJS.Platform = process.platform,
): string | null {
  if (env.TVK_BROWSER) return isProgram(env.TVK_BROWSER) ? env.TVK_BROWSER : null;
  const installed = browserPlaces(platform, env).filter(isProgram);
  return installed.find((path) => !isSnap(path)) ?? installed[0] ?? null;
}
