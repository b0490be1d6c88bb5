import { stripTimeZone } from './stripTimeZone';
import { instantOfWallClock, wallClockMillis } from './wallClock';

const DATE_ALONE = /^\d{4}-\d{2}-\d{2}$/;

/**
 * The instant of a timestamp, to be compared with the real clock, or null when it cannot be read. Texts are
 * local wall-clock time, whatever zone they name. A date alone is midnight UTC: show it with `formatDateValue`.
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
