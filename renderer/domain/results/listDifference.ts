export interface ListDifference<Entry> {
  removed: readonly Entry[];
  added: readonly Entry[];
  /** Whether all added entries are before the entries that stayed. */
  isAtStart: boolean;
  /** Whether all added entries are after the entries that stayed. */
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
  if (start === 0 && end === 0) return slideBetween(before, after);
  return {
    removed: before.slice(start, before.length - end),
    added: after.slice(start, after.length - end),
    isAtStart: start === 0,
    isAtEnd: end === 0,
  };
}

/** Handles a list that is limited in length: new entries at the start push old entries out at the end. */
function slideBetween<Entry>(before: readonly Entry[], after: readonly Entry[]): ListDifference<Entry> {
  const ahead = before.length === 0 ? -1 : after.indexOf(before[0]!);
  const staying = ahead < 0 ? 0 : after.length - ahead;
  const isSlide =
    staying <= before.length &&
    after.every((entry, index) => index < ahead || entry === before[index - ahead]);
  if (staying === 0 || !isSlide) return { removed: before, added: after, isAtStart: true, isAtEnd: true };
  return { removed: before.slice(staying), added: after.slice(0, ahead), isAtStart: true, isAtEnd: false };
}
