// Builds what changed and runs the tests; arguments go to the test runner.
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { runTool } from './run.mjs';

const args = process.argv.slice(2);
/** The whole suite tells only its failures and its sum; tests that are named show all that they write. */
const QUIET = ['--reporter=minimal', '--silent=passed-only'];

await build(['programs', 'page', 'web', 'screens']);
await ensureBrowser();
runTool('vitest/vitest.mjs', ['run', '--passWithNoTests', ...(args.length > 0 ? args : QUIET)]);
