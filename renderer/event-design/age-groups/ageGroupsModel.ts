/*
 * Holds the choices and defaults for age groups and the pure conversions between stored groups,
 * grid rows and request input. Stored groups become rows with a stable id, edited rows are
 * normalized, and birth dates are added for display. Before sending, the display fields are left
 * out again. The functions return new values and leave their arguments unchanged.
 */
import type { FormInput } from '../../domain/contracts/formInput';
import type { AgeGroup, AgeGroupInput } from '../../domain/generated/records';
import {
  calculateAgeGroupBirthBounds,
  independentAgeGroup,
  type ReferenceDates,
} from '../../domain/rules/ageGroupRules';
import type { EditableRow } from '../editable-grid/useEditableRows';

/**
 * The two birth dates are optional because a row has them only after withBirthDateBounds.
 */
export type AgeGroupRow = AgeGroup &
  EditableRow & { birthDateFrom?: string | null; birthDateTo?: string | null };

export const AGE_GROUP_GENDER_OPTIONS = [
  { value: 'M', label: 'MALE' },
  { value: 'F', label: 'FEMALE' },
  { value: 'NS', label: 'NOT SPECIFIED' },
];

export const AGE_REFERENCE_OPTIONS = [
  { value: 'SEASON_DATE', label: 'Season date (event reference date)' },
  { value: 'EVENT_START_DATE', label: 'Event date (start date)' },
];

/**
 * The null code matters, since the grid lets a code be typed only while it is empty.
 */
export const BLANK_AGE_GROUP: AgeGroup = {
  code: null,
  label: '',
  gender: '',
  min_age: 0,
  max_age: 0,
  races: [],
  age_reference: 'SEASON_DATE',
  min_age_reference: 'SEASON_DATE',
  max_age_reference: 'SEASON_DATE',
};

/**
 * Cuts decimals towards zero, so '12.9' gives 12, and returns null for text such as 'abc'. The
 * empty string is caught first because Number('') would be 0.
 */
export function parseWholeNumber(value: unknown): number | null {
  if (value == null || value === '') return null;
  const number = Number(value);
  return Number.isFinite(number) ? Math.trunc(number) : null;
}

/**
 * Skips null entries. The id comes from the code, so 'M40' becomes 'code_M40' and a group keeps
 * its id when the list is fetched again.
 */
export function toAgeGroupRows(ageGroups: readonly (AgeGroup | null)[] | null | undefined): AgeGroupRow[] {
  return (ageGroups ?? []).flatMap((group) =>
    group ? [{ ...group, __stableId: `code_${group.code}` }] : [],
  );
}

/**
 * A code of ' M40 ' becomes 'M40', and one made only of spaces becomes null, the same as no code.
 */
export function normalizeAgeGroupRow(row: AgeGroupRow): AgeGroupRow {
  return {
    ...row,
    code: row.code?.trim() || null,
    min_age: parseWholeNumber(row.min_age),
    max_age: parseWholeNumber(row.max_age),
  };
}

/** Categories have no range of birth dates, because their limits depend on the next category. */
export function withBirthDateBounds(row: AgeGroupRow, dates: ReferenceDates): AgeGroupRow {
  const bounds = independentAgeGroup(row) ? calculateAgeGroupBirthBounds(row, dates) : null;
  return { ...row, birthDateFrom: bounds?.min_dob ?? null, birthDateTo: bounds?.max_dob ?? null };
}

/** Birth dates are not sent, because the backend computes them. */
export function stripAgeGroupDisplayFields(group: AgeGroup): FormInput<AgeGroupInput, 'min_dob' | 'max_dob'> {
  // Naming the fields keeps row extras such as __stableId out of the request. A new field to be
  // sent must be added to both lists.
  const {
    code,
    label,
    gender,
    min_age,
    max_age,
    races,
    age_reference,
    min_age_reference,
    max_age_reference,
  } = group;
  return {
    code,
    label,
    gender,
    min_age,
    max_age,
    races,
    age_reference,
    min_age_reference,
    max_age_reference,
  };
}

export function listNameProblem(name: string): string {
  if (!name.trim()) return 'A name for the age group list is required';
  if (name.length < 3) return 'List name must have at least 3 letters';
  return name.length > 15 ? 'List name cannot exceed 15 letters' : '';
}

/** Formats a string that begins with an ISO date as DD/MM/YYYY. */
export function formatDay(date: string | null | undefined): string {
  // The pattern ignores what follows the day, so '2024-05-09T10:00' gives '09/05/2024'. No Date
  // object is built, so the time zone cannot shift the day.
  const parts = /^(\d{4})-(\d{2})-(\d{2})/.exec(date ?? '');
  return parts ? `${parts[3]}/${parts[2]}/${parts[1]}` : '—';
}
