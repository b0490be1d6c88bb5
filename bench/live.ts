/**
 * A page under live readings, in a real browser:
 * - a batch of 250 readings costs at most twice as much with 50,000 passings held as with 500;
 * - at 500 readings a second the page's scripts take at most a fifth of the time;
 * - the page's memory does not grow once the store is full.
 */
import type { CDPSession, Page } from 'playwright-core';
import type { BenchPage } from './live-page/main';
import { serveBenchPage } from './tools/browserPage';
import { median, report } from './tools/measuring';

const SECONDS = Number(process.argv[2] ?? 60);
/** The page holds more at first than later: measured too early, that would hide a growth. */
const WARM_UP_SECONDS = 70;
const ROUNDS = 21;
/** One batch takes less than a millisecond: only many of them give a steady figure. */
const BATCHES = 200;

type BenchWindow = { benchPage: BenchPage };

async function batchCost(page: Page, held: number): Promise<number> {
  const times = await page.evaluate(
    (counts) => (window as unknown as BenchWindow).benchPage.timeBatches(...counts),
    [held, BATCHES] as const,
  );
  return median(times);
}

async function metrics(session: CDPSession) {
  for (let times = 0; times < 3; times += 1) await session.send('HeapProfiler.collectGarbage');
  const answer = await session.send('Performance.getMetrics');
  const values = Object.fromEntries(answer.metrics.map(({ name, value }) => [name, value]));
  return {
    seconds: performance.now() / 1000,
    scriptSeconds: values.ScriptDuration!,
    heap: values.JSHeapUsedSize!,
  };
}

const served = await serveBenchPage('live-page');
let page = await served.open();
const call = (name: 'show' | 'fillStore' | 'feed', ...args: unknown[]) =>
  page.evaluate(
    ([operation, parameters]) => {
      const { benchPage } = window as unknown as {
        benchPage: Record<string, (...values: unknown[]) => unknown>;
      };
      return benchPage[operation]!(...parameters);
    },
    [name, args] as const,
  );

await call('show', 'dashboard');
await page.getByText('passings').waitFor();
const costs = { few: [] as number[], many: [] as number[] };
for (let round = 0; round < ROUNDS; round++) {
  costs.few.push(await batchCost(page, 500));
  costs.many.push(await batchCost(page, 50_000));
}
const [few, many] = [median(costs.few), median(costs.many)];
console.log(`a batch of 250: ${few.toFixed(2)} ms with 500 held, ${many.toFixed(2)} ms with 50,000`);
// Each round is compared by itself: the computer is not equally fast all the time.
const ratios = costs.many.map((cost, round) => cost / costs.few[round]!);
report('batch cost, full store to small store', median(ratios), 2);

// A page of its own, so that nothing left from the batches counts as memory that was given back.
await page.close();
page = await served.open();
await call('show', 'leaders');
await call('fillStore');
await call('feed', WARM_UP_SECONDS, 500);
const session = await page.context().newCDPSession(page);
// Processor time: what other programs take meanwhile does not count.
await session.send('Performance.enable', { timeDomain: 'threadTicks' });
const before = await metrics(session);
await call('feed', SECONDS, 500);
const after = await metrics(session);
report(
  'share of time in scripts',
  (after.scriptSeconds - before.scriptSeconds) / (after.seconds - before.seconds),
  0.2,
);
console.log(`memory: ${(before.heap / 2 ** 20).toFixed(1)} MB, then ${(after.heap / 2 ** 20).toFixed(1)} MB`);
report('memory after to before', after.heap / before.heap, 1.05);
await served.close();
