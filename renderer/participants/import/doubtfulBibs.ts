import { searchText } from '../../domain/formats/searchText';
import type { NewParticipantInfoInput, Participant } from '../../domain/generated/records';
import { chipKey } from '../../domain/rules/chipKey';

type Wearer = Pick<Participant, 'bib' | 'chip' | 'race_token' | 'name' | 'lastname'>;
type Named = Pick<Wearer, 'bib' | 'name' | 'lastname'>;

const fullName = ({ name, lastname }: Named) => [name, lastname].filter(Boolean).join(' ');

const labelOf = (person: Named) => `${person.bib} ${fullName(person)}`.trim();

/** The words of a name, alike in whichever order, letter case and accents a list has them. */
const nameKey = (person: Named) =>
  searchText(fullName(person))
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean)
    .sort()
    .join(' ');

/** One is short for the other, or less than half of the letters are others, all at one place. */
function isNearly(word: string, other: string): boolean {
  const [short, long] = word.length < other.length ? [word, other] : [other, word];
  let start = 0;
  while (start < short.length && short[start] === long[start]) start += 1;
  let end = 0;
  while (end < short.length - start && short.at(-1 - end) === long.at(-1 - end)) end += 1;
  return start === short.length || (long.length - start - end) * 2 < long.length;
}

const hasSameName = (person: Named, other: Named) =>
  fullName(person) === fullName(other) || nameKey(person) === nameKey(other);

/** Newer lists correct names and complete them: each word of the shorter one is still there, or nearly. */
function mayBeSame(person: Named, other: Named): boolean {
  const names = [nameKey(person).split(' '), nameKey(other).split(' ')];
  const [short, long] = names.sort((a, b) => a.length - b.length);
  return short!.every((word) => long!.some((candidate) => isNearly(word, candidate)));
}

/** Spreadsheets take leading zeros away. */
const withoutZeros = (bib: string | null | undefined) => bib?.replace(/^0+(?=.)/, '');

/** Where a list means somebody else than the event has, or undoes what was changed by hand since the last one. */
export function doubtfulBibs(
  rows: readonly NewParticipantInfoInput[],
  race_token: string | null,
  stored: readonly Wearer[],
) {
  const wearers = new Map(stored.map((wearer) => [wearer.bib, wearer]));
  const numbers = new Set(stored.map(({ bib }) => withoutZeros(bib)));
  const listed = new Map(rows.map((row) => [row.bib, row]));
  /** By name, whom the list does not have at his bib. */
  const displaced = new Map<string, Wearer>();
  for (const wearer of stored) {
    const row = listed.get(wearer.bib);
    if (!row || !hasSameName(row, wearer)) displaced.set(nameKey(wearer), wearer);
  }
  displaced.delete('');

  const doubtful = {
    /** Their wearers were swapped, or run in place of the listed ones. */
    ofOtherPersons: [] as string[],
    /** They got another bib since, and would stand twice in their race. */
    ofKnownPersons: [] as string[],
    withOtherChips: [] as string[],
    /** Their wearers are moved, and are others where each race counts from 1. */
    ofOtherRaces: [] as string[],
    /** Their wearers would stand twice in the event. */
    withOtherZeros: [] as string[],
  };
  for (const row of rows) {
    const to = race_token ?? row.race_token;
    const isOfOtherRace = ({ race_token: from }: Wearer) => Boolean(from && to) && from !== to;
    const wearer = wearers.get(row.bib);
    if (!wearer) {
      const namesake = displaced.get(nameKey(row));
      if (numbers.has(withoutZeros(row.bib))) doubtful.withOtherZeros.push(labelOf(row));
      else if (namesake && !isOfOtherRace(namesake)) {
        doubtful.ofKnownPersons.push(`${fullName(row)} (${namesake.bib}, ${row.bib})`);
      }
      continue;
    }
    const [chip, listedChip] = [chipKey(wearer.chip), chipKey(row.chip)];
    if (chip && listedChip && chip !== listedChip) {
      doubtful.withOtherChips.push(`${labelOf(wearer)} (${chip} → ${listedChip})`);
    }
    if (isOfOtherRace(wearer)) doubtful.ofOtherRaces.push(labelOf(wearer));
    else if (!hasSameName(row, wearer) && (displaced.has(nameKey(row)) || !mayBeSame(row, wearer))) {
      doubtful.ofOtherPersons.push(`${labelOf(wearer)} → ${fullName(row)}`);
    }
  }
  return doubtful;
}
