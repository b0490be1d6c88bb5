import type { NewParticipantInfoInput, Participant } from '../../domain/generated/records';
import { chipKey } from '../../domain/rules/chipKey';
import { fullName, hasSameName, mayBeSame, nameKey } from '../../domain/rules/personNames';

type Wearer = Pick<
  Participant,
  'bib' | 'chip' | 'race_token' | 'name' | 'lastname' | 'individual_start_time'
>;
type Named = Pick<Wearer, 'bib' | 'name' | 'lastname'>;

const labelOf = (person: Named) => `${person.bib} ${fullName(person)}`.trim();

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
  const raceOf = (row: NewParticipantInfoInput) => race_token ?? row.race_token ?? null;
  const [listedRace, another] = new Set(rows.map(raceOf));
  /** Of those in other races a list of one race tells nothing. */
  const isCovered = ({ race_token }: Wearer) =>
    another !== undefined || !listedRace || !race_token || race_token === listedRace;

  const doubtful = {
    /** Their wearers were swapped, or run in place of the listed ones. */
    ofOtherPersons: [] as string[],
    /** They got another bib since, and would stand twice in the event. */
    ofKnownPersons: [] as string[],
    withOtherChips: [] as string[],
    /** Their wearers are moved, and are others where each race counts from 1. */
    ofOtherRaces: [] as string[],
    /** Of those who are moved: without a new one, it counts in the other race too. */
    withOldStarts: [] as string[],
    /** Their wearers would stand twice in the event. */
    withOtherZeros: [] as string[],
  };
  for (const row of rows) {
    const wearer = wearers.get(row.bib);
    const isSame = wearer !== undefined && hasSameName(row, wearer);
    const namesake = isSame ? undefined : displaced.get(nameKey(row));
    if (!wearer && numbers.has(withoutZeros(row.bib))) doubtful.withOtherZeros.push(labelOf(row));
    else if (namesake && !listed.has(namesake.bib) && isCovered(namesake)) {
      doubtful.ofKnownPersons.push(`${fullName(row)} (${namesake.bib}, ${row.bib})`);
    }
    if (!wearer) continue;
    const [chip, listedChip] = [chipKey(wearer.chip), chipKey(row.chip)];
    if (chip && listedChip && chip !== listedChip) {
      doubtful.withOtherChips.push(`${labelOf(wearer)} (${chip} → ${listedChip})`);
    }
    const { race_token: from, individual_start_time: start } = wearer;
    const isOther = !isSame && (namesake !== undefined || !mayBeSame(row, wearer));
    if (from && raceOf(row) && from !== raceOf(row)) {
      doubtful.ofOtherRaces.push(labelOf(wearer));
      if (start && !row.individual_start_time && !isOther) {
        doubtful.withOldStarts.push(`${labelOf(wearer)} (${start})`);
      }
    } else if (isOther) doubtful.ofOtherPersons.push(`${labelOf(wearer)} → ${fullName(row)}`);
  }
  return doubtful;
}
