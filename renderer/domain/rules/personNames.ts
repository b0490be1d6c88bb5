import { searchText } from '../formats/searchText';
import type { Participant } from '../generated/records';

type Named = Pick<Participant, 'name' | 'lastname'>;

export const fullName = ({ name, lastname }: Named) => [name, lastname].filter(Boolean).join(' ');

/** Ignores word order, letter case and accents. */
export const nameKey = (person: Named) =>
  fullName(person)
    .split(/[^\p{L}\p{M}\p{N}]+/u)
    .filter(Boolean)
    .map(searchText)
    .sort()
    .join(' ');

/**
 * Whether two words are similar: either one begins with the other, or they differ only in one run of letters that is
 * shorter than half of the longer word.
 */
function isNearly(word: string, other: string): boolean {
  const [short, long] = word.length < other.length ? [word, other] : [other, word];
  let start = 0;
  while (start < short.length && short[start] === long[start]) start += 1;
  let end = 0;
  while (end < short.length - start && short.at(-1 - end) === long.at(-1 - end)) end += 1;
  return start === short.length || (long.length - start - end) * 2 < long.length;
}

export const hasSameName = (person: Named, other: Named) =>
  fullName(person) === fullName(other) || nameKey(person) === nameKey(other);

/**
 * The names can differ slightly, because newer lists correct or complete them. Each word of the shorter name must be
 * similar to a word of the longer name.
 */
export function mayBeSame(person: Named, other: Named): boolean {
  const names = [nameKey(person).split(' '), nameKey(other).split(' ')];
  const [short, long] = names.sort((a, b) => a.length - b.length);
  return short!.every((word) => long!.some((candidate) => isNearly(word, candidate)));
}
