import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { byBib } from '../../renderer/domain/results/resultRows';
import { raisesFlagItself } from '../../renderer/domain/rules/checkeredFlag';
import { createTimeTrialClock } from '../../renderer/domain/rules/raceTimeCalculation';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { isCounted } from './course';
import { bounceMillis, CROSSING_MS } from './crossings';
import { flagShownAt } from './lapsCourse';

export interface CheckeredFlag {
  checkered_by: string;
  checkered_at_ts: string;
  checkered_virtual_lap: number;
}

export const NO_FLAG = {
  checkered_by: null,
  checkered_at_ts: null,
  checkered_virtual_lap: null,
  flag_found_without: null,
  flag_chosen_at: null,
  flag_is_final: null,
  flag_moved_from: null,
};

type Checkpoints = ReadonlyMap<string, StoredCheckpoint>;

export interface Lapper {
  participant: StoredParticipant;
  passings: Iterable<StoredPassing>;
}

/** Whether the race shows its flag by itself, and hasn't yet. */
export const awaitsFlag = (race: StoredRace): boolean => flagShownAt(race) === null && raisesFlagItself(race);

export const isSameFlag = (race: StoredRace, flag: CheckeredFlag): boolean =>
  race.checkered_by === flag.checkered_by &&
  race.checkered_at_ts === flag.checkered_at_ts &&
  race.checkered_virtual_lap === flag.checkered_virtual_lap;

/** Where a race has first shown its flag, before that was moved. */
export const firstFlagOf = ({ flag_moved_from, checkered_at_ts }: StoredRace): string | null =>
  [flag_moved_from, checkered_at_ts].filter((time) => time != null).sort()[0] ?? null;

const flagAt = ({ passing, lap }: Closing): CheckeredFlag => ({
  checkered_by: passing.participant_token as string,
  checkered_at_ts: passing.timestamp,
  checkered_virtual_lap: lap,
});

/** The crossings that can end a participant's race: of the target lap, or after the time is over. */
function finalClosings(race: StoredRace, lapper: Lapper, checkpoints: Checkpoints): Closing[] {
  if (race.target_laps) return closingsOf(lapper).filter(({ lap }) => lap === race.target_laps);
  const clock = createTimeTrialClock({ race, participant: lapper.participant });
  return closingsOf(lapper).filter(({ passing, at }) => {
    const raced = clock.cutoffAt(at, checkpoints.get(passing.checkpoint_token ?? ''));
    return raced !== null && raced > (race.duration_limit_ms || Infinity);
  });
}

/** Of two who cross the line together the first is who stands first in the results, whoever was read first. */
function inOrderOfCrossing(a: Closing, b: Closing): number {
  return a.at - b.at || b.lap - a.lap || byBib(a.participant, b.participant);
}

/** The flag at the crossing that ended a winner's race, whatever he rode after it; null while he has not ended it. */
export function flagAtEndOfRace(
  race: StoredRace,
  winner: Lapper,
  checkpoints: Checkpoints,
): CheckeredFlag | null {
  const [final] = finalClosings(race, winner, checkpoints).sort(inOrderOfCrossing);
  return final ? flagAt(final) : null;
}

/** The flag of a race that is ended early; null before its winner has closed a lap. */
export function flagAtLastLap(winner: Lapper): CheckeredFlag | null {
  const last = closingsOf(winner).sort(inOrderOfCrossing).at(-1);
  return last ? flagAt(last) : null;
}

/**
 * Where a flag that was set by hand stands after its winner's laps have changed: where his race ended. A race that was
 * ended early keeps the crossing that the operator chose, whichever reading of it counts, unless it turns out to have
 * ended before.
 */
export function keptFlag(race: StoredRace, winner: Lapper, checkpoints: Checkpoints): CheckeredFlag {
  const { flag_chosen_at: chosen } = race;
  const chosenAt = wallClockMillis(chosen)!;
  const [final] = finalClosings(race, winner, checkpoints).sort(inOrderOfCrossing);
  if (final && (race.flag_is_final || final.at <= chosenAt)) return flagAt(final);
  const closings = closingsOf(winner);
  const distance = ({ at }: Closing) => Math.abs(at - chosenAt);
  const [nearest] = closings.toSorted((a, b) => distance(a) - distance(b));
  const bounce = bounceMillis(checkpoints.get(nearest?.passing.checkpoint_token ?? ''));
  if (nearest && distance(nearest) < bounce) return flagAt(nearest);
  const closed = closings.filter(({ at }) => at < chosenAt).map(({ lap }) => lap);
  return {
    checkered_by: winner.participant.participant_token,
    checkered_at_ts: chosen!,
    checkered_virtual_lap: Math.max(0, ...closed) + 1,
  };
}

/**
 * Where a flag that went up by itself stands after laps before it have changed. Null when nobody has won up to its
 * moment: what was read after it then has to be counted first.
 */
export function flagFoundAgain(
  race: StoredRace,
  lappers: Lapper[],
  checkpoints: Checkpoints,
): CheckeredFlag | null {
  const flag = raisesFlagItself(race) ? findCheckeredFlag(race, lappers, checkpoints, () => lappers) : null;
  return flag && flag.checkered_at_ts <= race.checkered_at_ts! ? flag : null;
}

/**
 * The flag that one of these participants raises: by closing the target lap before anyone else, or, once the time is
 * over, by closing a lap that nobody has closed yet.
 */
export function findCheckeredFlag(
  race: StoredRace,
  lappers: Lapper[],
  checkpoints: Checkpoints,
  everyone: () => Iterable<Lapper>,
): CheckeredFlag | null {
  const ignoredUntil = wallClockMillis(race.flag_ignored_until) ?? -Infinity;
  const isIgnored = ({ at, participant }: Closing) =>
    at <= ignoredUntil ||
    (participant.participant_token === race.cleared_winner && at <= ignoredUntil + CROSSING_MS);
  const closings = lappers.flatMap((lapper) => finalClosings(race, lapper, checkpoints));
  const wasClosedBefore = earlierClosings(everyone, race.target_laps ? isIgnored : () => false);
  const first = closings
    .filter((closing) => !isIgnored(closing))
    .sort(inOrderOfCrossing)
    .find(({ lap, at }) => !wasClosedBefore(lap, at));
  return first ? flagAt(first) : null;
}

/**
 * Tells whether anyone had closed a lap, or a later one, before a moment. Large fields close thousands of laps after
 * the time is over: so each participant is read once, and only when those before him don't tell.
 */
function earlierClosings(everyone: () => Iterable<Lapper>, isIgnored: (closing: Closing) => boolean) {
  const unread = everyone()[Symbol.iterator]();
  /** When each lap was first closed, as far as the participants were read. */
  const firstClosed = new Map<number, number>();
  const isKnown = (lap: number, before: number) => {
    for (const [closed, at] of firstClosed) if (closed >= lap && at < before) return true;
    return false;
  };
  return (lap: number, before: number): boolean => {
    while (!isKnown(lap, before)) {
      const next = unread.next();
      if (next.done) return false;
      for (const closing of closingsOf(next.value)) {
        const isFirst = closing.at < (firstClosed.get(closing.lap) ?? Infinity);
        if (isFirst && !isIgnored(closing)) firstClosed.set(closing.lap, closing.at);
      }
    }
    return true;
  };
}

interface Closing {
  participant: StoredParticipant;
  passing: StoredPassing;
  at: number;
  lap: number;
}

/** The laps that a participant has closed. */
function closingsOf({ participant, passings }: Lapper): Closing[] {
  const closings = [];
  for (const passing of passings) {
    const at = passing.closes_lap && isCounted(passing.status) ? wallClockMillis(passing.timestamp) : null;
    if (at !== null) closings.push({ participant, passing, at, lap: passing.virtual_lap ?? 0 });
  }
  return closings;
}
