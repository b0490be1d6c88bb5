import { appendFileSync } from 'node:fs';
import { inspect } from 'node:util';
import { MAX_DIAGNOSTIC_FILE_BYTES, rotateDiagnosticFile } from './diagnosticFiles';

type Level = 'error' | 'warn' | 'info';

/** Writes nothing until the diagnostics folder is known to work. */
export class MainLog {
  private path = '';

  writeTo(path: string): void {
    this.path = path;
  }

  error = (...parts: unknown[]): void => this.write('error', parts);
  warn = (...parts: unknown[]): void => this.write('warn', parts);
  info = (...parts: unknown[]): void => this.write('info', parts);

  private write(level: Level, parts: unknown[]): void {
    if (!this.path) return;
    const text = parts
      .map((part) => (typeof part === 'string' ? part : inspect(part, { depth: 6 })))
      .join(' ');
    try {
      rotateDiagnosticFile(this.path, MAX_DIAGNOSTIC_FILE_BYTES);
      appendFileSync(this.path, `${new Date().toISOString()} [${level}] ${text}\n`);
    } catch {
      // A full disk must not stop the timing, and there is nowhere else to report it.
    }
  }
}
