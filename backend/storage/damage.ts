import { existsSync, renameSync } from 'node:fs';
import { join, parse } from 'node:path';

/** Stored data that cannot be read. It is kept, so that someone can try to recover it. */
export interface Damage {
  file: string;
  /** The minimum number of damaged records. Undefined if the whole file was replaced. */
  records?: number;
  event?: string;
}

export type DamageListener = (damage: Damage) => void;

export function isDamage(error: unknown): boolean {
  return /^SQLITE_(CORRUPT|NOTADB)/.test((error as { code?: string } | null)?.code ?? '');
}

/** Renames a damaged file, so that a new one can take its place. Returns the new name. */
export function setAside(file: string, companions: readonly string[] = []): string {
  const { dir, name, ext } = parse(file);
  const kept = join(dir, `${name}.damaged-${Date.now()}${ext}`);
  for (const ending of ['', ...companions]) {
    if (existsSync(file + ending)) renameSync(file + ending, kept + ending);
  }
  return kept;
}
