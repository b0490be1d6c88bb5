/*
 * Adds up the gzipped size of each script that the built index.html refers to and holds the total
 * to a limit.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { expect, it } from 'vitest';

const PAGE = 'dist/page';
const MAX_BYTES = 400 * 1024;

it('loads at most 400 KB of compressed script before the first screen', () => {
  const html = readFileSync(join(PAGE, 'index.html'), 'utf8');
  const scripts = [...html.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, path]) => path!);
  // Without a match the sum would be 0 and the limit would pass unnoticed.
  expect(scripts.length).toBeGreaterThan(0);

  const size = scripts.reduce((sum, path) => sum + gzipSync(readFileSync(join(PAGE, path))).length, 0);
  expect(size).toBeLessThanOrEqual(MAX_BYTES);
});
