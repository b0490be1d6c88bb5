/**
 * Measures a page that receives live readings in a real browser. These are the requirements:
 * - A batch of 250 readings costs at most twice as much with 50,000 passings in the store as with 500.
 * - At 500 readings per second, the page's scripts take at most a fifth of the time.
 * - The page's memory does not grow once the store is full.
 */
import type { CDPSession, Page } from 'playwright-core';
import type { BenchPage } from './live-page/main';
import { serveBenchPage } from './tools/browserPage';
import { median, reportMaximum } from './tools/measuring';

const SECONDS = Number(process.argv[2] ?? 60);
/** The page uses extra memory at first. A measurement that starts too early would hide later growth. */
const WARM_UP_SECONDS = 70;
const ROUNDS = 21;
/** One batch takes less than a millisecond, so only the total of many batches is a stable figure. */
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
console.log(
  `a batch of 250 readings: ${few.toFixed(2)} ms with 500 passings in the store, ${many.toFixed(2)} ms with 50,000`,
);
// Each round is compared separately, because the computer's speed varies.
const ratios = costs.many.map((cost, round) => cost / costs.few[round]!);
reportMaximum('time of a batch with 50,000 passings, relative to 500', median(ratios), 2);

// Uses a new page, because memory that the old page frees after the batches would hide growth.
await page.close();
page = await served.open();
await call('show', 'leaders');
await call('fillStore');
await call('feed', WARM_UP_SECONDS, 500);
const session = await page.context().newCDPSession(page);
// Measures processor time, which does not include the work of other programs.
await session.send('Performance.enable', { timeDomain: 'threadTicks' });
const before = await metrics(session);
await call('feed', SECONDS, 500);
const after = await metrics(session);
reportMaximum(
  'share of time in scripts',
  (after.scriptSeconds - before.scriptSeconds) / (after.seconds - before.seconds),
  0.2,
);
console.log(
  `memory: ${(before.heap / 2 ** 20).toFixed(1)} MB before, ${(after.heap / 2 ** 20).toFixed(1)} MB after`,
);
reportMaximum('memory after, relative to before', after.heap / before.heap, 1.05);
await served.close();
