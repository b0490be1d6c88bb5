/*
 * Turns the four texts of the rewind form into a window, and the window into the format of each
 * receiver. Callers run rewindProblems first and build a window only if each message is empty. The
 * window then goes to rewindCommand or to cloudRewindWindow.
 */
import { DAY } from '../../domain/formats/calendar';
import { combineDateAndTime, isValidDdmmyyyy, isValidTimeOfDay } from '../../domain/formats/dates';

export interface RewindForm {
  dateI: string;
  timeI: string;
  dateE: string;
  timeE: string;
}

export const EMPTY_REWIND_FORM: RewindForm = { dateI: '', timeI: '', dateE: '', timeE: '' };

/** Local wall-clock times in the form "YYYY-MM-DDTHH:mm:ss.000". */
export interface RewindWindow {
  start: string;
  end: string;
}

export function rewindProblems({ dateI, timeI, dateE, timeE }: RewindForm): RewindForm {
  const ofDate = (text: string) => (isValidDdmmyyyy(text) ? '' : 'Invalid date format. Use DD.MM.YYYY');
  const ofTime = (text: string) =>
    isValidTimeOfDay(text) ? '' : 'Invalid time format. Use HH:MM:SS (24-hour)';
  return { dateI: ofDate(dateI), timeI: ofTime(timeI), dateE: ofDate(dateE), timeE: ofTime(timeE) };
}

/** Returns null if the period is longer than one day. */
export function rewindWindowOf({ dateI, timeI, dateE, timeE }: RewindForm): RewindWindow | null {
  // Needs valid fields: an unreadable date would give NaN, which is not greater than DAY and so
  // would not return null.
  const [start, end] = [combineDateAndTime(dateI, timeI), combineDateAndTime(dateE, timeE)];
  return Date.parse(end) - Date.parse(start) > DAY ? null : { start, end };
}

export function rewindCommand({ start, end }: RewindWindow): string {
  // Cuts the fraction: "2024-05-01T08:00:00.000" becomes "2024-05-01T08:00:00".
  return ['REWIND', ...[start, end].map((time) => time.split('.')[0])].join(';');
}

/** The cloud requires a time zone, but ignores it. */
export function cloudRewindWindow({ start, end }: RewindWindow) {
  // The Z is appended without conversion, so 08:00 local time stays 08:00.
  return { start_timestamp: `${start}Z`, end_timestamp: `${end}Z` };
}
