import { chipKey } from '../../renderer/domain/rules/chipKey';
import type { EventRecords, StoredParticipant, StoredPassing, StoredRace } from './records';

/**
 * The time to classify a participant's readings grows with the square of the number of checkpoints on the course.
 * Without a limit, a small file could stop the timing for hours. For a race with ten checkpoints, the limit is ten
 * million readings.
 */
const MAX_WORK = 1e9;

interface Lists {
  races?: readonly StoredRace[];
  participants?: readonly StoredParticipant[];
  chipReferences?: readonly EventRecords['chipReferences'][];
}

/** The returned function checks passings in batches. It returns false once a participant has too many passings. */
export function createCostCheck({ races = [], participants = [], chipReferences = [] }: Lists) {
  const entriesOf = new Map(races.map((race) => [race.race_token, race.checkpoints?.length ?? 0]));
  const people = new Map<string, { work: number; workOfReading: number }>();
  for (const { race_token, participant_token, bib, chip } of participants) {
    const person = { work: 0, workOfReading: (entriesOf.get(race_token ?? '') ?? 0) ** 2 };
    for (const name of [participant_token, bib, chipKey(chip)]) if (name) people.set(name, person);
  }
  for (const { chip_code, bib } of chipReferences) {
    const person = people.get(bib ?? '');
    if (person) people.set(chipKey(chip_code), person);
  }

  return (passings: readonly StoredPassing[]): boolean => {
    for (const { participant_token, bib, chip, epc } of passings) {
      // A reading may later be assigned to another participant, because of its chip or bib.
      const owners = [participant_token, bib, chip, epc].map((name) => people.get(name ?? ''));
      for (const person of new Set(owners)) if (person) person.work += person.workOfReading;
    }
    return [...people.values()].every(({ work }) => work <= MAX_WORK);
  };
}
