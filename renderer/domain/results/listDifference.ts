/** What changed between two lists that share their start, their end, or both. */
export interface ListDifference<Entry> {
  removed: Entry[];
  added: Entry[];
  /** All that was added stands before the entries that stayed. */
  isAhead: boolean;
  /** All that was added stands after the entries that stayed. */
  isAtEnd: boolean;
}

export function differenceBetween<Entry>(
  before: readonly Entry[],
  after: readonly Entry[],
): ListDifference<Entry> {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  let end = 0;
  while (end < shorter - start && before[before.length - 1 - end] === after[after.length - 1 - end]) end += 1;
  return {
    removed: before.slice(start, before.length - end),
    added: after.slice(start, after.length - end),
    isAhead: start === 0,
    isAtEnd: end === 0,
  };
}
