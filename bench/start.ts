// Compares the start of the application, up to a usable first screen, with that of a blank page in the same browser.
import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { BrowserProcess } from '../main/shell/BrowserProcess';
import { hasDisplay } from '../main/shell/browserSwitches';
import { findBrowser } from '../main/shell/findBrowser';
import { WINDOW_SIZE } from '../main/window/mainWindow';
import { median } from './tools/measuring';

const ROUNDS = 9;
const MAX_RATIO = 2;
const BLANK = '--blank';

/** In milliseconds since 1970. NaN before the first paint. */
const DRAWN_AT = `performance.timeOrigin + performance.getEntriesByName('first-contentful-paint')[0]?.startTime`;

const [option, profileFolder] = process.argv.slice(2);
if (option === BLANK) await showBlankPage(profileFolder!);
else await compare();

/** Launches the application and the blank page in turn, so that other work of the computer affects both. */
async function compare(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'tvk-bench-'));
  const times: { blank: number; application: number }[] = [];
  // The first round only creates the browser's files.
  for (let round = 0; round <= ROUNDS; round++) {
    const pair = { blank: launchBlankPage(folder), application: await launchApplication(folder) };
    if (round > 0) times.push(pair);
  }
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });

  const blank = median(times.map((pair) => pair.blank));
  const application = median(times.map((pair) => pair.application));
  // Each round is compared separately, because the computer's speed varies.
  const ratio = median(times.map((pair) => pair.application / pair.blank));
  console.log(`blank page ${blank.toFixed(0)} ms, application ${application.toFixed(0)} ms`);
  console.log(`${ratio.toFixed(2)} times as long as the blank page (required: at most ${MAX_RATIO})`);
  process.exitCode = ratio > MAX_RATIO ? 1 : 0;
}

function launchBlankPage(folder: string): number {
  const launchedAt = Date.now();
  const args = [process.argv[1]!, BLANK, join(folder, 'blank')];
  return Number(spawnSync(process.execPath, args, { encoding: 'utf8' }).stdout) - launchedAt;
}

async function launchApplication(folder: string): Promise<number> {
  // Imported here and not at the top, because the import takes longer than showing the blank page.
  const { startApplication } = await import('../e2e/support/application');
  const launchedAt = Date.now();
  const profileFolder = join(folder, 'application');
  const application = await startApplication({ profileFolder, connectAfterMs: 2_000 });
  // The page paints nothing until its first screen is ready for use.
  await application.page.getByLabel('Email').waitFor();
  const drawnAt = (await application.page.evaluate(DRAWN_AT)) as number;
  await application.stop();
  return drawnAt - launchedAt;
}

async function showBlankPage(folder: string): Promise<void> {
  // An empty page would never report its first paint.
  const file = `${folder}.html`;
  writeFileSync(file, '<!doctype html><title>Blank</title>Blank');
  const place = { executable: findBrowser()!, folder, headless: !hasDisplay(), openDebuggingPort: false };
  const browser = new BrowserProcess(place, pathToFileURL(file).href, WINDOW_SIZE);
  const { session } = await browser.first();

  const expression = `location.protocol === 'file:' && ${DRAWN_AT}`;
  for (let drawnAt = 0; ; await wait(10)) {
    const answer = await session.send('Runtime.evaluate', { expression }).catch(() => null);
    drawnAt = Number(answer?.result.value) || 0;
    if (!drawnAt) continue;
    process.stdout.write(String(drawnAt));
    break;
  }
  await browser.end();
}
