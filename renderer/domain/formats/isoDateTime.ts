import { dayMillis, HOUR, MINUTE, ordinalDayMillis, timeOfDayMillis, weekDayMillis } from './calendar';

type DateReader = (year: number, first: number, second: number) => number | null;

const DATE_FORMS: [RegExp, DateReader][] = [
  [/^(\d{4})-(\d{2})-(\d{2})$/, dayMillis],
  [/^(\d{4})\/(\d{2})\/(\d{2})$/, dayMillis],
  [/^(\d{4})(\d{2})(\d{2})$/, dayMillis],
  [/^(\d{4})-?W(\d{2})-?([1-7])$/, weekDayMillis],
  [/^(\d{4})-?(\d{3})$/, ordinalDayMillis],
];
const TIME = /^(\d{2})(?::?(\d{2})(?::?(\d{2}))?)?(?:[.,](\d+))?$/;
const ZONE = /(?:Z|[+-]\d{2}(?::?\d{2})?)$/i;

/**
 * Returns the wall-clock milliseconds of any ISO 8601 date, with or without a time. Accepts compact forms, week dates
 * and ordinal dates. Date and time may be separated by "T", a space or ";". A time zone suffix is ignored.
 */
export function readIsoDateTime(text: string): number | null {
  const [dateText = '', timeText, ...more] = text.trim().split(/[T ;]+/i);
  const date = readDate(dateText);
  if (date === null || more.length > 0) return null;
  if (timeText === undefined) return date;

  const time = readTime(timeText.replace(ZONE, ''));
  return time === null ? null : date + time;
}

function readDate(text: string): number | null {
  for (const [form, read] of DATE_FORMS) {
    const match = form.exec(text);
    if (match) return read(Number(match[1]), Number(match[2]), Number(match[3]));
  }
  return null;
}

function readTime(text: string): number | null {
  const match = TIME.exec(text);
  if (!match) return null;

  const [, hours, minutes, seconds, fraction = '0'] = match;
  const time = timeOfDayMillis(Number(hours), Number(minutes ?? 0), Number(seconds ?? 0));
  if (time === null) return null;

  // A fraction applies to the smallest unit in the string: 10.5 is half past ten.
  const unit = seconds ? 1000 : minutes ? MINUTE : HOUR;
  const roundingError = 1e-6;
  return time + Math.floor(Number(`0.${fraction}`) * unit + roundingError);
}
