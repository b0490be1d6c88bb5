import { appendFileSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';

const LARGEST_LOG = 5 * 1024 * 1024;

export interface Log {
  info(message: string): void;
  /** With the place in the code, but nothing of a request: the log's end goes into support reports. */
  error(message: string, error: unknown): void;
}

/** Writes "backend.log" into the diagnostics folder; without one, nothing. */
export function openLog(folder: string | undefined, sessionId: string | undefined): Log {
  const write = (level: string, message: string) => {
    if (!folder) return;
    const file = join(folder, 'backend.log');
    try {
      rotate(file);
      appendFileSync(file, `${new Date().toISOString()} ${sessionId ?? '-'} ${level} ${message}\n`);
    } catch {
      // Timing goes on without a log.
    }
  };
  return {
    info: (message) => write('info', message),
    error: (message, error) => write('error', `${message} ${placeOf(error)}`),
  };
}

function rotate(file: string) {
  const size = statSync(file, { throwIfNoEntry: false })?.size ?? 0;
  if (size >= LARGEST_LOG) renameSync(file, `${file}.1`);
}

/** An error's kind and stack without its message, which may hold a participant's data. */
function placeOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const stack = (error.stack ?? '').split('\n').filter((line) => /^\s+at /.test(line));
  const code = (error as NodeJS.ErrnoException).code;
  return [code ? `${error.name} ${code}` : error.name, ...stack.slice(0, 12)].join('\n');
}
