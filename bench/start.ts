// From launch to a usable first screen: the application against an empty page in the same browser.
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import { startApplication } from '../e2e/application';
import { BrowserProcess } from '../main/shell/BrowserProcess';
import { hasDisplay } from '../main/shell/browserSwitches';
import { findBrowser } from '../main/shell/findBrowser';

const ROUNDS = Number(process.argv[2]) || 7;
const MOST = 2;

const folder = mkdtempSync(join(tmpdir(), 'tvk-bench-'));
const blankPage = join(folder, 'blank.html');
writeFileSync(blankPage, '<!doctype html><title>Blank</title>');

async function startBlankPage(): Promise<number> {
  const launchedAt = Date.now();
  const place = {
    executable: findBrowser()!,
    folder: join(folder, 'blank'),
    headless: !hasDisplay(),
    openDebuggingPort: false,
  };
  const browser = new BrowserProcess(place, pathToFileURL(blankPage).href, { width: 1320, height: 925 });
  const { session } = await browser.first();
  const expression = `location.protocol === 'file:' &&
    performance.timeOrigin + (performance.getEntriesByType('navigation')[0].loadEventEnd || NaN)`;
  for (;;) {
    const answer = await session.send('Runtime.evaluate', { expression }).catch(() => null);
    if (answer?.result.value > 0) {
      await browser.end();
      return answer!.result.value - launchedAt;
    }
    await wait(10);
  }
}

async function startWholeApplication(): Promise<number> {
  const launchedAt = Date.now();
  const application = await startApplication({ profileFolder: join(folder, 'application') });
  await application.page.getByLabel('Email').waitFor();
  // The page draws nothing before its first screen is mounted with all that it can do.
  const drawnAt = await application.page.evaluate(
    () => performance.timeOrigin + performance.getEntriesByName('first-contentful-paint')[0]!.startTime,
  );
  await application.stop();
  return drawnAt - launchedAt;
}

const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!;

const blank: number[] = [];
const application: number[] = [];
// The first round makes the browser's own files.
for (let round = 0; round <= ROUNDS; round++) {
  const times = [await startBlankPage(), await startWholeApplication()] as const;
  console.log(`blank page ${times[0].toFixed(0)} ms, application ${times[1].toFixed(0)} ms`);
  if (round === 0) continue;
  blank.push(times[0]);
  application.push(times[1]);
}
rmSync(folder, { recursive: true, force: true, maxRetries: 5 });

const ratio = median(application) / median(blank);
console.log(
  `median: ${median(blank).toFixed(0)} ms and ${median(application).toFixed(0)} ms, ${ratio.toFixed(2)} times`,
);
if (ratio > MOST) {
  console.error(`The application may take at most ${MOST} times as long as a blank page.`);
  process.exitCode = 1;
}
