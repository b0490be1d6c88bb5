// Opens the application, after building what changed.
import { spawn } from 'node:child_process';
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { projectRoot } from './run.mjs';

await leaveToRunningCopy();
await build(['programs', 'page', 'screens']);
await ensureBrowser();
await import('../dist/programs/main.js');
// Only a browser needs the web page: the window has its first moments to itself.
setTimeout(buildWebPage, 3000);

function buildWebPage() {
  spawn(process.execPath, ['scripts/build.mjs', 'web'], { cwd: projectRoot, stdio: 'inherit' });
}

/** A copy that runs still reads its files: after an update they must stay as they are until it has ended. */
async function leaveToRunningCopy() {
  // Before the first build there is none.
  const program = await import('../dist/programs/running.js').catch(() => null);
  if (!(await program?.turnToRunningCopy(process.argv.slice(2)))) return;
  console.log('TVK is open already. To use a newer version, close it and start it again.');
  process.exit(0);
}
