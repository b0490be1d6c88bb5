// Small pieces that the project's commands share. Only Node's own modules: this runs before anything is installed.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const projectRoot = dirname(dirname(fileURLToPath(import.meta.url)));

function start(command, args, env) {
  const options = { cwd: projectRoot, stdio: 'inherit', env: { ...process.env, ...env } };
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

/** Runs a command and answers whether it succeeded. */
export function succeeds(command, args, env = {}) {
  return start(command, args, env).status === 0;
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

function isAtWork(runningFile) {
  try {
    return process.kill(Number(readFileSync(runningFile, 'utf8')), 0);
  } catch {
    return false;
  }
}

/** Does the work only when its inputs changed since it was last done, or its result is missing. */
export function whenChanged({ name, inputs, result, salt }, work) {
  const stampFile = join(projectRoot, '.cache', 'stamps', name);
  const runningFile = `${stampFile}.running`;
  const hash = hashOf(inputs, salt);
  const isDone = () =>
    existsSync(join(projectRoot, result)) &&
    existsSync(stampFile) &&
    readFileSync(stampFile, 'utf8') === hash;
  // Another command may be doing the same.
  const patience = Date.now() + 120_000;
  while (!isDone() && isAtWork(runningFile) && Date.now() < patience)
    Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 200);
  if (isDone()) return false;
  // Work that is broken off must be done again, even if its inputs change back.
  rmSync(stampFile, { force: true });
  mkdirSync(dirname(stampFile), { recursive: true });
  writeFileSync(runningFile, String(process.pid));
  work();
  rmSync(runningFile, { force: true });
  writeFileSync(stampFile, hash);
  return true;
}
