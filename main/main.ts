import { fork } from 'node:child_process';
import { homedir } from 'node:os';
import { dirname, isAbsolute, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { mkdirSync } from 'node:fs';
import { readSettings, STAND_IN_CLOUD_URL } from '../settings/settings';
import { findBrowser } from './shell/findBrowser';
import { hasDisplay, startBrowser } from './shell/browserProcess';

const programs = dirname(fileURLToPath(import.meta.url));
const page = pathToFileURL(join(programs, '..', 'page', 'index.html')).href;
const settings = readSettings(process.env);

const userData = process.env.TVK_TEST_PROFILE_DIR || join(homedir(), '.config', 'TVK-development');
if (!isAbsolute(userData)) throw new Error('TVK_TEST_PROFILE_DIR must be an absolute isolated path.');
const dataFolder = join(userData, 'data');
mkdirSync(dataFolder, { recursive: true, mode: 0o700 });

const executable = findBrowser();
if (!executable) {
  console.error('Install Chromium, Google Chrome or Microsoft Edge to open the window.');
  process.exit(1);
}

const env = { ...process.env, TVK_DATA_DIR: dataFolder };
const children = [fork(join(programs, 'backend.js'), { cwd: dataFolder, env })];
if (settings.cloudUrl === STAND_IN_CLOUD_URL) {
  children.push(fork(join(programs, 'cloud.js'), { cwd: dataFolder, env }));
}

const headless = !hasDisplay();
if (headless) console.log('There is no display here: the window runs without being shown.');
const browser = startBrowser({
  executable,
  folder: join(userData, 'browser'),
  headless,
  startPage: page,
  width: 1320,
  height: 925,
  openDebuggingPort: process.env.TVK_DEBUGGING_PORT === 'true',
});

function end(): void {
  browser.process.kill();
  for (const child of children) child.kill();
  process.exit(0);
}
browser.devTools.browser.on('Target.targetDestroyed', end);
browser.process.on('exit', end);
process.on('SIGINT', end);
process.on('SIGTERM', end);
await browser.devTools.browser.send('Target.setDiscoverTargets', { discover: true });
