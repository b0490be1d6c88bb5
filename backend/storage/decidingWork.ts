import { chipKey } from '../../renderer/domain/rules/chipKey';
import type { EventRecords, StoredParticipant, StoredPassing, StoredRace } from './records';

/**
 * What one person's readings may cost. Deciding takes longer with each of them, and with the square of the entries of
 * his race: a small file could stop the timing for hours. A race with ten entries has room for ten million.
 */
const MOST_WORK = 1e9;

interface Lists {
  races?: readonly StoredRace[];
  participants?: readonly StoredParticipant[];
  chipReferences?: readonly EventRecords['chipReferences'][];
}

/** Takes the passings of an event piece by piece, and tells whether nobody has got too many by then. */
export function createWorkCheck({ races = [], participants = [], chipReferences = [] }: Lists) {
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
      // By its chip a reading may still go to somebody else than it is with.
      const owners = [participant_token, bib, chip, epc].map((name) => people.get(name ?? ''));
      for (const person of new Set(owners)) if (person) person.work += person.workOfReading;
    }
    return [...people.values()].every(({ work }) => work <= MOST_WORK);
  };
}
