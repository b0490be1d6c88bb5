import type { StoredParticipant, StoredPassing, StoredRace } from './records';

/**
 * What one person's readings may cost. Deciding takes longer with each of them, and with the square of the entries of
 * his race: a small file could stop the timing for hours. A race with ten entries has room for ten million.
 */
const MOST_WORK = 1e9;

interface Lists {
  races?: readonly StoredRace[];
  participants?: readonly StoredParticipant[];
}

/** Takes the passings of an event piece by piece, and tells whether those of nobody are too many so far. */
export function createWorkCheck({ races = [], participants = [] }: Lists) {
  const entriesOf = new Map(races.map((race) => [race.race_token, race.checkpoints?.length ?? 0]));
  const people = new Map<string | null | undefined, { work: number; workOfReading: number }>();
  for (const { race_token, participant_token, bib, chip } of participants) {
    const person = { work: 0, workOfReading: (entriesOf.get(race_token ?? '') ?? 0) ** 2 };
    for (const name of [participant_token, bib, chip]) if (name) people.set(name, person);
  }

  return (passings: readonly StoredPassing[]): boolean => {
    for (const { participant_token, bib, chip } of passings) {
      const person = people.get(participant_token) ?? people.get(bib) ?? people.get(chip);
      if (person) person.work += person.workOfReading;
    }
    return [...people.values()].every(({ work }) => work <= MOST_WORK);
  };
}
