import type { Passing } from '../generated/records';

/** A token as every store and list compares it, or null for none. */
export function normalizePassingToken(token: unknown): string | null {
  return token == null ? null : String(token).trim() || null;
}

/** Later passings have greater tokens: the longer one, else the later one in text order. */
export function comparePassingTokens(first: string, second: string): number {
  return first.length - second.length || first.localeCompare(second);
}

export function greatestPassingToken(passings: readonly Passing[]): string | null {
  let greatest: string | null = null;
  for (const passing of passings) {
    const token = normalizePassingToken(passing.passing_token);
    if (token !== null && (greatest === null || comparePassingTokens(token, greatest) > 0)) greatest = token;
  }
  return greatest;
}
