import { spawn } from 'node:child_process';
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { projectRoot } from './run.mjs';

await exitIfRunning();
await build(['programs', 'page', 'screens']);
await ensureBrowser();
await import('../dist/programs/main.js');
// Only browsers need the web app. It is built later, so that the window opens faster.
setTimeout(buildWebPage, 3000);

function buildWebPage() {
  spawn(process.execPath, ['scripts/build.mjs', 'web'], { cwd: projectRoot, stdio: 'inherit' });
}

/**
 * If the application is already running, it still reads the built files. An update must not replace them before the
 * application exits.
 */
async function exitIfRunning() {
  // After an update, this file still comes from the previous version's build, so the function must keep its name.
  // Before the first build, the file does not exist.
  const program = await import('../dist/programs/running.js').catch(() => null);
  if (!(await program?.turnToRunningCopy(process.argv.slice(2)))) return;
  console.log('TVK is already open. To use a newer version, close TVK and start it again.');
  process.exit(0);
}
