// Builds what changed and runs the tests; arguments go to the test runner.
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { runTool } from './run.mjs';

build(['programs', 'page', 'screens']);
await ensureBrowser();
runTool('vitest/vitest.mjs', ['run', '--passWithNoTests', ...process.argv.slice(2)]);
