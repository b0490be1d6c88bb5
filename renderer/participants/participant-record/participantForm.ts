/*
 * Converts a participant between the stored record, the form on screen and the input for the
 * backend. A record becomes a form of strings and options, while edits are kept apart as a sparse
 * set of changes. Laying them over the form gives what the operator sees, even if the record has
 * been reloaded in the meantime. Validation works on this merged form and can be narrowed to the
 * edited fields. For saving, the merged form and the loaded form go through the same conversion,
 * and their differences are sent. The functions keep no state and do not modify their arguments.
 */
import type { GetParticipantInfoQuery } from '../../data/generated/graphql';
import type { FormInput } from '../../domain/contracts/formInput';
import {
  ddmmyyyyToIsoDate,
  formatDateValue,
  isValidDdmmyyyy,
  isValidTimeOfDay,
} from '../../domain/formats/dates';
import type {
  AgeGroup,
  GenderMapping,
  NewParticipantInfoInput,
  Participant,
  Race,
  SaveParticipantInfoInput,
} from '../../domain/generated/records';
import { toSnakeKey } from '../../domain/rules/toSnakeKey';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { ageGroupEntries, raceEntries, type CodeEntry } from '../form/codeEntries';
import { normalizeEmailInput, normalizePhoneInput } from '../form/contactFields';
import { COUNTRY_LIST, type Country } from '../form/countries';
import {
  buildGroupMembershipPatch,
  groupEntryKey,
  lacksPrimaryGroup,
  participantGroupEntries,
  type GroupEntry,
} from '../form/groupEntries';

export interface ParticipantForm {
  name: string;
  lastname: string;
  gender: string;
  /** DD.MM.YYYY */
  dob: string;
  yob: string;
  country: Country | null;
  city: string;
  race: CodeEntry | null;
  /** HH:MM:SS */
  individual_start_time: string;
  bib: string;
  chip: string;
  age_group: CodeEntry | null;
  groups: GroupEntry[];
  group: GroupEntry | null;
  team: CodeEntry | null;
  club: CodeEntry | null;
  email: string;
  telephone: string;
  /** If true, the first reading in a time trial ends a lap instead of starting one. */
  tt_initial_section_missing: boolean;
  /** By the key of the custom field. */
  customFields: Record<string, string>;
}

/**
 * Also the form shown while no participant is loaded. Blank text is '' and a missing option is
 * null, as in a form built from a record, so the two can be compared directly.
 */
export const emptyParticipantForm: Readonly<ParticipantForm> = {
  name: '',
  lastname: '',
  gender: '',
  dob: '',
  yob: '',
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
  tt_initial_section_missing: false,
  customFields: {},
};

/**
 * Only changed fields. Custom fields and groups are stored one by one, because another station may change others at the
 * same time.
 */
export interface ParticipantEdits extends Partial<Omit<ParticipantForm, 'groups'>> {
  /** By group key. A removed group has the value null. */
  groups?: Record<string, GroupEntry | null>;
}

/** Has only the fields that the query selects, so that the form cannot use a field that is never loaded. */
type LoadedParticipant = NonNullable<GetParticipantInfoQuery['getParticipantInfo']>;

interface EventLists {
  races: readonly Race[];
  ageGroups: readonly AgeGroup[];
}

export function buildParticipantForm(
  participant: LoadedParticipant,
  { races, ageGroups }: EventLists,
): ParticipantForm {
  // Entries without a field name are dropped, because the name becomes the key in the form. If a
  // name occurs twice, the later value wins.
  const stored = (participant.custom_fields ?? []).flatMap((field): [string, string][] =>
    field?.field_name ? [[field.field_name, field.value ?? '']] : [],
  );
  // A country code outside the list becomes null here. This does not clear it on saving, because
  // the loaded and the edited form then both contain null and the field is not sent.
  return {
    name: participant.name ?? '',
    lastname: participant.lastname ?? '',
    gender: participant.gender ?? '',
    dob: formatDateValue(participant.dob, 'DD.MM.YYYY') ?? '',
    yob: participant.yob ? String(participant.yob) : '',
    country: COUNTRY_LIST.find(({ code }) => code === participant.country) ?? null,
    city: participant.city ?? '',
    race: entryOf(participant.race_token, raceEntries(races)),
    individual_start_time: participant.individual_start_time ?? '',
    bib: participant.bib ?? '',
    chip: participant.chip ?? '',
    age_group: entryOf(participant.age_group, ageGroupEntries(ageGroups)),
    groups: participantGroupEntries(participant),
    group: entryOf(participant.group_id),
    team: entryOf(participant.team),
    club: entryOf(participant.club),
    email: participant.email ?? '',
    telephone: participant.telephone ?? '',
    tt_initial_section_missing: participant.tt_initial_section_missing === true,
    customFields: Object.fromEntries(stored),
  };
}

/**
 * Turns changed form fields into edits. Groups arrive as the complete new selection and become
 * single additions and removals. With A and B in the form and A and C selected, the result is { A:
 * A, B: null, C: C }; `withoutIdleEdits` can then drop A.
 */
export function editsOf(
  { groups, ...changes }: Partial<ParticipantForm>,
  form: ParticipantForm,
): ParticipantEdits {
  // An empty selection is not caught here, because an empty array is truthy. It goes on and marks
  // the form's groups as removed.
  if (!groups) return changes;
  const taken = form.groups.map((entry) => [groupEntryKey(entry), null] as const);
  const chosen = groups.map((entry) => [groupEntryKey(entry), entry] as const);
  // The chosen groups must come last: for a repeated key the later pair wins, so a group that
  // stays selected replaces its null.
  return { ...changes, groups: Object.fromEntries([...taken, ...chosen]) };
}

/**
 * Lays the edits over a form, which may be newer than the one they were made on. Groups that the
 * edits do not mention stay, in the form's order, and added ones follow.
 */
export function withEdits(form: ParticipantForm, edits: ParticipantEdits): ParticipantForm {
  const { groups = {}, customFields, ...fields } = edits;
  // An unmentioned group gives undefined here, not null, and is therefore kept.
  const kept = form.groups.filter((entry) => groups[groupEntryKey(entry)] !== null);
  // A group that the form already has is not added again, for example if another station has added
  // it in the meantime.
  const added = Object.entries(groups).flatMap(([key, entry]) =>
    entry === null || hasGroup(kept, key) ? [] : [entry],
  );
  return {
    ...form,
    ...fields,
    groups: [...kept, ...added],
    customFields: { ...form.customFields, ...customFields },
  };
}

const hasGroup = (groups: readonly GroupEntry[], key: string) =>
  groups.some((entry) => groupEntryKey(entry) === key);

/**
 * Returns an entry even for a code that is not in the list. Otherwise, saving would remove the code from the
 * participant.
 */
function entryOf(code: string | null | undefined, entries: readonly CodeEntry[] = []): CodeEntry | null {
  // An empty code counts as no code, so it gives no option instead of one with a blank label.
  if (!code) return null;
  return entries.find((entry) => entry.code === code) ?? { code, label: code };
}

/** Removes edits whose value equals the value in the form. */
export function withoutIdleEdits(edits: ParticipantEdits, form: ParticipantForm): ParticipantEdits {
  const { customFields = {}, groups = {}, ...fields } = edits;
  // Text is compared untrimmed, so 'Porto ' is still an edit of 'Porto' and the space does not
  // vanish while the operator is typing. Trimming happens on saving.
  const changed = Object.entries(fields).filter(
    ([name, value]) => valueText(value) !== valueText(form[name as keyof ParticipantForm]),
  );
  // A field without a stored value counts as blank, so clearing it again leaves no edit.
  const custom = Object.entries(customFields).filter(
    ([key, value]) => value !== (form.customFields[key] ?? ''),
  );
  // Keeps the removal of a group that the form has and the addition of one that it lacks. Adding a
  // present group or removing an absent one changes nothing.
  const moved = Object.entries(groups).filter(
    ([key, entry]) => hasGroup(form.groups, key) === (entry === null),
  );
  return {
    ...Object.fromEntries(changed),
    ...(moved.length > 0 && { groups: Object.fromEntries(moved) }),
    ...(custom.length > 0 && { customFields: Object.fromEntries(custom) }),
  };
}

/** Returns a string for comparison. For an option, this is its code. */
function valueText(value: unknown): string {
  // Options are compared by code alone, because their label changes once the event's lists are
  // loaded.
  if (typeof value === 'object' && value !== null) return groupEntryKey(value);
  return String(value ?? '');
}

type CheckedField = 'name' | 'bib' | 'dob' | 'yob' | 'individual_start_time' | 'group';
export type ParticipantProblems = Partial<Record<keyof ParticipantForm, string>>;

/**
 * Checks the whole form and returns an entry just for fields with a problem, so an empty object
 * means that the form is valid. Name and bib are required; date, year and time may be blank.
 */
export function validateParticipantForm(
  form: Pick<ParticipantForm, CheckedField | 'groups'>,
): ParticipantProblems {
  const problems: [CheckedField, string | null][] = [
    ['name', nameProblem(form.name)],
    ['dob', dateProblem(form.dob)],
    ['yob', yearProblem(form.yob)],
    ['individual_start_time', timeProblem(form.individual_start_time)],
    ['bib', bibProblem(form.bib)],
    [
      'group',
      lacksPrimaryGroup({ groups: form.groups, primary: form.group })
        ? 'Select a primary timing group'
        : null,
    ],
  ];
  return Object.fromEntries(problems.filter(([, problem]) => problem !== null));
}

/** An imported name that is too short, for example, must not prevent the operator from changing the chip. */
export function problemsOfEdits(form: ParticipantForm, edits: ParticipantEdits): ParticipantProblems {
  // The missing primary group is reported under 'group', but editing the list of groups can cause
  // it too.
  const isEdited = (field: string) => field in edits || (field === 'group' && 'groups' in edits);
  return Object.fromEntries(
    Object.entries(validateParticipantForm(form)).filter(([field]) => isEdited(field)),
  );
}

function nameProblem(name: string): string | null {
  // Surrounding spaces do not count, so 'Al ' has two letters and is too short.
  const length = name.trim().length;
  if (length === 0) return 'A name for the participant is required';
  return length < 3 ? 'Participant name must have at least 3 letters' : null;
}

function bibProblem(bib: string): string | null {
  const length = bib.trim().length;
  if (length === 0) return 'A bib number for the participant is required';
  return length > 10 ? 'Bib number cannot exceed 10 letters or numbers' : null;
}

function timeProblem(time: string): string | null {
  return time.trim() && !isValidTimeOfDay(time) ? 'Invalid time format. Use HH:MM:SS (24-hour)' : null;
}

function dateProblem(date: string): string | null {
  if (!date.trim()) return null;
  // The pattern checks the form alone, so that a wrong format and an impossible date get different
  // messages: '2020-02-01' fails here, while '31.02.2020' passes and fails the calendar check.
  if (!/^\d{2}\.\d{2}\.\d{4}$/.test(date)) return 'Invalid date format. Use dd.mm.yyyy';
  return isValidDdmmyyyy(date) ? null : 'Invalid date';
}

/**
 * Accepts 1900 to 2099 as whole years, so '85' and '1985.5' are refused.
 */
function yearProblem(year: string): string | null {
  return year.trim() && !/^(19|20)\d\d$/.test(year.trim()) ? 'Invalid year. Use four digits' : null;
}

interface EventSettings {
  genderMapping?: GenderMapping | null;
  /** Labels, or null until they are loaded. */
  customFields: readonly string[] | null;
}

/** Trims all values, because participants are searched by bib and ranked by city. */
export function toNewParticipant(form: ParticipantForm, event: EventSettings): NewParticipantInfoInput {
  return registrationOf(form, event, null);
}

/** Returns only the fields that differ from `loaded`. Sending all fields could undo changes made at another station. */
export function toSavedParticipant(
  form: ParticipantForm,
  loaded: ParticipantForm,
  event: EventSettings,
  stored: Participant & { participant_token: string },
): SaveParticipantInfoInput {
  // Both forms are converted with the same settings and record, so trimming or gender mapping
  // alone never looks like a change. A stored 'female' that is mapped to 'F' is 'F' on both sides
  // and is not sent.
  const valuesOf = (from: ParticipantForm) => ({
    ...registrationOf(from, event, stored),
    tt_initial_section_missing: from.tt_initial_section_missing,
  });
  const before: Record<string, unknown> = valuesOf(loaded);
  const { custom_fields, ...values } = valuesOf(form);
  // Compares the JSON text, because group_ids is a new array after each conversion and would
  // differ by identity. A key that is missing in `before`, such as a first telephone number,
  // counts as changed.
  const edited = Object.entries(values).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name]),
  );
  // Custom fields are compared one by one, so that a change to one does not send the others with
  // old values. The list is undefined while the labels are not loaded.
  const editedFields = custom_fields?.filter(
    ({ field_name, value }) => value !== (loaded.customFields[field_name ?? ''] ?? '').trim(),
  );
  return {
    participant_token: stored.participant_token,
    ...Object.fromEntries(edited),
    ...(editedFields?.length && { custom_fields: editedFields }),
  };
}

/**
 * Shared by new and saved participants; `stored` is null for a new one. Blank text in optional
 * fields and options with an empty code become null. Custom fields follow the event's labels, so a
 * value in the form whose key matches no label is not sent.
 */
function registrationOf(
  form: ParticipantForm,
  { genderMapping, customFields }: EventSettings,
  stored: Participant | null,
): FormInput<NewParticipantInfoInput, 'email' | 'telephone' | 'group_ids' | 'custom_fields'> {
  const email = normalizeEmailInput(form.email).normalized;
  const telephone = normalizePhoneInput(form.telephone).normalized;
  // For a blank year, Number('') is 0, which `|| null` turns into null. Country, race, team and
  // the other options are reduced to their code.
  return {
    name: form.name.trim(),
    lastname: form.lastname.trim(),
    bib: form.bib.trim(),
    chip: form.chip.trim() || null,
    gender: mapGenderValue(genderMapping, form.gender.trim()).mappedValue,
    dob: ddmmyyyyToIsoDate(form.dob),
    yob: Number(form.yob) || null,
    country: form.country?.code ?? null,
    city: form.city.trim(),
    age_group: form.age_group?.code || null,
    team: form.team?.code || null,
    club: form.club?.code || null,
    ...buildGroupMembershipPatch(stored, form.groups, form.group),
    race_token: form.race?.code || null,
    individual_start_time: form.individual_start_time || null,
    // Sent only if there is a value, or if the operator has removed the stored value.
    ...((email || stored?.email) && { email: email || null }),
    ...((telephone || stored?.telephone) && { telephone: telephone || null }),
    ...(customFields && {
      custom_fields: customFields.map(toSnakeKey).map((key) => ({
        field_name: key,
        value: (form.customFields[key] ?? '').trim(),
      })),
    }),
  };
}
