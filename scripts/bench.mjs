// Runs one benchmark: npm run bench NAME.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { projectRoot, run, runTool } from './run.mjs';

const [name, ...args] = process.argv.slice(2);
/**
 * Takes the benchmark names from the folder: `speed.ts` would give "speed", and other files are
 * skipped.
 */
const known = readdirSync(join(projectRoot, 'bench')).flatMap((file) => file.match(/^(.+)\.ts$/)?.[1] ?? []);
// A missing name is undefined, so it also ends here.
if (!known.includes(name)) {
  console.error(`Usage: npm run bench NAME\nBenchmarks: ${known.join(', ')}`);
  process.exit(2);
}
await build(['programs', 'page', 'screens', 'web']);
await ensureBrowser();
runTool('vite/bin/vite.js', ['build', '--mode', 'bench', '--logLevel', 'warn'], { TVK_BENCH: name });
// `--expose-gc` lets the benchmark trigger garbage collection itself.
run(process.execPath, ['--expose-gc', `dist/bench/${name}.js`, ...args]);
