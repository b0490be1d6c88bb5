import { DAY, dayMillis, daysInMonth } from '../formats/calendar';
import { formatWallClock, wallClockMillis } from '../formats/wallClock';
import type { AgeGroup } from '../generated/records';

export type ReferenceDates = { season_date?: string | null; start_date?: string | null };
type BirthBounds = { min_dob: string | null; max_dob: string | null };

type AgeGroupBounds = Pick<AgeGroup, 'min_age_reference' | 'max_age_reference' | 'age_reference'> & {
  min_age?: number | string | null;
  max_age?: number | string | null;
};

/** The day on which a participant's age is determined. */
export type AgeReference = 'SEASON_DATE' | 'EVENT_START_DATE';

export function normalizeAgeReference(value: string | null | undefined): AgeReference {
  return value?.trim().toUpperCase() === 'EVENT_START_DATE' ? 'EVENT_START_DATE' : 'SEASON_DATE';
}

export function referenceDate(reference: string | null | undefined, dates: ReferenceDates): string | null {
  const day = referenceDay(reference, dates);
  return day === null ? null : formatDay(day);
}

function referenceDay(reference: string | null | undefined, { season_date, start_date }: ReferenceDates) {
  return readDay(
    normalizeAgeReference(reference) === 'EVENT_START_DATE' ? start_date : season_date || start_date,
  );
}

/**
 * Returns the season date of an event that moves to another date. It moves by whole years, because it is usually a fixed
 * day of the year, such as 31 December.
 */
export function movedSeasonDate(
  { season_date, start_date }: ReferenceDates,
  newStartDate: string | null | undefined,
): string | null {
  const [season, from, to] = [season_date, start_date, newStartDate].map(readDay);
  if (season == null || from == null || to == null) return season_date ?? null;
  const years = new Date(from).getUTCFullYear() - new Date(to).getUTCFullYear();
  return formatDay(subtractYearsClamped(season, years));
}

/** Ignores the event's gender mapping, because it only applies to participants. */
export function ageGroupGender({ gender }: Pick<AgeGroup, 'gender'>): 'MALE' | 'FEMALE' | 'UNKNOWN' | 'ALL' {
  const word = gender?.trim().toUpperCase() || 'ALL';
  if (['F', 'FEMALE', 'W', 'WOMAN', 'WOMEN'].includes(word)) return 'FEMALE';
  if (['M', 'MALE', 'MAN', 'MEN'].includes(word)) return 'MALE';
  return word === 'ALL' ? word : 'UNKNOWN';
}

export function isAgeGroupOfRace(
  { races }: Pick<AgeGroup, 'races'>,
  raceToken: string | null | undefined,
): boolean {
  const tokens = (races ?? []).flatMap((token) => token?.trim() || []);
  return tokens.length === 0 || tokens.includes(raceToken ?? '');
}

/** Groups without their own reference dates are categories: each one lasts until the next one begins. */
export function independentAgeGroup(ageGroup: AgeGroupBounds): boolean {
  return Boolean(ageGroup.min_age_reference || ageGroup.max_age_reference);
}

/** Both dates are inclusive. Both are null if the group's ages or dates are invalid. */
export function calculateAgeGroupBirthBounds(
  ageGroup: AgeGroupBounds,
  dates: ReferenceDates = {},
): BirthBounds {
  const dayOf = (reference: string | null | undefined) =>
    referenceDay(reference || ageGroup.age_reference, dates);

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
    min_dob: formatDay(subtractYearsClamped(oldestReference, maxAge + 1) + DAY),
    max_dob: formatDay(subtractYearsClamped(youngestReference, minAge)),
  };
}

/** Both dates are "YYYY-MM-DD". */
export function ageOn(day: string | null | undefined, dob: string | null | undefined): number | null {
  if (!day || !dob || wallClockMillis(day) === null || wallClockMillis(dob) === null) return null;
  const hadBirthday = day.slice(5, 10) >= dob.slice(5, 10);
  return Number(day.slice(0, 4)) - Number(dob.slice(0, 4)) - (hadBirthday ? 0 : 1);
}

/** Returns the latest birth date with which a participant is old enough for the group. */
export function entryCutoff(ageGroup: AgeGroupBounds, dates: ReferenceDates): string | null {
  return calculateAgeGroupBirthBounds({ ...ageGroup, max_age: ageGroup.min_age }, dates).max_dob;
}

/** All groups must be for the same gender and race. The assignment and the coverage chart both use these dates. */
export function birthWindows(ageGroups: readonly AgeGroupBounds[], dates: ReferenceDates): BirthBounds[] {
  return ageGroups.map((ageGroup) => {
    const own = calculateAgeGroupBirthBounds(ageGroup, dates);
    if (independentAgeGroup(ageGroup) || own.max_dob === null) return own;
    const next = ageGroups.filter(({ min_age }) => readAge(min_age) === Number(ageGroup.max_age) + 1);
    const cutoffs = next.flatMap((group) => readDay(entryCutoff(group, dates)) ?? []);
    return cutoffs.length > 0 ? { ...own, min_dob: formatDay(Math.max(...cutoffs) + DAY) } : own;
  });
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

/**
 * 29 February becomes 28 February if the resulting year is not a leap year. An open-ended maximum age such as 9999
 * results in the year 0.
 */
function subtractYearsClamped(day: number, years: number): number {
  const date = new Date(day);
  const year = Math.max(0, date.getUTCFullYear() - years);
  const month = date.getUTCMonth() + 1;
  return dayMillis(year, month, Math.min(date.getUTCDate(), daysInMonth(year, month))) ?? NaN;
}

function formatDay(day: number): string {
  return formatWallClock(day).slice(0, 10);
}
