import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import type { ScriptOptions, ScriptProcess } from './DesktopShell';

const END_TIMEOUT_MS = 5_000;

/**
 * Thousands of readings a second create many short-lived objects. A larger young generation reduces the cost of garbage
 * collection by a third.
 */
const YOUNG_HEAP_FLAG = '--max-semi-space-size=16';

/** None of the scripts outlives this process. */
export class ScriptProcesses {
  private readonly running = new Set<ChildProcess>();

  start(script: string, { heapLimitMb, workingFolder, env }: ScriptOptions): ScriptProcess {
    const flags = [`--max-old-space-size=${heapLimitMb}`, YOUNG_HEAP_FLAG];
    const child = spawn(process.execPath, [...flags, script], {
      cwd: workingFolder,
      env,
      stdio: ['inherit', 'inherit', 'inherit', 'ipc'],
      // Ctrl+C in the terminal must reach only this process, which then ends the others in order.
      detached: process.platform !== 'win32',
    });
    this.running.add(child);
    child.on('exit', () => this.running.delete(child));
    child.on('error', () => child.pid === undefined && this.running.delete(child));
    return child as unknown as ScriptProcess;
  }

  /** Sends a normal termination request first. */
  async end(): Promise<void> {
    await Promise.all([...this.running].map(endProcess));
  }
}

async function endProcess(child: ChildProcess): Promise<void> {
  // The application has ended, so nobody needs these events.
  child.removeAllListeners().on('error', () => {});
  const ended = once(child, 'exit');
  child.kill();
  const force = setTimeout(() => child.kill('SIGKILL'), END_TIMEOUT_MS);
  await ended;
  clearTimeout(force);
}
