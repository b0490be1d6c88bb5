/**
 * Wall-clock time is what clocks at the venue show, without a time zone.
 *
 * Timestamps of races and passings are compared as wall-clock milliseconds. These are the milliseconds from
 * 1970-01-01T00:00 to the written date and time, with 24 hours in every day. Differences are therefore the same on
 * every machine, whatever its time zone and clock changes. Wall-clock values are not epoch times. To compare with the
 * current time, use `parseTolerantDate`.
 */
import { DAY, dayMillis, HOUR, MINUTE, timeOfDayMillis } from './calendar';
import { readIsoDateTime } from './isoDateTime';

/** Ignores a time zone suffix. Instants and epoch numbers are converted to the local time of this machine. */
export function wallClockMillis(value: unknown): number | null {
  if (typeof value === 'string') return readUsualForm(value) ?? readIsoDateTime(value);
  if (typeof value === 'number') return wallClockOfInstant(new Date(value));
  if (value instanceof Date) return wallClockOfInstant(value);
  return null;
}

export function formatWallClock(millis: number): string {
  return new Date(millis).toISOString().slice(0, -1);
}

export function instantOfWallClock(millis: number): Date {
  return new Date(formatWallClock(millis));
}

/**
 * A missing or invalid part of the time counts as 0. Parts may exceed their usual range: 24:00:00 is midnight of the
 * next day.
 */
export function atTimeOfDay(millis: number, timeOfDay: string): number {
  const [hours = 0, minutes = 0, seconds = 0] = timeOfDay.split(':').map(wholeNumber);
  return Math.floor(millis / DAY) * DAY + hours * HOUR + minutes * MINUTE + seconds * 1000;
}

function wholeNumber(text: string): number {
  const value = Math.trunc(Number(text));
  return Number.isFinite(value) ? value : 0;
}

function wallClockOfInstant(instant: Date): number | null {
  const epoch = instant.getTime();
  return Number.isNaN(epoch) ? null : epoch - Math.round(instant.getTimezoneOffset() * MINUTE);
}

const DOT = 46;
const DASH = 45;
const COLON = 58;
const LETTER_T = 84;
const LETTER_Z = 90;

/**
 * Parses YYYY-MM-DDTHH:MM:SS, with or without milliseconds. Screens parse hundreds of thousands of such timestamps, so
 * this format is parsed digit by digit.
 */
function readUsualForm(text: string): number | null {
  const length = text.charCodeAt(text.length - 1) === LETTER_Z ? text.length - 1 : text.length;
  const hasMillis = length === 23 && text.charCodeAt(19) === DOT;
  if (!hasMillis && length !== 19) return null;
  if (text.charCodeAt(4) !== DASH || text.charCodeAt(7) !== DASH || text.charCodeAt(10) !== LETTER_T)
    return null;
  if (text.charCodeAt(13) !== COLON || text.charCodeAt(16) !== COLON) return null;

  const day = dayMillis(
    twoDigits(text, 0) * 100 + twoDigits(text, 2),
    twoDigits(text, 5),
    twoDigits(text, 8),
  );
  const time = timeOfDayMillis(twoDigits(text, 11), twoDigits(text, 14), twoDigits(text, 17));
  const millis = hasMillis ? twoDigits(text, 20) * 10 + digit(text, 22) : 0;
  return day === null || time === null || millis < 0 ? null : day + time + millis;
}

function twoDigits(text: string, index: number): number {
  return digit(text, index) * 10 + digit(text, index + 1);
}

/**
 * Represents a character that is not a digit. Every number that contains it becomes negative, and is therefore invalid.
 * NaN would be slow.
 */
const NO_DIGIT = -1_000_000;

function digit(text: string, index: number): number {
  const value = text.charCodeAt(index) - 48;
  return value >= 0 && value <= 9 ? value : NO_DIGIT;
}
