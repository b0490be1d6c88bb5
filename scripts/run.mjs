// Small pieces that the project's commands share. Only Node's own modules: this runs before anything is installed.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { addressFor, listenAlone } from './listenAlone.mjs';

export const projectRoot = dirname(dirname(fileURLToPath(import.meta.url)));

function start(command, args, env, cwd = projectRoot) {
  const options = { cwd, stdio: 'inherit', env: { ...process.env, ...env } };
  // There npm is a script of the command line, which takes one text.
  const needsShell = command === 'npm' && process.platform === 'win32';
  return needsShell
    ? spawnSync([command, ...args].join(' '), { ...options, shell: true })
    : spawnSync(command, args, options);
}

/** Runs a command in the project's folder, with its output on the terminal; ends this process when it fails. */
export function run(command, args, env = {}) {
  const result = start(command, args, env);
  if (result.error) throw result.error;
  if (result.status !== 0) process.exit(result.status ?? 1);
}

/** Runs a command, in the project's folder or another one, and answers whether it succeeded. */
export function succeeds(command, args, env = {}, folder) {
  return start(command, args, env, folder).status === 0;
}

/** Runs one of the installed packages' own commands. */
export function runTool(name, args, env) {
  run(process.execPath, [join(projectRoot, 'node_modules', ...name.split('/')), ...args], env);
}

function* filesBelow(path) {
  if (!existsSync(path)) return;
  if (statSync(path).isFile()) {
    yield path;
    return;
  }
  for (const entry of readdirSync(path).sort()) {
    if (entry === 'generated' || entry === 'node_modules') continue;
    yield* filesBelow(join(path, entry));
  }
}

export function hashOf(paths, salt = '') {
  const hash = createHash('sha256').update(salt);
  for (const path of paths) {
    for (const file of filesBelow(join(projectRoot, path))) {
      hash.update(file.slice(projectRoot.length)).update(readFileSync(file));
    }
  }
  return hash.digest('hex');
}

/** Of each user: nobody can clear away what another one's command left when it was killed. */
const workAddress = addressFor(`user ${process.getuid?.()} works in ${projectRoot}`);

/** Which work of others this command has said that it waits for. */
const told = new Set();

/**
 * Does the work unless it is done. One command at a time is at work in this folder: another one waits on its line, which
 * breaks when that has finished or died, and sees then whether anything is left to do.
 */
export async function doOnce({ what, isDone }, work) {
  const tell = () => {
    if (!told.has(what)) console.log(`Another command is ${what} here, and this one waits for it.`);
    told.add(what);
  };
  while (!isDone()) {
    // The work holds this thread: whoever calls meanwhile is heard when it is over.
    const hangUp = (caller) => caller.destroy();
    const end = await listenAlone(workAddress, hangUp, () => endOfOther(tell));
    if (!end) continue;
    if (!isDone()) work();
    return end();
  }
}

/** Resolves when whoever is at work has ended; false when there was nobody. */
function endOfOther(onThere) {
  return new Promise((resolve) => {
    let isThere = false;
    connect(workAddress)
      .on('connect', () => {
        isThere = true;
        onThere();
      })
      .on('error', () => {})
      .on('close', () => resolve(isThere))
      .resume();
  });
}

/** Does the work only when its inputs changed since it was last done, or its result is missing. */
export function whenChanged({ name, inputs, result, salt }, work) {
  const stampFile = join(projectRoot, '.cache', 'stamps', name);
  const hash = hashOf(inputs, salt);
  const isDone = () =>
    existsSync(join(projectRoot, result)) &&
    existsSync(stampFile) &&
    readFileSync(stampFile, 'utf8') === hash;
  return doOnce({ what: 'building TVK', isDone }, () => {
    // Work that is broken off must be done again, even if its inputs change back.
    rmSync(stampFile, { force: true });
    work();
    mkdirSync(dirname(stampFile), { recursive: true });
    writeFileSync(stampFile, hash);
  });
}
