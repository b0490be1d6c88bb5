import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import { reportMaximum, scriptShareDuring } from '../tools/measuring';
import { now } from '../tools/runningRace';
import type { openDashboard } from './openDashboard';
import { EVENT } from './raceDay';

const SECONDS = Number(process.argv[2] ?? 60);
const WARM_UP_SECONDS = 10;
const TRACED_SECONDS = 25;
const PER_SECOND = 50;

/** Returns a function that lists all times that the clock has shown since this call. */
async function watchClock(page: Page): Promise<() => Promise<string[]>> {
  const clock = await page.getByRole('timer').elementHandle();
  const texts = await clock!.evaluateHandle((element) => {
    const seen = [element.textContent ?? ''];
    new MutationObserver(() => seen.push(element.textContent ?? '')).observe(element, {
      characterData: true,
      childList: true,
      subtree: true,
    });
    return seen;
  });
  return () => texts.jsonValue();
}

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  args: { name?: string };
  /** In microseconds of processor time. */
  tdur?: number;
}

/** In milliseconds of processor time. */
function longestTask(trace: Buffer): number {
  const { traceEvents } = JSON.parse(trace.toString()) as { traceEvents: TraceEvent[] };
  const mainThreads = traceEvents
    .filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain')
    .map(({ pid, tid }) => `${pid} ${tid}`);
  const tasks = traceEvents.filter(
    ({ name, pid, tid }) => name === 'RunTask' && mainThreads.includes(`${pid} ${tid}`),
  );
  return tasks.reduce((longest, { tdur = 0 }) => Math.max(longest, tdur), 0) / 1000;
}

const secondsOf = (text: string) => text.split(':').reduce((total, part) => total * 60 + Number(part), 0);

/**
 * Measures a dashboard at 50 readings per second, and closes it. These are the requirements:
 * - The page's scripts take at most a third of the time.
 * - The clock shows every second.
 * - No task delays a key press by more than 100 ms.
 */
export async function measureDashboard(
  { page, backend, close }: Awaited<ReturnType<typeof openDashboard>>,
  /** The chip and the checkpoint of a reading, by the reading's number. */
  readingOf: (index: number) => { chip: string; checkpoint_token?: string },
): Promise<void> {
  let sent = 0;
  /** Sends each reading in a separate request, as readers do. */
  async function sendReadings(seconds: number): Promise<void> {
    const answers: Promise<unknown>[] = [];
    const begin = performance.now();
    while (answers.length < seconds * PER_SECOND) {
      const due = ((performance.now() - begin) / 1000) * PER_SECOND;
      while (answers.length < due) {
        const passing = { event_token: EVENT, ...readingOf(sent++), timestamp: formatWallClock(now()) };
        answers.push(backend.call('AddPassingExt', { passing }));
      }
      await pause(5);
    }
    await Promise.all(answers);
  }

  await sendReadings(WARM_UP_SECONDS);
  const clockTexts = await watchClock(page);
  reportMaximum(
    'share of time in scripts',
    await scriptShareDuring(page, () => sendReadings(SECONDS)),
    1 / 3,
  );

  const shown = (await clockTexts()).map(secondsOf);
  const jumps = shown.filter((second, index) => index > 0 && second !== shown[index - 1]! + 1);
  reportMaximum(`times that the clock skipped in ${shown.length} seconds`, jumps.length, 0);

  // Tracing slows the page down, so the trace is recorded in a separate run.
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline'] });
  await sendReadings(TRACED_SECONDS);
  reportMaximum('longest task (ms)', longestTask(await browser.stopTracing()), 100);
  await close();
}
