/*
 * Checks the path of a participant's data through the form functions: a stored record becomes a
 * form, edits are laid over it, the edited fields are validated, and the result is reduced to the
 * fields to send. The cases for a stored participant start from one shared record, so what a row
 * expects depends on that record's values.
 */
import { describe, expect, it } from 'vitest';
import type { Participant } from '../../domain/generated/records';
import { groupEntryKey } from '../form/groupEntries';
import {
  buildParticipantForm,
  editsOf,
  emptyParticipantForm,
  problemsOfEdits,
  toNewParticipant,
  toSavedParticipant,
  validateParticipantForm,
  withEdits,
  withoutIdleEdits,
  type ParticipantEdits,
} from './participantForm';

/**
 * A label differs from its stored key: 'Shirt Size' belongs to shirt_size. 'City' has the same key
 * as the built-in city field, so the rows below also show that the two are kept apart.
 */
const event = {
  genderMapping: { value_for_female: 'F, female', value_for_male: 'M' },
  customFields: ['Shirt Size', 'City'],
};
const lists = {
  races: [{ race_token: 'R', name: '10K' }],
  ageGroups: [{ code: 'F30', label: 'Senior', gender: 'F' }],
};
/**
 * The rows below rely on these values: a leap day as date of birth, two groups with A as the
 * primary one, an email but no telephone, and a value for one of the two custom fields.
 */
const ana: Participant & { participant_token: string } = {
  participant_token: 'a',
  name: 'Ana',
  lastname: 'Silva',
  bib: '12',
  gender: 'F',
  dob: '2000-02-29',
  country: 'PT',
  city: 'Porto',
  race_token: 'R',
  age_group: 'F30',
  team: 'Ducks',
  email: 'ana@example.org',
  group_id: 'A',
  group_ids: ['A', 'B'],
  custom_fields: [{ field_name: 'shirt_size', value: 'M' }],
};

it.each([
  [{}, {}],
  [{ name: 'Al ' }, { name: 'Participant name must have at least 3 letters' }],
  [{ name: '   ' }, { name: 'A name for the participant is required' }],
  [{ bib: '12345678901' }, { bib: 'Bib number cannot exceed 10 letters or numbers' }],
  [{ bib: ' 1234567890 ' }, {}],
  [{ dob: '31.02.2020' }, { dob: 'Invalid date' }],
  [{ dob: '2020-02-01' }, { dob: 'Invalid date format. Use dd.mm.yyyy' }],
  [{ yob: '1985' }, {}],
  [{ yob: '1985.5' }, { yob: 'Invalid year. Use four digits' }],
  [{ yob: '85' }, { yob: 'Invalid year. Use four digits' }],
  [
    { individual_start_time: '25:00:00' },
    { individual_start_time: 'Invalid time format. Use HH:MM:SS (24-hour)' },
  ],
  [{ groups: ['A', 'B'] }, { group: 'Select a primary timing group' }],
  [
    { name: '', bib: ' ' },
    { name: 'A name for the participant is required', bib: 'A bib number for the participant is required' },
  ],
])('reports an error for each invalid field: %o → %o', (change, problems) => {
  // The base form has no problem of its own, so a reported problem comes from the change in the
  // row.
  const good = { ...emptyParticipantForm, name: 'Ana', bib: '12' };
  expect(validateParticipantForm({ ...good, ...change })).toEqual(problems);
});

it('validates only the edited fields of a stored participant', () => {
  // Li starts with three problems: a name of two letters, no bib, and a group without a primary
  // one. Editing the chip must report none of them.
  const li = { ...emptyParticipantForm, name: 'Li', groups: ['A'] };
  const problemsOf = (edits: ParticipantEdits) => Object.keys(problemsOfEdits(withEdits(li, edits), edits));
  expect(problemsOf({ chip: 'C2' })).toEqual([]);
  expect(problemsOf({ name: 'Lu', chip: 'C2' })).toEqual(['name']);
  expect(problemsOf({ groups: { B: 'B' } })).toEqual(['group']);
});

it('sends a new participant without empty contact fields', () => {
  const form = {
    ...emptyParticipantForm,
    name: 'Ana',
    bib: ' 12 ',
    chip: ' C1 ',
    email: ' ',
    gender: 'female',
  };
  // The blank email is left out instead of being sent as null, because a new participant has no
  // stored address to clear.
  const sent = toNewParticipant({ ...form, dob: '29.02.2000', groups: ['A'], group: 'A' }, event);
  expect(sent).toMatchObject({ bib: '12', chip: 'C1', gender: 'F', dob: '2000-02-29', yob: null });
  expect(sent).toMatchObject({ group_id: 'A', group_ids: ['A'], race_token: null });
  expect(sent).not.toHaveProperty('email');
});

describe('stored participant', () => {
  const loaded = buildParticipantForm(ana, lists);

  it("fills the form even if the event's lists are not loaded yet", () => {
    expect(loaded).toMatchObject({
      dob: '29.02.2000',
      race: { code: 'R', label: '10K' },
      age_group: { label: 'F30 (Senior F)' },
    });
    // Without the lists, the race code serves as its own label, so the field is not shown as
    // empty.
    const form = buildParticipantForm(ana, { races: [], ageGroups: [] });
    expect(form).toMatchObject({ race: { code: 'R', label: 'R' }, age_group: { code: 'F30' } });
  });

  it.each<[ParticipantEdits, object]>([
    [{}, {}],
    [{ city: 'Lisboa' }, { city: 'Lisboa' }],
    [{ bib: ' 12 ', city: 'Porto ', email: 'ana@example.org ', customFields: { shirt_size: 'M ' } }, {}],
    [
      { lastname: 'Dias ', gender: 'X ' },
      { lastname: 'Dias', gender: 'X' },
    ],
    [
      { email: '', dob: '', race: null, team: null, telephone: '' },
      { email: null, dob: null, race_token: null, team: null },
    ],
    [
      { groups: { A: null }, group: 'B' },
      { group_ids: ['B'], group_id: 'B' },
    ],
    [{ tt_initial_section_missing: true }, { tt_initial_section_missing: true }],
    [{ customFields: { city: 'x' } }, { custom_fields: [{ field_name: 'city', value: 'x' }] }],
  ])('sends only the fields that have changed: %o → %o', (edits, sent) => {
    // Values are trimmed before they are compared, so ' 12 ' and 'Porto ' count as unchanged. In
    // the row that clears fields, email is sent as null but telephone is absent, because the
    // record has no telephone to clear.
    const form = withEdits(loaded, edits);
    expect(toSavedParticipant(form, loaded, event, ana)).toEqual({ participant_token: 'a', ...sent });
  });

  it('keeps groups that another computer adds while the operator is editing', () => {
    // The result is { B: null, C: 'C' }, because A is already in the form. Applied to A, B and D,
    // it removes B, keeps D and appends C.
    const edits = withoutIdleEdits(editsOf({ groups: ['A', 'C'] }, loaded), loaded);
    const meanwhile = buildParticipantForm({ ...ana, group_ids: ['A', 'B', 'D'] }, lists);
    expect(withEdits(meanwhile, edits).groups.map(groupEntryKey)).toEqual(['A', 'D', 'C']);
  });

  it('sends no custom fields until their labels are loaded', () => {
    const form = withEdits(loaded, { customFields: { city: 'x' } });
    expect(toSavedParticipant(form, loaded, { customFields: null }, ana)).toEqual({ participant_token: 'a' });
  });

  it.each<[ParticipantEdits, string[]]>([
    [{ name: 'Ana', bib: '13' }, ['bib']],
    [editsOf({ groups: ['B', { code: 'A', label: 'First' }] }, loaded), []],
    [editsOf({ groups: ['B'], group: 'B' }, loaded), ['group', 'groups']],
    [{ team: { code: '', label: '' } }, ['team']],
    [{ club: { code: '', label: '' } }, []],
    [{ customFields: { shirt_size: 'M', city: '' } }, []],
    [{ customFields: { shirt_size: 'L', city: '' } }, ['customFields']],
    [{ tt_initial_section_missing: true }, ['tt_initial_section_missing']],
  ])('drops edits that match the stored values: %o → %o', (edits, changing) => {
    // The order and labels of groups do not count as changes. An option with an empty code equals
    // no option, so it is a change for the stored team but not for the missing club.
    expect(Object.keys(withoutIdleEdits(edits, loaded))).toEqual(changing);
  });
});
