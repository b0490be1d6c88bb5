import { existsSync, renameSync } from 'node:fs';
import { join, parse } from 'node:path';

/** Stored data that cannot be read. They are kept for whoever may restore them. */
export interface Damage {
  /** Where they lie now. */
  file: string;
  /** How many were left out, at least; without it the whole file was set aside. */
  records?: number;
  event?: string;
}

export type TellDamage = (damage: Damage) => void;

/** Whether SQLite failed because of what stands in its file. */
export function isDamage(error: unknown): boolean {
  return /^SQLITE_(CORRUPT|NOTADB)/.test((error as { code?: string } | null)?.code ?? '');
}

/** Gives a damaged file another name, so that a new one can take its place. Answers that name. */
export function setAside(file: string, companions: readonly string[] = []): string {
  const { dir, name, ext } = parse(file);
  const kept = join(dir, `${name}.damaged-${Date.now()}${ext}`);
  for (const ending of ['', ...companions]) {
    if (existsSync(file + ending)) renameSync(file + ending, kept + ending);
  }
  return kept;
}
