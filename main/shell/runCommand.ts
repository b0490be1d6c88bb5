import { spawn } from 'node:child_process';

interface Finished {
  code: number | null;
  output: string;
  complaint: string;
}

const ANSWER_LIMIT_MS = 10_000;

/** Runs one of the system's programs to its end; fails only when it cannot be started. */
export function run([program, ...args]: string[], input = ''): Promise<Finished> {
  return new Promise((resolve, reject) => {
    const child = spawn(program!, args, { timeout: ANSWER_LIMIT_MS, windowsHide: true });
    const finished: Finished = { code: null, output: '', complaint: '' };
    child.stdout.on('data', (text) => (finished.output += text));
    child.stderr.on('data', (text) => (finished.complaint += text));
    child.on('error', reject);
    child.on('close', (code, signal) =>
      resolve({ ...finished, code, complaint: finished.complaint || signal || '' }),
    );
    child.stdin.on('error', () => {});
    child.stdin.end(input);
  });
}

/** Answers what the program wrote; fails with its complaint when it did not succeed. */
export async function mustRun(command: string[], input?: string): Promise<string> {
  const { code, output, complaint } = await run(command, input);
  if (code !== 0) throw new Error(complaint || `${command[0]} ended with ${code}`);
  return output.trim();
}
