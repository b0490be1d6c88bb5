import type { Page } from 'playwright-core';

export const percentile = (values: number[], share: number): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length * share)] ?? Infinity;

export const median = (values: number[]): number => percentile(values, 0.5);

/** Prints a figure beside its limit; one that is beyond it fails the benchmark. */
export function report(name: string, value: number, allowed: number): void {
  const isWithin = value <= allowed;
  console.log(`${name}: ${value.toFixed(2)} (at most ${allowed.toFixed(2)})${isWithin ? '' : '  TOO MUCH'}`);
  if (!isWithin) process.exitCode = 1;
}

/** The share of the time that the page's scripts work while something is done. */
export async function scriptShareDuring(page: Page, work: () => Promise<unknown>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Processor time: what other programs take meanwhile does not count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const scriptSeconds = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'ScriptDuration')!
      .value;

  const [before, begin] = [await scriptSeconds(), performance.now()];
  await work();
  const share = ((await scriptSeconds()) - before) / ((performance.now() - begin) / 1000);
  await session.detach();
  return share;
}
