import { spawn } from 'node:child_process';

interface Finished {
  code: number | null;
  output: string;
  errorOutput: string;
}

const TIMEOUT_MS = 10_000;

/** Rejects only if the command cannot be started. */
export function run([program, ...args]: string[], input = ''): Promise<Finished> {
  return new Promise((resolve, reject) => {
    const child = spawn(program!, args, { timeout: TIMEOUT_MS, windowsHide: true });
    const finished: Finished = { code: null, output: '', errorOutput: '' };
    child.stdout.on('data', (text) => (finished.output += text));
    child.stderr.on('data', (text) => (finished.errorOutput += text));
    child.on('error', reject);
    child.on('close', (code, signal) =>
      resolve({ ...finished, code, errorOutput: finished.errorOutput || signal || '' }),
    );
    child.stdin.on('error', () => {});
    child.stdin.end(input);
  });
}

/** Rejects with the command's error output if it fails. */
export async function mustRun(command: string[], input?: string): Promise<string> {
  const { code, output, errorOutput } = await run(command, input);
  if (code !== 0) throw new Error(errorOutput || `${command[0]} ended with ${code}`);
  return output.trim();
}
