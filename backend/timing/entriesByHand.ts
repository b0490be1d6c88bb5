import { CHECKPOINT_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { StoredCheckpoint, StoredRace } from '../storage/records';
import { isOneCrossing } from './bounceWindows';
import { isValidatedByHand, placeByHand, type Reading } from './course';
import { placesOf, withoutRepeats } from './courseAhead';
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
 * lap; that one holds unless a crossing would find no lap for it, as when the laps before were counted wrong. All others
 * take the one that they come to. No passing is here whose place a later word of the operator has taken, and none at a
 * checkpoint that the race does not pass.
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
    return place === null ? [] : entriesAt(race, place, there, readings, checkpoints);
  });
  return entries.sort((a, b) => a.reading.at - b.reading.at);
}

function entriesAt(
  race: StoredRace,
  checkpoint_token: string,
  validated: readonly Reading[],
  readings: readonly Reading[],
  checkpoints: ReadonlyMap<string, StoredCheckpoint>,
): EntryByHand[] {
  const laps = (race.checkpoints ?? []).flatMap(({ lap_id, checkpoint_type, ...entry }, index) =>
    entry.checkpoint_token === checkpoint_token ? { index, lap_id, checkpoint_type } : [],
  );
  const isSameCrossing = (a: Reading, b: Reading) =>
    isOneCrossing(checkpoints.get(checkpoint_token), a.at, b.at);
  const counted: { reading: Reading; named: number }[] = [];
  for (const reading of validated) {
    const lap = reading.passing.lap_by_hand?.lap_id;
    const named = laps.findIndex(({ lap_id }) => lap != null && lap_id === lap);
    const isReplaced = counted.some(
      (later) => isSameCrossing(later.reading, reading) || (named !== -1 && later.named === named),
    );
    if (!isReplaced && counted.length < laps.length) counted.push({ reading, named });
  }

  const isRead = (reading: Reading) =>
    !isValidatedByHand(reading.passing) &&
    placesOf(reading.passing).includes(checkpoint_token) &&
    !counted.some((byHand) => isSameCrossing(byHand.reading, reading));
  const inTime = counted.sort((a, b) => a.reading.at - b.reading.at);
  const crossings = [
    ...withoutRepeats(readings.filter(isRead), checkpoints),
    ...inTime.map(({ reading }) => reading),
  ];
  const crossingsBetween = (from: number, to: number) =>
    crossings.filter(({ at }) => at > from && at < to).length;

  // From the last to the first, so that each leaves an entry to those before it.
  let taken = laps.length;
  return inTime.reduceRight<EntryByHand[]>((entries, { reading, named }, before) => {
    const earlier = crossingsBetween(-Infinity, reading.at) - named;
    const later = crossingsBetween(reading.at, entries[0]?.reading.at ?? Infinity) - (taken - named - 1);
    // Too many crossings on one side of the named lap, and too few on the other.
    const isMiscounted = earlier * later < 0 && laps[named]?.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE;
    const holds = named >= before && named < taken && !isMiscounted;
    const isFixed = holds || taken - before === 1;
    taken = holds ? named : taken - 1;
    return [{ reading, checkpoint_token, index: laps[taken]!.index, isFixed }, ...entries];
  }, []);
}
