/**
 * The participants grid with its real columns against the bare library with columns of plain text: 20,000 rows
 * and 20 columns, in one real browser. Each step may take at most one and a half times as long as there.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium, type Browser } from 'playwright-core';
import { build } from 'vite';

const ROUNDS = Number(process.argv[2] ?? 7);
const ALLOWED = 1.5;
const pageDir = join(process.cwd(), 'dist/bench/grid-page');

type Times = Record<string, number>;

interface BenchPage {
  prepare: (bare: boolean) => string[];
  run: (step: string) => Promise<number>;
}

async function buildPage() {
  await build({
    configFile: false,
    root: 'bench/grid-page',
    base: './',
    logLevel: 'warn',
    plugins: [react()],
    build: { outDir: pageDir, emptyOutDir: true, target: 'es2022', chunkSizeWarningLimit: 4000 },
  });
}

const contentTypes: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
};

async function servePage() {
  const server = createServer((request, response) => {
    const path = new URL(request.url!, 'http://localhost').pathname;
    readFile(join(pageDir, path === '/' ? 'index.html' : path)).then(
      (content) =>
        response.setHeader('content-type', contentTypes[extname(path)] ?? 'text/html').end(content),
      () => response.writeHead(404).end(),
    );
  });
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    close: () => server.close(),
  };
}

async function measure(browser: Browser, address: string, bare: boolean): Promise<Times> {
  const page = await browser.newPage({ viewport: { width: 1600, height: 900 } });
  await page.goto(address, { waitUntil: 'networkidle' });
  const steps = await page.evaluate((isBare) => (window as unknown as BenchPage).prepare(isBare), bare);
  const times: Times = {};
  for (const step of steps) {
    times[step] = await page.evaluate((name) => (window as unknown as BenchPage).run(name), step);
  }
  await page.close();
  return times;
}

function median(values: number[]): number {
  return values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;
}

await buildPage();
const { address, close } = await servePage();
// Without a frame limit a step takes as long as its work, not as long as the wait for the next frame.
const browser = await chromium.launch({
  executablePath: process.env.TVK_BROWSER ?? '/usr/bin/chromium',
  args: ['--no-sandbox', '--disable-frame-rate-limit', '--disable-gpu-vsync'],
});
const ours: Times[] = [];
const bare: Times[] = [];
for (let round = 0; round < ROUNDS; round++) {
  ours.push(await measure(browser, address, false));
  bare.push(await measure(browser, address, true));
}
await browser.close();
close();

let tooSlow = false;
console.log('step            participants grid   bare library   ratio');
for (const step of Object.keys(ours[0]!)) {
  const [own, their] = [ours, bare].map((rounds) => median(rounds.map((times) => times[step]!)));
  const ratio = own! / their!;
  tooSlow ||= ratio > ALLOWED;
  const columns = [`${own!.toFixed(1)} ms`.padStart(17), `${their!.toFixed(1)} ms`.padStart(14)];
  console.log(
    `${step.padEnd(14)}${columns.join('')}${ratio.toFixed(2).padStart(8)}${ratio > ALLOWED ? '  too slow' : ''}`,
  );
}
process.exitCode = tooSlow ? 1 : 0;
