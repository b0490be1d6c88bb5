/*
 * Computes the text of the race timer for a given instant and the arrivals that fit on the board.
 * Both functions depend on their arguments alone, so the caller decides when to compute them
 * again. Missing snapshot data leads to a placeholder or a default instead of an exception.
 */
import type { EventScreen } from '../../domain/generated/records';
import type { LastArrivalsView, RaceClockFields } from '../../domain/results/screenViews';
import { RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { clockFields, clockText } from '../../domain/rules/raceClock';
import { countOr } from '../../domain/contracts/screenOptions';
import { listOf } from '../screenEntry';

/** In a race with a time limit, the remaining time has a minus sign during the last ten minutes. */
const LAST_MINUTES_MS = 600_000;

/**
 * Null, an empty string and 0 become NaN, which the callers test for. `new Date(null)` would give
 * 1970 instead.
 */
const millisOf = (instant: string | number | null | undefined) =>
  instant ? new Date(instant).getTime() : NaN;

/**
 * Unlike the clocks of the other screens, this timer subtracts every pause. After the time limit, it shows the elapsed
 * time again.
 */
export function formatScreenRaceTimer(race: RaceClockFields | undefined, now: number): string {
  if (!race?.process_passings) return 'CLOSED';
  const start = millisOf(race.start_timestamp);
  if (Number.isNaN(start)) return '--:--:--';

  // Before the start the difference is negative, so the timer stands at zero.
  let elapsed = Math.max(0, now - start);
  for (const { start_ts, end_ts } of listOf(race.pauses)) {
    // A pause without a readable end lasts until now, and an end in the future is cut off at now.
    // An unreadable start gives NaN, which fails the comparison below, as does the negative length
    // of a pause that has not begun.
    const paused = Math.min(millisOf(end_ts) || now, now) - millisOf(start_ts);
    if (paused > 0) elapsed -= paused;
  }
  // A missing limit becomes NaN or 0. Neither is above zero, so the timer counts up.
  const limit = Number(race.duration_limit_ms);
  const remaining = limit - elapsed;
  const isTimeTrial = race.timing_format?.toUpperCase() === RACE_TIMING_FORMAT.TIME_TRIAL;
  const countsDown = isTimeTrial && limit > 0 && remaining >= 0;
  return clockText({
    timerPrefix: countsDown && remaining < LAST_MINUTES_MS ? '-' : '',
    timer: clockFields(countsDown ? remaining : elapsed),
  });
}

export function boardPage(screen: EventScreen, view: LastArrivalsView | null | undefined, index: number) {
  const races = listOf(view?.races);
  // The index may be out of range, for example when a new snapshot contains fewer races.
  const race = races[index] ?? races[0];
  const isPinned = Boolean(view?.pin_winner ?? screen.pin_winner);
  const rows = countOr(view?.visible_rows ?? screen.visible_rows, isPinned ? 9 : 8);
  const winner = (isPinned && race?.winner) || null;
  // The winner is removed before the list is cut, so the next arrival fills the free row. A winner
  // without a token removes nobody.
  const arrivals = listOf(race?.arrivals)
    .filter(
      ({ participantToken }) => !winner?.participantToken || participantToken !== winner.participantToken,
    )
    .slice(0, Math.max(1, winner ? rows - 1 : rows));
  return { race, winner, arrivals };
}
