import { appendFileSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';

const MAX_LOG_BYTES = 5 * 1024 * 1024;

export interface Log {
  info(message: string): void;
  /** Writes no data from a request, because support reports include the end of the log. */
  error(message: string, error: unknown): void;
}

/** If `folder` is undefined, nothing is written. */
export function openLog(folder: string | undefined, sessionId: string | undefined): Log {
  const write = (level: string, message: string) => {
    if (!folder) return;
    const file = join(folder, 'backend.log');
    try {
      rotate(file);
      appendFileSync(file, `${new Date().toISOString()} ${sessionId ?? '-'} ${level} ${message}\n`);
    } catch {
      // Timing continues without a log.
    }
  };
  return {
    info: (message) => write('info', message),
    error: (message, error) => write('error', `${message} ${locationOf(error)}`),
  };
}

function rotate(file: string) {
  const size = statSync(file, { throwIfNoEntry: false })?.size ?? 0;
  if (size >= MAX_LOG_BYTES) renameSync(file, `${file}.1`);
}

/** An error's message may contain a participant's data, so only its type and stack are returned. */
function locationOf(error: unknown): string {
  if (!(error instanceof Error)) return typeof error;
  const stack = (error.stack ?? '').split('\n').filter((line) => /^\s+at /.test(line));
  const code = (error as NodeJS.ErrnoException).code;
  return [code ? `${error.name} ${code}` : error.name, ...stack.slice(0, 12)].join('\n');
}
