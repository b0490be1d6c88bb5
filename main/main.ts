/*
 * Starts the desktop program: it finds a browser, creates the shell that shows the page in it, and
 * starts the application with settings, environment and file places. Each step needs the results
 * of the earlier ones, and a missing browser or a failed start ends the process with status 1 and
 * a message on stderr. After the start, uncaught errors are shown in a box and termination signals
 * call the application's end function.
 */
import { randomUUID } from 'node:crypto';
import { dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { addressWithSettings } from '../settings/pageSettings';
import { readSettings } from '../settings/settings';
import { APP_VERSION } from './buildValues';
import { BrowserShell } from './shell/BrowserShell';
import { hasDisplay } from './shell/browserSwitches';
import { findBrowser, MISSING_BROWSER, OTHER_BROWSER } from './shell/findBrowser';
import { startApplication } from './startApplication';
import { WINDOW_SIZE } from './window/mainWindow';

const program = fileURLToPath(import.meta.url);
const programsFolder = dirname(program);
const buildFolder = dirname(programsFolder);

function exitWith(message: string): never {
  process.stderr.write(`${message}\n`);
  process.exit(1);
}

const browser = findBrowser();
if (!browser) exitWith(MISSING_BROWSER);

const headless = !hasDisplay();
if (headless) process.stdout.write('This computer has no display, so TVK runs without showing its window.\n');

const packaged = process.env.TVK_DEVELOPMENT !== 'true';
/**
 * The page address and startApplication both receive this one object, so they work with the same
 * launch ID.
 */
const env = { ...process.env, TVK_PAGE_LAUNCH: randomUUID() };
const pageFileUrl = addressWithSettings(pathToFileURL(join(buildFolder, 'page', 'index.html')).href, env);
/**
 * The development address counts only in development; if it is unset, the built page is used.
 */
const pageUrl = (!packaged && process.env.TVK_DEVELOPMENT_PAGE_URL) || pageFileUrl;
const shell = new BrowserShell({
  appVersion: APP_VERSION,
  packaged,
  program,
  browser,
  headless,
  openDebuggingPort: process.env.TVK_DEBUGGING_PORT === 'true',
  pageScripts: join(programsFolder, 'pageScripts.js'),
  firstPage: { url: pageUrl, size: WINDOW_SIZE },
  onNoWindow: ({ message }) => exitWith(`TVK cannot open its window: ${message}\n${OTHER_BROWSER}`),
});

const application = await startApplication({
  shell,
  settings: readSettings(process.env),
  env,
  process,
  launchArguments: process.argv.slice(2),
  places: {
    pageUrl,
    backendScript: join(programsFolder, 'backend.js'),
    cloudScript: join(programsFolder, 'cloud.js'),
    webBuild: join(buildFolder, 'web'),
    screensBuilds: [join(buildFolder, 'screens')],
  },
}).catch(({ message, cause }: Error) => {
  // A cause that is a string is taken as the path of the damaged file.
  const remedy =
    typeof cause === 'string'
      ? `\nMove this damaged file to another folder, then sign in again: ${cause}`
      : '';
  exitWith(`TVK cannot start: ${message}${remedy}`);
});

if (!application) process.exit(0);

let isShowingError = false;
// An error in this program must not stop the timing of a race.
async function showUnexpectedError(error: Error) {
  // Errors that arrive while a box is open are dropped, so a repeating error cannot pile up boxes.
  if (isShowingError) return;
  isShowingError = true;
  const title = 'An unexpected error occurred in TVK';
  const box = { type: 'error', title, message: title, detail: String(error.stack ?? error) } as const;
  await shell.showMessageBox({ ...box, buttons: ['OK'], defaultId: 0, cancelId: 0 }).catch(() => {});
  isShowingError = false;
}
process.on('uncaughtException', (error) => void showUnexpectedError(error));
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, application.end);
