import type { StoredCheckpoint, StoredRace } from '../storage/records';
import { isOneCrossing } from './bounceWindows';
import { isValidatedByHand, placeByHand, type Reading } from './course';
import { latestWordFirst } from './crossingsByHand';

/** An entry of a classical course that the operator gave a passing. */
export interface EntryByHand {
  reading: Reading;
  checkpoint_token: string;
  /** The last entry that the passing can take there. What was read before it takes an earlier one. */
  index: number;
  /** It takes just this one; else the first that is free. */
  isFixed: boolean;
}

/**
 * The passings that the operator validated, in the order of time and with their entries. Who adds a passing names its
 * lap; a reading that is validated takes the one that it comes to. No passing is here whose place a later word of the
 * operator has taken, and none at a checkpoint that the race does not pass.
 */
export function entriesByHand(
  race: StoredRace,
  readings: readonly Reading[],
  checkpoints: ReadonlyMap<string, StoredCheckpoint>,
): EntryByHand[] {
  const validated = readings.filter(({ passing }) => isValidatedByHand(passing)).sort(latestWordFirst);
  if (validated.length === 0) return [];
  const places = new Set(validated.map(({ passing }) => placeByHand(race, passing)));
  const entries = [...places].flatMap((place) => {
    const there = validated.filter(({ passing }) => placeByHand(race, passing) === place);
    return place === null ? [] : entriesAt(race, place, there, checkpoints);
  });
  return entries.sort((a, b) => a.reading.at - b.reading.at);
}

function entriesAt(
  race: StoredRace,
  checkpoint_token: string,
  validated: readonly Reading[],
  checkpoints: ReadonlyMap<string, StoredCheckpoint>,
): EntryByHand[] {
  const laps = (race.checkpoints ?? []).flatMap((entry, index) =>
    entry.checkpoint_token === checkpoint_token ? { index, lap_id: entry.lap_id } : [],
  );
  const namedEntry = ({ passing }: Reading) => {
    const lap = passing.lap_by_hand?.lap_id;
    return lap == null ? undefined : laps.find(({ lap_id }) => lap_id === lap)?.index;
  };
  const counted: { reading: Reading; named: number | undefined }[] = [];
  for (const reading of validated) {
    const named = namedEntry(reading);
    const isReplaced = counted.some((later) =>
      named !== undefined && later.named !== undefined
        ? later.named === named
        : isOneCrossing(checkpoints.get(checkpoint_token), later.reading.at, reading.at),
    );
    if (!isReplaced && counted.length < laps.length) counted.push({ reading, named });
  }

  // From the last to the first, so that each leaves an entry to those before it.
  const inTime = counted.sort((a, b) => a.reading.at - b.reading.at);
  let taken = laps.length;
  return inTime.reduceRight<EntryByHand[]>((entries, { reading, named }, before) => {
    const possible = laps.slice(before, taken).map(({ index }) => index);
    const index = possible.find((each) => each === named) ?? possible.at(-1)!;
    taken = laps.findIndex((lap) => lap.index === index);
    const isFixed = index === named || possible.length === 1;
    return [{ reading, checkpoint_token, index, isFixed }, ...entries];
  }, []);
}
