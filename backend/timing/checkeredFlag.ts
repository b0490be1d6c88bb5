import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { createTimeTrialClock } from '../../renderer/domain/rules/raceTimeCalculation';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { isCounted } from './course';
import { flagShownAt } from './lapsCourse';

export interface CheckeredFlag {
  checkered_by: string;
  checkered_at_ts: string;
  checkered_virtual_lap: number;
}

export const NO_FLAG = { checkered_by: null, checkered_at_ts: null, checkered_virtual_lap: null };

export interface Lapper {
  participant: StoredParticipant;
  passings: Iterable<StoredPassing>;
}

/** Whether the race shows its flag by itself, and hasn't yet. */
export function awaitsFlag(race: StoredRace): boolean {
  if (flagShownAt(race) !== null) return false;
  const endsWithWinner = Boolean(race.target_laps && race.fixed_laps_checkered_on_winner);
  return endsWithWinner || Boolean(race.duration_limit_ms && race.cutoff_enforced);
}

/**
 * The flag that one of these participants raises: by closing the target lap before anyone else, or, once the time is
 * over, by closing a lap that nobody has closed yet.
 */
export function findCheckeredFlag(
  race: StoredRace,
  lappers: Lapper[],
  checkpoints: ReadonlyMap<string, StoredCheckpoint>,
  everyone: () => Iterable<Lapper>,
): CheckeredFlag | null {
  const ignoredUntil = wallClockMillis(race.flag_ignored_until) ?? -Infinity;

  function lateClosings(lapper: Lapper): Closing[] {
    const clock = createTimeTrialClock({ race, participant: lapper.participant });
    return closingsOf(lapper).filter(({ passing, at }) => {
      const raced = clock.cutoffAt(at, checkpoints.get(passing.checkpoint_token ?? ''));
      return raced !== null && raced > (race.duration_limit_ms ?? Infinity);
    });
  }

  const closings = lappers.flatMap((lapper) =>
    race.target_laps
      ? closingsOf(lapper).filter(({ lap }) => lap === race.target_laps)
      : lateClosings(lapper),
  );
  const wasClosedBefore = earlierClosings(everyone, race.target_laps ? ignoredUntil : -Infinity);
  const first = closings
    .filter(({ at }) => at > ignoredUntil)
    .sort((a, b) => a.at - b.at)
    .find(({ lap, at }) => !wasClosedBefore(lap, at));
  if (!first) return null;
  return {
    checkered_by: first.passing.participant_token as string,
    checkered_at_ts: first.passing.timestamp,
    checkered_virtual_lap: first.lap,
  };
}

/**
 * Tells whether anyone had closed a lap, or a later one, before a moment. Large fields close thousands of laps after
 * the time is over: so each participant is read once, and only when those before him don't tell.
 */
function earlierClosings(everyone: () => Iterable<Lapper>, from: number) {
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
        if (closing.at <= from || closing.at >= (firstClosed.get(closing.lap) ?? Infinity)) continue;
        firstClosed.set(closing.lap, closing.at);
      }
    }
    return true;
  };
}

interface Closing {
  passing: StoredPassing;
  at: number;
  lap: number;
}

/** The laps that a participant has closed. */
export function closingsOf({ passings }: Lapper): Closing[] {
  const closings = [];
  for (const passing of passings) {
    const at = passing.closes_lap && isCounted(passing.status) ? wallClockMillis(passing.timestamp) : null;
    if (at !== null) closings.push({ passing, at, lap: passing.virtual_lap ?? 0 });
  }
  return closings;
}
