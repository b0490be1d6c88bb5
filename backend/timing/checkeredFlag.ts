import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { createTimeTrialClock } from '../../renderer/domain/rules/raceTimeCalculation';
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

  function isLate({ participant }: Lapper, passing: StoredPassing, at: number): boolean {
    const raced = createTimeTrialClock({ race, participant }).cutoffAt(
      at,
      checkpoints.get(passing.checkpoint_token ?? ''),
    );
    return raced !== null && raced > (race.duration_limit_ms ?? Infinity);
  }

  const closings = lappers.flatMap((lapper) => {
    const own = closingsOf(lapper).filter(({ at }) => at > ignoredUntil);
    if (race.target_laps) return own.filter(({ lap }) => lap === race.target_laps);
    return own.filter(({ passing, at }) => isLate(lapper, passing, at));
  });
  closings.sort((a, b) => a.at - b.at);

  const wasClosedBefore = (lap: number, before: number) => {
    const from = race.target_laps ? ignoredUntil : -Infinity;
    for (const other of everyone()) {
      if (
        closingsOf(other).some((closing) => closing.lap >= lap && closing.at < before && closing.at > from)
      ) {
        return true;
      }
    }
    return false;
  };
  const first = closings.find(({ lap, at }) => !wasClosedBefore(lap, at));
  if (!first) return null;
  return {
    checkered_by: first.passing.participant_token as string,
    checkered_at_ts: first.passing.timestamp,
    checkered_virtual_lap: first.lap,
  };
}

/** The laps that a participant has closed. */
export function closingsOf({ passings }: Lapper): { passing: StoredPassing; at: number; lap: number }[] {
  const closings = [];
  for (const passing of passings) {
    const at = passing.closes_lap && isCounted(passing.status) ? wallClockMillis(passing.timestamp) : null;
    if (at !== null) closings.push({ passing, at, lap: passing.virtual_lap ?? 0 });
  }
  return closings;
}
