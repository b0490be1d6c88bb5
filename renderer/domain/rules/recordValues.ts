/*
 * Converts loosely typed record values into predictable ones. Unusable input yields a fixed
 * fallback such as null, an empty string or minus infinity.
 */
import { parseTolerantDate } from '../formats/parseTolerantDate';
import type { Checkpoint } from '../generated/records';

/** The fields of backend records come from JSON, so they may contain anything. */

/** Converts a code to capitals, with "_" between words. */
export function normalizeEnumToken(value: unknown): string {
  if (typeof value !== 'string') return '';
  if (/^[A-Z_]+$/.test(value)) return value;
  return value
    .trim()
    .replace(/[\s-]+/g, '_')
    .toUpperCase();
}

export function toFiniteNumberOrNull(value: unknown): number | null {
  // `Number` would turn null and an empty string into 0, which would pass for a real value.
  if (value == null || value === '') return null;
  const number = Number(value);
  return Number.isFinite(number) ? number : null;
}

export function toBooleanFlag(value: unknown): boolean {
  // Strings need their own check, because `Boolean('false')` is true.
  if (typeof value !== 'string') return Boolean(value);
  return ['true', '1', 'yes'].includes(value.trim().toLowerCase());
}

/** Returns minus infinity for an invalid timestamp. */
export function timestampToMillis(value: unknown): number {
  return parseTolerantDate(value)?.getTime() ?? -Infinity;
}

export function trimToNull(value: unknown): string | null {
  return value == null ? null : String(value).trim() || null;
}

export function indexCheckpointsByToken<Entry extends Pick<Checkpoint, 'checkpoint_token'>>(
  checkpoints: readonly Entry[] | null | undefined,
): Map<string, Entry> {
  const index = new Map<string, Entry>();
  for (const checkpoint of checkpoints ?? []) {
    const token = trimToNull(checkpoint?.checkpoint_token);
    // Blank tokens are skipped. If a token occurs twice, the later checkpoint replaces the earlier
    // one.
    if (token) index.set(token, checkpoint);
  }
  return index;
}
