import { describe, expect, it } from 'vitest';
import type { Participant } from '../../domain/generated/records';
import {
  buildParticipantForm,
  emptyParticipantForm,
  toNewParticipant,
  toSavedParticipant,
  validateParticipantForm,
  withoutIdleEdits,
  type ParticipantEdits,
} from './participantForm';

const event = {
  genderMapping: { value_for_female: 'F, female', value_for_male: 'M' },
  customFields: ['Shirt Size', 'City'],
};
const lists = {
  races: [{ race_token: 'R', name: '10K' }],
  ageGroups: [{ code: 'F30', label: 'Senior', gender: 'F' }],
};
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
  [
    { individual_start_time: '25:00:00' },
    { individual_start_time: 'Invalid time format. Use HH:MM:SS (24-hour)' },
  ],
  [{ groups: ['A', 'B'] }, { group: 'Select a primary timing group' }],
  [
    { name: '', bib: ' ' },
    { name: 'A name for the participant is required', bib: 'A bib number for the participant is required' },
  ],
])('%o has the problems %o', (change, problems) => {
  const good = { ...emptyParticipantForm, name: 'Ana', bib: '12' };
  expect(validateParticipantForm({ ...good, ...change })).toEqual(problems);
});

it('a new participant is sent without empty contact data', () => {
  const form = {
    ...emptyParticipantForm,
    name: 'Ana',
    bib: ' 12 ',
    chip: ' C1 ',
    email: ' ',
    gender: 'female',
  };
  const sent = toNewParticipant({ ...form, dob: '29.02.2000', groups: ['A'], group: 'A' }, event);
  expect(sent).toMatchObject({ bib: '12', chip: 'C1', gender: 'F', dob: '2000-02-29', yob: null });
  expect(sent).toMatchObject({ group_id: 'A', group_ids: ['A'], race_token: null });
  expect(sent).not.toHaveProperty('email');
});

describe('a stored participant', () => {
  const loaded = buildParticipantForm(ana, lists);
  const save = (
    edits: ParticipantEdits,
    stored = ana,
    settings: Parameters<typeof toSavedParticipant>[1] = event,
  ) => toSavedParticipant(buildParticipantForm(stored, lists, edits), settings, stored);

  it('is saved as it was where nothing was edited', () => {
    const { custom_fields, ...fields } = ana;
    expect(save({})).toMatchObject(fields);
    expect(save({}).custom_fields).toEqual([...custom_fields!, { field_name: 'city', value: '' }]);
    expect(loaded).toMatchObject({
      dob: '29.02.2000',
      race: { label: '10K' },
      age_group: { label: 'F30 (Senior F)' },
    });
  });

  it('keeps its race and custom fields while the lists of the event are not there', () => {
    const form = buildParticipantForm(ana, { races: [], ageGroups: [] });
    const sent = toSavedParticipant(form, { customFields: null }, ana);
    expect(sent).toMatchObject({ race_token: 'R', age_group: 'F30' });
    expect(sent).not.toHaveProperty('custom_fields');
  });

  it('loses what was emptied', () => {
    const emptied = { email: '', chip: ' ', dob: '', race: null, team: null, individual_start_time: '' };
    expect(save(emptied)).toMatchObject({
      email: null,
      chip: null,
      dob: null,
      race_token: null,
      team: null,
      individual_start_time: null,
    });
    expect(save({ telephone: '' })).not.toHaveProperty('telephone');
  });

  it('takes edits over newer data, and newer data where nothing was edited', () => {
    const swapped = { ...ana, bib: '13', city: 'Faro' };
    expect(save({ city: 'Lisboa', customFields: { city: 'x' } }, swapped)).toMatchObject({
      bib: '13',
      city: 'Lisboa',
      custom_fields: [
        { field_name: 'shirt_size', value: 'M' },
        { field_name: 'city', value: 'x' },
      ],
    });
  });

  it.each<[ParticipantEdits, string[]]>([
    [{ name: 'Ana', bib: '13' }, ['bib']],
    [{ groups: ['B', { code: 'A', label: 'First' }] }, []],
    [{ groups: ['B'], group: 'B' }, ['groups', 'group']],
    [{ team: { code: '', label: '' } }, ['team']],
    [{ club: { code: '', label: '' } }, []],
    [{ customFields: { shirt_size: 'M', city: '' } }, []],
    [{ customFields: { shirt_size: 'L', city: '' } }, ['customFields']],
    [{ tt_initial_section_missing: true }, ['tt_initial_section_missing']],
  ])('of the edits %o, %o change it', (edits, changing) => {
    expect(Object.keys(withoutIdleEdits(edits, loaded))).toEqual(changing);
  });
});
