/*
 * Deletes all but the 20 most recently modified automatic reports in a folder, leaving files with
 * other names alone.
 */
import { readdirSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { MainLog } from './mainLog';

const MAX_REPORTS = 20;

export function pruneAutomaticReports(folder: string, log: MainLog): void {
  try {
    const reports = readdirSync(folder)
      .filter((name) => name.startsWith('TVK-diagnostic-') && name.endsWith('.txt'))
      .map((name) => ({ path: join(folder, name), writtenAt: statSync(join(folder, name)).mtimeMs }))
      .sort((a, b) => b.writtenAt - a.writtenAt);
    // Sorted newest first, so with 22 reports the slice holds the two oldest.
    for (const { path } of reports.slice(MAX_REPORTS)) rmSync(path);
  } catch (error) {
    log.error('[diagnostics] failed to prune automatic reports', error);
  }
}
