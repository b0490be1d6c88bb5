import { stripTimeZone } from './stripTimeZone';
import { instantOfWallClock, wallClockMillis } from './wallClock';

const DATE_ALONE = /^\d{4}-\d{2}-\d{2}$/;

/**
 * Returns an instant for comparison with the current time. Strings are parsed as local wall-clock time, and their time
 * zone is ignored. A date without a time becomes midnight in UTC, so use `formatDateValue` to display it.
 */
export function parseTolerantDate(value: unknown): Date | null {
  if (value == null) return null;
  if (value instanceof Date || typeof value === 'number') return validDate(new Date(value));

  const text = stripTimeZone(String(value));
  const millis = wallClockMillis(text);
  if (millis === null) return null;
  return DATE_ALONE.test(text) ? new Date(millis) : instantOfWallClock(millis);
}

function validDate(date: Date): Date | null {
  return Number.isNaN(date.getTime()) ? null : date;
}
