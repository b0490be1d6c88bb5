import type { Group, NewParticipantInfoInput, Participant } from '../../domain/generated/records';
import { groupTimeDifferenceSeconds } from '../../domain/results/builderPrimitives';
import { chipKey } from '../../domain/rules/chipKey';
import { fullName, hasSameName, mayBeSame, nameKey } from '../../domain/rules/personNames';

type Wearer = Pick<
  Participant,
  'bib' | 'chip' | 'race_token' | 'name' | 'lastname' | 'dob' | 'yob' | 'group_id' | 'individual_start_time'
>;
type Named = Pick<Wearer, 'bib' | 'name' | 'lastname'>;

const labelOf = (person: Named) => `${person.bib} ${fullName(person)}`.trim();

/** Spreadsheets remove leading zeros. */
const withoutZeros = (bib: string | null | undefined) => bib?.replace(/^0+(?=.)/, '');

const birthYearOf = ({ dob, yob }: Pick<Wearer, 'dob' | 'yob'>) => Number(dob?.slice(0, 4)) || yob;

/** Compares only the years, because many lists contain no full dates of birth. */
function hasOtherBirthYear(row: NewParticipantInfoInput, wearer: Wearer): boolean {
  const [listed, stored] = [birthYearOf(row), birthYearOf(wearer)];
  return Boolean(listed && stored) && listed !== stored;
}

/** Finds rows that conflict with the stored participants, such as a bib that belongs to another person. */
export function doubtfulBibs(
  rows: readonly NewParticipantInfoInput[],
  race_token: string | null,
  stored: readonly Wearer[],
  groups: readonly Group[],
) {
  const wearers = new Map(stored.map((wearer) => [wearer.bib, wearer]));
  const numbers = new Set(stored.map(({ bib }) => withoutZeros(bib)));
  const listed = new Map(rows.map((row) => [row.bib, row]));
  /** Stored participants, by name, whose bib is missing from the list or belongs to another person in the list. */
  const displaced = new Map<string, Wearer>();
  for (const wearer of stored) {
    const row = listed.get(wearer.bib);
    if (!row || !hasSameName(row, wearer)) displaced.set(nameKey(wearer), wearer);
  }
  displaced.delete('');
  const raceOf = (row: NewParticipantInfoInput) => race_token ?? row.race_token ?? null;
  const [listedRace, another] = new Set(rows.map(raceOf));
  /** A list for one race does not contain the participants of other races. */
  const isCovered = ({ race_token }: Wearer) =>
    another !== undefined || !listedRace || !race_token || race_token === listedRace;

  const conflicts = {
    /** Bibs that belong to another person in the event, for example after a swap. */
    reassignedBibs: [] as string[],
    /** People who already have another bib. The import would register them twice. */
    duplicatePersons: [] as string[],
    withOtherChips: [] as string[],
    /**
     * Participants whom the import would move to another race. They may be different people, because each race may
     * number its bibs from 1.
     */
    raceChanges: [] as string[],
    /** Participants who would change races but keep the start time or wave of their old race. */
    keptStarts: [] as string[],
    /** Bibs that differ from a stored bib only in leading zeros. The import would register the participant twice. */
    differentZeros: [] as string[],
  };
  for (const row of rows) {
    const wearer = wearers.get(row.bib);
    const isSame = wearer !== undefined && hasSameName(row, wearer);
    const namesake = isSame ? undefined : displaced.get(nameKey(row));
    if (!wearer && numbers.has(withoutZeros(row.bib))) conflicts.differentZeros.push(labelOf(row));
    else if (
      namesake &&
      !listed.has(namesake.bib) &&
      isCovered(namesake) &&
      !hasOtherBirthYear(row, namesake)
    ) {
      conflicts.duplicatePersons.push(`${fullName(row)} (${namesake.bib}, ${row.bib})`);
    }
    if (!wearer) continue;
    const [chip, listedChip] = [chipKey(wearer.chip), chipKey(row.chip)];
    if (chip && listedChip && chip !== listedChip) {
      conflicts.withOtherChips.push(`${labelOf(wearer)} (${chip} → ${listedChip})`);
    }
    const { race_token: from, individual_start_time: start, group_id: group } = wearer;
    const isOther = !isSame && (namesake !== undefined || !mayBeSame(row, wearer));
    if (from && raceOf(row) && from !== raceOf(row)) {
      conflicts.raceChanges.push(labelOf(wearer));
      const isWave = groupTimeDifferenceSeconds(groups, group) !== 0;
      const kept = [!row.individual_start_time && start, !row.group_id && isWave && group].filter(Boolean);
      if (kept.length > 0 && !isOther) conflicts.keptStarts.push(`${labelOf(wearer)} (${kept.join(', ')})`);
    } else if (isOther) conflicts.reassignedBibs.push(`${labelOf(wearer)} → ${fullName(row)}`);
  }
  return conflicts;
}
