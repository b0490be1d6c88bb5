/*
 * Cuts an axis of ages into slices where groups begin or end, and labels each slice per gender by
 * the number of groups that cover it. Groups are filtered by race and gender, turned into bars,
 * and then cut at breakpoints that both genders share. One group with its own limit references
 * switches the whole axis to birth dates. On an age axis, adjoining categories are also compared
 * by their entry dates.
 */
import { DAY } from '../formats/calendar';
import { wallClockMillis } from '../formats/wallClock';
import type { AgeGroup } from '../generated/records';
import {
  ageGroupGender,
  birthWindows,
  entryCutoff,
  independentAgeGroup,
  isAgeGroupOfRace,
  normalizeAgeReference,
  referenceDate,
  type AgeReference,
  type ReferenceDates,
} from './ageGroupRules';

export const COVERAGE_GENDERS = ['MALE', 'FEMALE'] as const;
type CoverageGender = (typeof COVERAGE_GENDERS)[number];

export interface CoverageEntry {
  code: string;
  label: string;
  minAge: number;
  maxAge: number;
  /** Where the bar of the group begins: an age, or a birth date as a day number. */
  startAge: number;
  /**
   * One past the last age or day, so groups 18–29 and 30–39 meet at 30 without a gap or an
   * overlap.
   */
  endExclusive: number;
  ageReference: AgeReference;
  referenceDate: string | null;
  /** Participants born on this date or earlier have reached `minAge`. */
  entryDobCutoff: string | null;
}

/**
 * The ends are day numbers rather than ages when the chart is `dateBased`, as in `CoverageEntry`.
 */
export interface CoverageSlice {
  genderKey: CoverageGender;
  startAge: number;
  endExclusive: number;
  status: 'gap' | 'covered' | 'overlap';
  groups: CoverageEntry[];
}

export interface AgeCoverage {
  /** Whether the axis shows birth dates instead of ages. */
  dateBased: boolean;
  breakpoints: number[];
  slices: CoverageSlice[];
  hasGap: boolean;
  hasOverlap: boolean;
  /**
   * Counts adjoining groups whose ages are taken on different days. Stays 0 on a birth date axis,
   * where `referenceConflicts` is empty too.
   */
  mixedReferenceTransitions: number;
  referenceConflicts: { lowerGroupCode: string; upperGroupCode: string }[];
}

/**
 * For each gender, finds the ages or birth dates that have no age group, one or several. Returns null if there is
 * nothing to chart.
 */
export function analyzeAgeCoverage(
  ageGroups: readonly AgeGroup[],
  dates: ReferenceDates,
  raceToken?: string | null,
): AgeCoverage | null {
  const kept = raceToken ? ageGroups.filter((group) => isAgeGroupOfRace(group, raceToken)) : ageGroups;
  const dateBased = kept.some(independentAgeGroup);
  const bars = COVERAGE_GENDERS.map((genderKey) => {
    // A group for everybody lands in both rows. The split must come before `birthWindows`, which
    // expects groups of a single gender.
    const own = kept.filter((group) => [genderKey, 'ALL'].includes(ageGroupGender(group)));
    return { genderKey, entries: coverageEntries(own, dates, dateBased) };
  });

  const ends = bars.flatMap(({ entries }) =>
    entries.flatMap((entry) => [entry.startAge, entry.endExclusive]),
  );
  // The default sort would compare numbers as text and put 100 before 18.
  const breakpoints = [...new Set(ends)].sort((a, b) => a - b);
  if (breakpoints.length < 2) return null;

  const slices = bars.flatMap(({ genderKey, entries }) =>
    neighbours(breakpoints).map(([startAge, endExclusive]): CoverageSlice => {
      // Half-open ranges that only touch do not intersect. Since every bar end is a breakpoint, a
      // group covers a slice completely or not at all.
      const groups = entries.filter(
        (entry) => startAge < entry.endExclusive && entry.startAge < endExclusive,
      );
      const status = groups.length === 0 ? 'gap' : groups.length === 1 ? 'covered' : 'overlap';
      return { genderKey, startAge, endExclusive, status, groups };
    }),
  );
  const transitions = dateBased ? [] : bars.flatMap(({ entries }) => transitionsOf(entries));
  return {
    dateBased,
    breakpoints,
    slices,
    hasGap: slices.some(({ status }) => status === 'gap'),
    hasOverlap: slices.some(({ status }) => status === 'overlap'),
    mixedReferenceTransitions: transitions.filter(
      ([lower, upper]) => lower.ageReference !== upper.ageReference,
    ).length,
    referenceConflicts: transitions
      .filter(([{ entryDobCutoff: lower }, { entryDobCutoff: upper }]) => lower && upper && upper >= lower)
      .map(([lower, upper]) => ({ lowerGroupCode: lower.code, upperGroupCode: upper.code })),
  };
}

function coverageEntries(
  ageGroups: readonly AgeGroup[],
  dates: ReferenceDates,
  dateBased: boolean,
): CoverageEntry[] {
  const windows = birthWindows(ageGroups, dates);
  return ageGroups.flatMap((group, index) => {
    const { min_age: minAge, max_age: maxAge } = group;
    if (minAge == null || maxAge == null) return [];
    // `birthWindows` returns one window per group in the same order, so it must get the unfiltered
    // list for the index to match.
    const { min_dob, max_dob } = windows[index]!;
    const [startAge, last] = dateBased ? [dayNumber(min_dob), dayNumber(max_dob)] : [minAge, maxAge];
    // Written as a negation so that NaN from a missing birth date is dropped as well as a reversed
    // range such as 30–20.
    if (!(startAge <= last)) return [];
    return {
      code: group.code?.trim() ?? '',
      label: group.label?.trim() ?? '',
      minAge,
      maxAge,
      startAge,
      endExclusive: last + 1,
      ageReference: normalizeAgeReference(group.age_reference),
      referenceDate: referenceDate(group.age_reference, dates),
      entryDobCutoff: entryCutoff(group, dates),
    };
  });
}

/**
 * Pairs each group with the next older one if no age lies between them: 18–29 and 30–39 form a
 * pair, 18–29 and 40–49 do not.
 */
function transitionsOf(entries: readonly CoverageEntry[]): [CoverageEntry, CoverageEntry][] {
  const youngestFirst = entries.toSorted((a, b) => a.minAge - b.minAge);
  return neighbours(youngestFirst).filter(([lower, upper]) => lower.maxAge + 1 === upper.minAge);
}

const neighbours = <Item>(items: readonly Item[]) =>
  items.slice(1).map((item, index): [Item, Item] => [items[index]!, item]);

const dayNumber = (date: string | null) => (wallClockMillis(date) ?? NaN) / DAY;
