/*
 * Derives what the pause display needs from a race's pauses: their order, their times and
 * durations, and whether a new pause may start. The functions keep no state, so the caller passes
 * in the current time and the clock state. A start or end that is missing shows as a dash or, for
 * the end of a duration, as the current time.
 */
import { formatDateValue } from '../../domain/formats/dates';
import { formatSignedHms } from '../../domain/formats/formatSignedHms';
import type { Race, RacePause } from '../../domain/generated/records';
import { parseClockTimestamp, type RaceClockState } from '../../domain/rules/raceClock';

const MAX_SHOWN = 20;
const UNKNOWN = '—';

export const startOf = (pause: RacePause | undefined) => parseClockTimestamp(pause?.start_ts)?.getTime();

/** The open pause comes first, then the ended pauses from newest to oldest. */
export function listPauses(race: Pick<Race, 'pauses'>) {
  // The filter makes a new array, so the sort leaves the race's own list in its order.
  const pauses = (race.pauses ?? [])
    .filter((pause) => pause.start_ts)
    .sort((a, b) => (startOf(b) ?? 0) - (startOf(a) ?? 0));
  const open = pauses.find((pause) => !pause.end_ts);
  const shown = [...(open ? [open] : []), ...pauses.filter((pause) => pause.end_ts)].slice(0, MAX_SHOWN);
  // With one open and 25 ended pauses, 20 are shown and 6 are counted as hidden.
  return { open, shown, hiddenCount: pauses.length - shown.length };
}

/**
 * Pads the hour to two digits: 9:05:07 becomes 09:05:07.
 */
export const pauseTime = (timestamp: string | null | undefined): string =>
  formatDateValue(timestamp, 'H:mm:ss')?.padStart(8, '0') ?? UNKNOWN;

export function pauseDuration(pause: RacePause, now: number): string {
  const start = startOf(pause);
  const end = parseClockTimestamp(pause.end_ts)?.getTime() ?? now;
  // Clamped to 0, so a clock that is behind the start of the pause gives no negative duration.
  return start === undefined ? UNKNOWN : formatSignedHms(Math.max(0, end - start));
}

/** Returns a translation key, or null if a pause can start. */
export function startBlockingReason(
  { isRaceStarted, timerMode }: RaceClockState,
  isProcessing: boolean,
): string | null {
  if (!isRaceStarted) return 'racePauseWidget.startDisabledNotStarted';
  if (!isProcessing) return 'racePauseWidget.startDisabledNotProcessing';
  const isOver = timerMode === 'TT_OVERTIME' || timerMode === 'TT_PAUSED_OVERTIME';
  return isOver ? 'racePauseWidget.startDisabledFinished' : null;
}

/** A pause mutation also counts as successful if it returns nothing. */
export function isPauseMutationSuccess(answer: unknown): boolean {
  // Case and outer spaces are ignored, so " ok" counts as success.
  if (typeof answer === 'string')
    return ['SUCCESS', 'OK', 'UPDATED', 'DONE'].includes(answer.trim().toUpperCase());
  return answer == null || answer === true;
}
