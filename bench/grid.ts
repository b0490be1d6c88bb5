/**
 * Compares the participants grid with the grid library alone, at 20,000 rows and 20 columns in a real browser. Each
 * step may take at most 1.5 times as long as with the library alone.
 */
import { serveBenchPage } from './tools/browserPage';
import { median } from './tools/measuring';

const ROUNDS = Number(process.argv[2] ?? 7);
const ALLOWED = 1.5;

type Times = Record<string, number>;

interface BenchPage {
  prepare: (bare: boolean) => string[];
  run: (step: string) => Promise<number>;
}

async function measure(bare: boolean): Promise<Times> {
  const page = await benchPage.open();
  await page.waitForFunction(() => 'prepare' in window);
  const steps = await page.evaluate((isBare) => (window as unknown as BenchPage).prepare(isBare), bare);
  const times: Times = {};
  for (const step of steps) {
    times[step] = await page.evaluate((name) => (window as unknown as BenchPage).run(name), step);
  }
  await page.close();
  return times;
}

// Without a frame limit, the measured time does not include the wait for the next frame.
const benchPage = await serveBenchPage('grid-page', ['--disable-frame-rate-limit', '--disable-gpu-vsync']);
const ours: Times[] = [];
const bare: Times[] = [];
for (let round = 0; round < ROUNDS; round++) {
  ours.push(await measure(false));
  bare.push(await measure(true));
}
await benchPage.close();

let tooSlow = false;
console.log('step            participants grid  library alone   ratio');
for (const step of Object.keys(ours[0]!)) {
  const [own, their] = [ours, bare].map((rounds) => median(rounds.map((times) => times[step]!)));
  // Each round is compared separately, because the computer's speed varies.
  const ratio = median(ours.map((times, round) => times[step]! / bare[round]![step]!));
  tooSlow ||= ratio > ALLOWED;
  const columns = [`${own!.toFixed(1)} ms`.padStart(17), `${their!.toFixed(1)} ms`.padStart(14)];
  console.log(
    `${step.padEnd(14)}${columns.join('')}${ratio.toFixed(2).padStart(8)}${ratio > ALLOWED ? '  too slow' : ''}`,
  );
}
process.exitCode = tooSlow ? 1 : 0;
