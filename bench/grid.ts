/**
 * The participants grid with its real columns against the bare library with columns of plain text: 20,000 rows
 * and 20 columns, in one real browser. Each step may take at most one and a half times as long as there.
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

// Without a frame limit a step takes as long as its work, not as long as the wait for the next frame.
const benchPage = await serveBenchPage('grid-page', ['--disable-frame-rate-limit', '--disable-gpu-vsync']);
const ours: Times[] = [];
const bare: Times[] = [];
for (let round = 0; round < ROUNDS; round++) {
  ours.push(await measure(false));
  bare.push(await measure(true));
}
await benchPage.close();

let tooSlow = false;
console.log('step            participants grid   bare library   ratio');
for (const step of Object.keys(ours[0]!)) {
  const [own, their] = [ours, bare].map((rounds) => median(rounds.map((times) => times[step]!)));
  // Each round is compared by itself: the computer is not equally fast all the time.
  const ratio = median(ours.map((times, round) => times[step]! / bare[round]![step]!));
  tooSlow ||= ratio > ALLOWED;
  const columns = [`${own!.toFixed(1)} ms`.padStart(17), `${their!.toFixed(1)} ms`.padStart(14)];
  console.log(
    `${step.padEnd(14)}${columns.join('')}${ratio.toFixed(2).padStart(8)}${ratio > ALLOWED ? '  too slow' : ''}`,
  );
}
process.exitCode = tooSlow ? 1 : 0;
