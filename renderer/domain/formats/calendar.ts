/** Calendar arithmetic in milliseconds since 1970-01-01. Every day has 24 hours. */

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

export function dayMillis(year: number, month: number, day: number): number | null {
  if (!(year >= 0 && month >= 1 && month <= 12 && day >= 1 && day <= daysInMonth(year, month))) return null;
  return startOfDay(year, month, day);
}

/** 24:00:00 is the end of the day. */
export function timeOfDayMillis(hours: number, minutes: number, seconds: number): number | null {
  const isInsideDay =
    hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60 && seconds >= 0 && seconds < 60;
  const isEndOfDay = hours === 24 && minutes === 0 && seconds === 0;
  return isInsideDay || isEndOfDay ? hours * HOUR + minutes * MINUTE + seconds * 1000 : null;
}

export function daysInMonth(year: number, month: number): number {
  if (month !== 2) return month === 4 || month === 6 || month === 9 || month === 11 ? 30 : 31;
  return year % 4 === 0 && (year % 100 !== 0 || year % 400 === 0) ? 29 : 28;
}

export function ordinalDayMillis(year: number, dayOfYear: number): number | null {
  const millis = startOfDay(year, 1, 1) + (dayOfYear - 1) * DAY;
  return dayOfYear >= 1 && millis < startOfDay(year + 1, 1, 1) ? millis : null;
}

export function weekDayMillis(year: number, week: number, weekday: number): number | null {
  const monday = firstMonday(year) + (week - 1) * 7 * DAY;
  return week >= 1 && monday < firstMonday(year + 1) ? monday + (weekday - 1) * DAY : null;
}

/** Week 1 is the week that contains 4 January. */
function firstMonday(year: number): number {
  const fourthOfJanuary = startOfDay(year, 1, 4);
  const daysSinceMonday = (new Date(fourthOfJanuary).getUTCDay() + 6) % 7;
  return fourthOfJanuary - daysSinceMonday * DAY;
}

/** Calculated without `Date`, which is slow and reads years below 100 as 19xx. */
function startOfDay(year: number, month: number, day: number): number {
  // Years are counted from March. The leap day is then the last day of the year, and does not shift any month.
  const marchYear = month > 2 ? year : year - 1;
  const monthsSinceMarch = month > 2 ? month - 3 : month + 9;
  const leapDays = Math.floor(marchYear / 4) - Math.floor(marchYear / 100) + Math.floor(marchYear / 400);
  const dayOfYear = Math.floor((153 * monthsSinceMarch + 2) / 5) + day - 1;
  return (marchYear * 365 + leapDays + dayOfYear - DAYS_BEFORE_1970) * DAY;
}

/** Counted from 1 March of the year 0. */
const DAYS_BEFORE_1970 = 719_468;
