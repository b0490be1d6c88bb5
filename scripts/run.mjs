// Uses only Node's own modules, because it runs before anything is installed.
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
  // On Windows, npm is a shell script, and the shell expects the whole command as one string.
  const needsShell = command === 'npm' && process.platform === 'win32';
  return needsShell
    ? spawnSync([command, ...args].join(' '), { ...options, shell: true })
    : spawnSync(command, args, options);
}

/** Exits when the command fails. */
export function run(command, args, env = {}) {
  const result = start(command, args, env);
  if (result.error) throw result.error;
  if (result.status !== 0) process.exit(result.status ?? 1);
}

export function succeeds(command, args, env = {}, folder) {
  return start(command, args, env, folder).status === 0;
}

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

/**
 * The address includes the user. If another user's command was killed, nobody else can delete the socket that it left
 * behind.
 */
const workAddress = addressFor(`user ${process.getuid?.()} works in ${projectRoot}`);

/** Makes this command print only once that it is waiting for the same task. */
const reported = new Set();

/**
 * Only one command at a time works in this folder. Other commands wait until it has finished or died, and then check
 * whether any work is left.
 */
export async function doOnce({ what, isDone }, work) {
  const report = () => {
    if (!reported.has(what)) console.log(`Another command is ${what}. Waiting for it to finish.`);
    reported.add(what);
  };
  while (!isDone()) {
    // The work blocks this thread, so waiting commands get no response until it is finished.
    const hangUp = (caller) => caller.destroy();
    const end = await listenAlone(workAddress, hangUp, () => waitForOther(report));
    if (!end) continue;
    if (!isDone()) work();
    return end();
  }
}

/** Returns false if no other command was running. */
function waitForOther(onConnect) {
  return new Promise((resolve) => {
    let isConnected = false;
    connect(workAddress)
      .on('connect', () => {
        isConnected = true;
        onConnect();
      })
      .on('error', () => {})
      .on('close', () => resolve(isConnected))
      .resume();
  });
}

export function whenChanged({ name, inputs, result, salt }, work) {
  const stampFile = join(projectRoot, '.cache', 'stamps', name);
  const hash = hashOf(inputs, salt);
  const isDone = () =>
    existsSync(join(projectRoot, result)) &&
    existsSync(stampFile) &&
    readFileSync(stampFile, 'utf8') === hash;
  return doOnce({ what: 'building TVK', isDone }, () => {
    // The stamp is deleted first, so that interrupted work is repeated even if its inputs change back.
    rmSync(stampFile, { force: true });
    work();
    mkdirSync(dirname(stampFile), { recursive: true });
    writeFileSync(stampFile, hash);
  });
}
