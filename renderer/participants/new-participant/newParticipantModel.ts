/*
 * Defines the blank new-participant form, its validation and its conversion into the backend's
 * input. Validation returns one message per faulty field and leaves the form unchanged. The
 * conversion does not validate, so callers should run participantProblems first and go on only
 * when it returns an empty object. Custom field values are held under keys derived from the field
 * names, and the same derivation is used when they are sent.
 */
import { ddmmyyyyToIsoDate, isValidDdmmyyyy, isValidTimeOfDay } from '../../domain/formats/dates';
import type { GenderMapping, NewParticipantInfoInput, Race } from '../../domain/generated/records';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import type { Country } from '../form/countries';
import { buildGroupMembershipPatch, lacksPrimaryGroup, type GroupEntry } from '../form/groupEntries';

/** A name that was chosen from a list, or typed anew. */
export interface CodeEntry {
  /**
   * An empty code is sent as null for age group, team and club.
   */
  code: string;
  label: string;
}

export interface NewParticipantForm {
  name: string;
  lastname: string;
  gender: string;
  /** Typed as DD.MM.YYYY. */
  dob: string;
  country: Country | null;
  city: string;
  race: Race | null;
  /** Typed as HH:MM:SS. */
  individual_start_time: string;
  bib: string;
  chip: string;
  age_group: CodeEntry | null;
  groups: GroupEntry[];
  /**
   * The primary one among the chosen groups; validation reports a problem under 'groups' when it
   * is lacking.
   */
  group: GroupEntry | null;
  team: CodeEntry | null;
  club: CodeEntry | null;
  email: string;
  telephone: string;
  /** By the key of the event's custom field. */
  customFields: Record<string, string>;
}

/**
 * Readonly protects only the top level. The groups array and customFields object are shared by
 * every form started from this constant, so replace them instead of mutating them.
 */
export const emptyParticipantForm: Readonly<NewParticipantForm> = {
  name: '',
  lastname: '',
  gender: '',
  dob: '',
  country: null,
  city: '',
  race: null,
  individual_start_time: '',
  bib: '',
  chip: '',
  age_group: null,
  groups: [],
  group: null,
  team: null,
  club: null,
  email: '',
  telephone: '',
  customFields: {},
};

export type ParticipantProblems = Partial<Record<keyof NewParticipantForm, string>>;

/** Checks every field at once; a field that is not named is fine. */
export function participantProblems(form: NewParticipantForm): ParticipantProblems {
  const problems: [keyof NewParticipantForm, string | null][] = [
    ['name', nameProblem(form.name)],
    ['dob', dateProblem(form.dob)],
    ['individual_start_time', timeProblem(form.individual_start_time)],
    ['bib', bibProblem(form.bib)],
    [
      'groups',
      lacksPrimaryGroup({ groups: form.groups, primary: form.group })
        ? 'Select a primary timing group'
        : null,
    ],
  ];
  // Dropping the null entries makes an empty object mean that the form is valid.
  return Object.fromEntries(problems.filter(([, problem]) => problem !== null));
}

/**
 * Blank is tested first, so '   ' is reported as missing although its length is 3, while 'Al' is
 * reported as too short.
 */
function nameProblem(name: string): string | null {
  if (!name.trim()) return 'A name for the participant is required';
  return name.length < 3 ? 'Participant name must have at least 3 letters' : null;
}

function bibProblem(bib: string): string | null {
  // Measured after trimming, because the bib is also sent trimmed.
  const length = bib.trim().length;
  if (length === 0) return 'A bib number for the participant is required';
  return length > 10 ? 'Bib number cannot exceed 10 letters or numbers' : null;
}

function timeProblem(time: string): string | null {
  // The start time is optional, so a blank one is no problem.
  return time.trim() && !isValidTimeOfDay(time) ? 'Invalid time format. Use HH:MM:SS (24-hour)' : null;
}

/**
 * Tells two mistakes apart: '01.02' fails the pattern and gets the format message, while
 * '31.02.2000' has the right shape but is no calendar date. An empty date is allowed.
 */
function dateProblem(date: string): string | null {
  if (!date.trim()) return null;
  if (!/^\d{2}\.\d{2}\.\d{4}$/.test(date)) return 'Invalid date format. Use dd.mm.yyyy';
  return isValidDdmmyyyy(date) ? null : 'Invalid date';
}

/**
 * 'Shirt Size' becomes 'shirt_size'. Inputs must store their values under this key, or
 * toNewParticipant sends an empty string instead. Names that differ only in case share one key and
 * therefore one value.
 */
export function customFieldKey(name: string): string {
  return name.toLowerCase().replaceAll(' ', '_');
}

interface EventSettings {
  genderMapping?: GenderMapping | null;
  customFields: readonly string[];
}

/** The participant as the backend takes it. The bib is the key by which it is found, so no blank may cling to it. */
export function toNewParticipant(form: NewParticipantForm, event: EventSettings): NewParticipantInfoInput {
  // Trimmed up front so that a chip of blanks counts as empty and is left out below.
  const chip = form.chip.trim();
  // Emptiness is expressed in two ways: fields such as country, team and race are sent as null,
  // whereas chip, email, telephone and start time are omitted, since spreading an empty string
  // adds no property. A gender without a mapped value is sent as chosen.
  return {
    name: form.name,
    lastname: form.lastname,
    bib: form.bib.trim(),
    gender: mapGenderValue(event.genderMapping, form.gender).mappedValue || form.gender,
    dob: ddmmyyyyToIsoDate(form.dob),
    yob: null,
    country: form.country?.code ?? null,
    city: form.city,
    age_group: form.age_group?.code || null,
    team: form.team?.code || null,
    club: form.club?.code || null,
    ...buildGroupMembershipPatch(null, form.groups, form.group),
    race_token: form.race?.race_token ?? null,
    custom_fields: event.customFields.map(customFieldKey).map((key) => ({
      field_name: key,
      value: form.customFields[key] ?? '',
    })),
    ...(chip && { chip }),
    ...(form.email.trim() && { email: form.email }),
    ...(form.telephone.trim() && { telephone: form.telephone }),
    ...(form.individual_start_time && { individual_start_time: form.individual_start_time }),
  };
}
