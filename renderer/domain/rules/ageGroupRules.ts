import { DAY, dayMillis, daysInMonth } from '../formats/calendar';
import { formatWallClock, wallClockMillis } from '../formats/wallClock';
import type { AgeGroup } from '../generated/records';

type ReferenceDates = { season_date?: string | null; start_date?: string | null };
type BirthBounds = { min_dob: string | null; max_dob: string | null };

type AgeGroupBounds = Pick<AgeGroup, 'min_age_reference' | 'max_age_reference' | 'age_reference'> & {
  min_age?: number | string | null;
  max_age?: number | string | null;
};

export function independentAgeGroup(ageGroup: AgeGroupBounds): boolean {
  return Boolean(ageGroup.min_age_reference || ageGroup.max_age_reference);
}

/** First and last birth date of an age group, both inclusive; both null when its ages or dates are unusable. */
export function calculateAgeGroupBirthBounds(
  ageGroup: AgeGroupBounds,
  dates: ReferenceDates = {},
): BirthBounds {
  const seasonDay = readDay(dates.season_date || dates.start_date);
  const startDay = readDay(dates.start_date);
  const dayOf = (reference: string | null | undefined) =>
    (reference || ageGroup.age_reference) === 'EVENT_START_DATE' ? startDay : seasonDay;

  const youngestReference = dayOf(ageGroup.min_age_reference);
  const oldestReference = dayOf(ageGroup.max_age_reference);
  const minAge = readAge(ageGroup.min_age);
  const maxAge = readAge(ageGroup.max_age);
  if (
    youngestReference === null ||
    oldestReference === null ||
    minAge === null ||
    maxAge === null ||
    maxAge < minAge
  )
    return { min_dob: null, max_dob: null };

  return {
    min_dob: formatDay(yearsBefore(oldestReference, maxAge + 1) + DAY),
    max_dob: formatDay(yearsBefore(youngestReference, minAge)),
  };
}

/** Full years on a day; both are "YYYY-MM-DD". */
export function ageOn(day: string | null | undefined, dob: string | null | undefined): number | null {
  if (!day || !dob || wallClockMillis(day) === null || wallClockMillis(dob) === null) return null;
  const hadBirthday = day.slice(5, 10) >= dob.slice(5, 10);
  return Number(day.slice(0, 4)) - Number(dob.slice(0, 4)) - (hadBirthday ? 0 : 1);
}

function readDay(text: string | null | undefined): number | null {
  const millis = wallClockMillis(text);
  return millis === null ? null : Math.floor(millis / DAY) * DAY;
}

function readAge(age: number | string | null | undefined): number | null {
  if (age == null || age === '') return null;
  const years = Number(age);
  return Number.isInteger(years) && years >= 0 ? years : null;
}

/** 29 February becomes 28 February in a common year. An open age such as 9999 reaches back to the year 0. */
function yearsBefore(day: number, years: number): number {
  const date = new Date(day);
  const year = Math.max(0, date.getUTCFullYear() - years);
  const month = date.getUTCMonth() + 1;
  return dayMillis(year, month, Math.min(date.getUTCDate(), daysInMonth(year, month))) ?? NaN;
}

function formatDay(day: number): string {
  return formatWallClock(day).slice(0, 10);
}
