/*
 * Turns race data into the texts that screens show: the clock at a given moment and the name of a
 * race.
 */
import type { RaceClockFields, ViewRace } from '../../domain/results/screenViews';
import {
  clockFaceOf,
  clockText,
  normalizeRacePauses,
  readRaceClock,
  type PauseOrder,
} from '../../domain/rules/raceClock';

/** Like the race clock in the workspace, but without flashing or colours. */
export function formatScreenRaceClock(race: RaceClockFields, pauseOrder: PauseOrder, now: number): string {
  const pauses = normalizeRacePauses(race.pauses, pauseOrder);
  return clockText(clockFaceOf(readRaceClock(race.start_timestamp, race, pauses, now)));
}

export function viewRaceLabel(token: string | undefined, race: ViewRace | undefined): string {
  // `||` instead of `??` lets an empty label or name fall through.
  return race?.label || race?.name || token || 'All races';
}
