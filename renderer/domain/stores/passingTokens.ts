import type { Passing } from '../generated/records';

export function normalizePassingToken(token: unknown): string | null {
  return token == null ? null : String(token).trim() || null;
}

/**
 * Later passings have greater tokens. A longer token is greater than a shorter one. Tokens of the same length are
 * compared as strings.
 */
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
