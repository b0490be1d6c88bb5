// Builds what has changed, and opens the application.
import { spawn } from 'node:child_process';
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { projectRoot } from './run.mjs';

await exitIfRunning();
await build(['programs', 'page', 'screens']);
await ensureBrowser();
await import('../dist/programs/main.js');
// Only browsers need the web app, so its build does not slow down the first seconds of the window.
setTimeout(buildWebPage, 3000);

function buildWebPage() {
  spawn(process.execPath, ['scripts/build.mjs', 'web'], { cwd: projectRoot, stdio: 'inherit' });
}

/** A running copy still reads its files, so an update must not replace them before it exits. */
async function exitIfRunning() {
  // After an update this is still the previous version's build, so the function must keep its name. Before the first
  // build there is none.
  const program = await import('../dist/programs/running.js').catch(() => null);
  if (!(await program?.turnToRunningCopy(process.argv.slice(2)))) return;
  console.log('TVK is already open. To use a newer version, close TVK and start it again.');
  process.exit(0);
}
