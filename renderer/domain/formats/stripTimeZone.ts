import { formatWallClock, wallClockMillis } from './wallClock';

/** Strings only lose their time zone suffix. They are not validated. */
export function stripTimeZone(value: unknown): string {
  if (!value) return '';
  if (typeof value === 'string') return value.trim().replace(/(?:Z|[+-]\d{2}:\d{2})$/, '');

  const millis = wallClockMillis(value instanceof Date ? value : new Date(value as number));
  return millis === null ? '' : formatWallClock(millis);
}
