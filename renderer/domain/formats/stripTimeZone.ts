import { formatWallClock, wallClockMillis } from './wallClock';

/** Local date and time without zone. Of a text only the zone suffix falls: the rest is neither read nor changed. */
export function stripTimeZone(value: unknown): string {
  if (!value) return '';
  if (typeof value === 'string') return value.trim().replace(/(?:Z|[+-]\d{2}:\d{2})$/, '');

  const millis = wallClockMillis(value instanceof Date ? value : new Date(value as number));
  return millis === null ? '' : formatWallClock(millis);
}
