/*
 * Finds a browser to run and the folder for its files. Candidate paths are listed in order of
 * preference for the platform, reduced to those that can be executed, and then searched for the
 * first that is not a snap. The same snap check later decides where the browser's folder lies.
 */
import { accessSync, constants, readFileSync, realpathSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { basename, delimiter, join } from 'node:path';

type Environment = Record<string, string | undefined>;

export const MISSING_BROWSER =
  'TVK needs Chromium, Google Chrome or Microsoft Edge for its window. Install one of them, or set TVK_BROWSER to its path.';

export const OTHER_BROWSER =
  'If this happens again, install Google Chrome, or set TVK_BROWSER to the path of another browser.';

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

function browserPlaces(platform: NodeJS.Platform, env: Environment): string[] {
  // Windows usually spells the variable "Path", and a plain object, unlike `process.env`,
  // distinguishes the two.
  const searchPath = (env.PATH ?? env.Path ?? '').split(delimiter).filter(Boolean);
  const suffix = platform === 'win32' ? '.exe' : '';
  // The command's rank counts before the folder's: with the folders /a and /b, /b/chromium comes
  // before /a/google-chrome.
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

/**
 * On Windows, this check only tells whether the file exists.
 */
function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/**
 * The size limit avoids reading a whole browser binary just to look for a path in it.
 */
const MAX_SCRIPT_BYTES = 10_000;

/** On Ubuntu, the command of Chromium is a link to the program `snap`, or a small script that names the link. */
function isSnap(executable: string): boolean {
  // Throws if the path does not exist, so callers must pass an existing file.
  const program = realpathSync(executable);
  if (basename(program) === 'snap') return true;
  return statSync(program).size < MAX_SCRIPT_BYTES && readFileSync(program, 'utf8').includes('/snap/bin/');
}

/** A snap cannot write to hidden folders, and the application's folder is hidden. */
export function browserFolder(executable: string, userData: string): string {
  if (!isSnap(executable)) return join(userData, 'browser');
  return join(homedir(), 'snap', 'chromium', 'common', basename(userData));
}

/** Returns the browser that `TVK_BROWSER` names, or an installed Chromium, Chrome or Edge. */
export function findBrowser(
  env: Environment = process.env,
  platform: NodeJS.Platform = process.platform,
): string | null {
  // A path set by the operator is final: if it cannot be executed, the result is null, with no
  // fallback to an installed browser.
  if (env.TVK_BROWSER) return isProgram(env.TVK_BROWSER) ? env.TVK_BROWSER : null;
  const installed = browserPlaces(platform, env).filter(isProgram);
  // A snap is still better than nothing, so the first one is used if there is no other browser.
  return installed.find((path) => !isSnap(path)) ?? installed[0] ?? null;
}
