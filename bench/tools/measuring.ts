import type { Page } from 'playwright-core';

export const percentile = (values: number[], share: number): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length * share)] ?? Infinity;

export const median = (values: number[]): number => percentile(values, 0.5);

/** The benchmark fails if a requirement is not met. */
export function reportResult(name: string, figure: string, isGood: boolean, wanted: string): void {
  console.log(`${isGood ? 'ok  ' : 'FAIL'}  ${name}: ${figure} (required: ${wanted})`);
  if (!isGood) process.exitCode = 1;
}

export function reportMaximum(name: string, value: number, allowed: number): void {
  reportResult(name, value.toFixed(2), value <= allowed, `at most ${allowed.toFixed(2)}`);
}

/** Returns the share of the time that the page's scripts take during some work. */
export async function scriptShareDuring(page: Page, work: () => Promise<unknown>): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Measures processor time, which does not include the work of other programs.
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
