// Builds what has changed, and runs the tests. Arguments are passed to the test runner.
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { runTool } from './run.mjs';

const args = process.argv.slice(2);
/** The whole suite prints only its failures and a summary. Selected tests print all their output. */
const QUIET = ['--reporter=minimal', '--silent=passed-only'];

await build(['programs', 'page', 'web', 'screens']);
await ensureBrowser();
runTool('vitest/vitest.mjs', ['run', '--passWithNoTests', ...(args.length > 0 ? args : QUIET)]);
