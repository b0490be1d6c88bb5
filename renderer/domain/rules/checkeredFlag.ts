/*
 * Decides whether a race's flag depends on its winner, by comparing the moment of the flag with
 * the race's lap target or time limit.
 */
import { wallClockMillis } from '../formats/wallClock';
import type { Participant, Race } from '../generated/records';
import { createTimeTrialClock } from './raceTimeCalculation';

type RaceEnd = Pick<
  Race,
  'target_laps' | 'fixed_laps_checkered_on_winner' | 'duration_limit_ms' | 'cutoff_enforced'
>;

export function raisesFlagAutomatically(race: RaceEnd): boolean {
  const endsWithWinner = Boolean(race.target_laps && race.fixed_laps_checkered_on_winner);
  return endsWithWinner || Boolean(race.duration_limit_ms && race.cutoff_enforced);
}

/** Whether the operator must name a new winner if this one is taken out of the race. */
export function needsNewWinner(race: Race, winner: Participant): boolean {
  if (!race.checkered_by || race.checkered_by !== winner.participant_token) return false;
  if (!raisesFlagAutomatically(race)) return true;
  // A lap target takes precedence over a time limit. A missing lap counts as 0.
  if (race.target_laps) return (race.checkered_virtual_lap ?? 0) < race.target_laps;
  const raced = createTimeTrialClock({ race, participant: winner }).activeAt(
    wallClockMillis(race.checkered_at_ts),
  );
  // The limit is set here: without a lap target, only an enforced time limit gets past
  // `raisesFlagAutomatically`.
  return (raced ?? 0) <= race.duration_limit_ms!;
}
