import { spawn, spawnSync } from 'node:child_process';
import { cpSync, existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { hashOf } from '../scripts/run.mjs';

/** A checkout in which nothing is installed or built yet. */
let project: string;
beforeEach(() => {
  project = mkdtempSync(join(tmpdir(), 'tvk-project-'));
  for (const name of ['scripts', 'package.json', 'package-lock.json', '.npmrc']) {
    cpSync(name, join(project, name), { recursive: true });
  }
});
afterEach(() => rmSync(project, { recursive: true, force: true, maxRetries: 5 }));

it('makes a second command wait until the first has ended', async () => {
  const startCommand = () => {
    const work = `
      import { doOnce } from './scripts/run.mjs';
      await doOnce({ what: 'building', isDone: () => false }, () => {
        console.log('at work');
        Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0);
      });`;
    const command = spawn(process.execPath, ['--input-type=module', '-e', work], { cwd: project });
    let output = '';
    command.stdout.on('data', (text) => (output += text));
    return { output: () => output, kill: () => command.kill('SIGKILL') };
  };
  const first = startCommand();
  await expect.poll(first.output).toBe('at work\n');
  const second = startCommand();
  await expect.poll(second.output).toBe('Another command is building. Waiting for it to finish.\n');
  first.kill();
  await expect.poll(second.output).toContain('at work');
  second.kill();
});

it('keeps the installed packages when an update fails', () => {
  const packages = join(project, 'node_modules');
  mkdirSync(packages);
  const note = { lock: hashOf(['package-lock.json']), system: 'another', node: 'v24.1.0' };
  writeFileSync(join(packages, '.installed.json'), JSON.stringify(note));
  const programs = join(project, 'programs');
  mkdirSync(programs);
  writeFileSync(join(programs, 'npm'), '#!/bin/sh\nexit 1\n', { mode: 0o755 });
  writeFileSync(join(programs, 'npm.cmd'), '@exit /b 1\r\n');

  const { status, stderr } = spawnSync(process.execPath, ['scripts/build.mjs'], {
    cwd: project,
    env: { ...process.env, PATH: programs + delimiter + process.env.PATH },
    encoding: 'utf8',
  });
  expect([status, stderr]).toEqual([
    1,
    expect.stringContaining('Or start TVK with Node v24.1.0, as before.'),
  ]);
  expect(existsSync(packages)).toBe(true);
});
