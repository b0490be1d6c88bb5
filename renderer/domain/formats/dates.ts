import { dayMillis } from './calendar';
import { stripTimeZone } from './stripTimeZone';
import { formatWallClock, wallClockMillis } from './wallClock';

export function toLocalIsoString(date: Date): string {
  return stripTimeZone(date);
}

export function parseToLocalIso(value: unknown): string {
  const millis = wallClockMillis(value);
  return millis === null ? '' : formatWallClock(millis);
}

/** Expects DD.MM.YYYY and HH:MM:SS. Returns an empty string if either is invalid. */
export function combineDateAndTime(date: string, time: string): string {
  const isoDate = ddmmyyyyToIsoDate(date);
  return isoDate && isValidTimeOfDay(time) ? parseToLocalIso(`${isoDate}T${time}`) : '';
}

/**
 * Formats a date or time by a pattern of DD, MM, YYYY, H, mm and ss, such as "DD.MM.YYYY". Ignores the time zone of a
 * string: 10:00+02:00 is formatted as 10:00.
 */
export function formatDateValue(value: unknown, pattern: string): string | null {
  const millis = wallClockMillis(value);
  if (millis === null) return null;

  const [year = '', month = '', day = '', hours = '', minutes = '', seconds = ''] =
    formatWallClock(millis).split(/[-T:.]/);
  const fields: Record<string, string> = {
    YYYY: year,
    MM: month,
    DD: day,
    H: String(Number(hours)),
    mm: minutes,
    ss: seconds,
  };
  return pattern.replace(/YYYY|MM|DD|H|mm|ss/g, (token) => fields[token] ?? token);
}

export function ddmmyyyyToIsoDate(text: string | null | undefined): string | null {
  const [, day, month, year] = /^(\d{2})\.(\d{2})\.(\d{4})$/.exec(text ?? '') ?? [];
  if (!year || dayMillis(Number(year), Number(month), Number(day)) === null) return null;
  return `${year}-${month}-${day}`;
}

export function isValidDdmmyyyy(text: string | null | undefined): boolean {
  const isoDate = ddmmyyyyToIsoDate(text);
  return isoDate !== null && isoDate >= '0100';
}

/** Returns HH:MM:SS. The input may lack the leading zero and the seconds, as in spreadsheets. */
export function readTimeOfDay(text: string | null | undefined): string | null {
  const [, hours = '', minutes, seconds = '00'] =
    /^(\d{1,2}):(\d{2})(?::(\d{2}))?$/.exec(text?.trim() ?? '') ?? [];
  const time = `${hours.padStart(2, '0')}:${minutes}:${seconds}`;
  return isValidTimeOfDay(time) ? time : null;
}

export function isValidTimeOfDay(text: string | null | undefined): boolean {
  return /^([01]\d|2[0-3]):[0-5]\d:[0-5]\d$/.test(text ?? '');
}
