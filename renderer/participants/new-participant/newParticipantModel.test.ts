/*
 * Table-driven checks of the form validation, followed by checks of the record built for the
 * backend. Both start from one minimal valid form, so each case names only the fields it changes.
 */
import { describe, expect, it } from 'vitest';
import { emptyParticipantForm, participantProblems, toNewParticipant } from './newParticipantModel';

/**
 * Name and bib are the only required fields, so this passes validation with all else empty.
 */
const good = { ...emptyParticipantForm, name: 'Ana', bib: '12' };
/**
 * A mapping value may list several spellings separated by commas; 'female' is sent as the first of
 * them, 'F'.
 */
const event = {
  genderMapping: { value_for_female: 'F, female', value_for_male: 'M' },
  customFields: ['Shirt Size'],
};

describe('new participant', () => {
  // Each row holds the changed fields and the exact problems expected. The padded bib of 12
  // characters passes because only its 10 inner ones count.
  it.each([
    [{}, {}],
    [{ name: 'Al' }, { name: 'Participant name must have at least 3 letters' }],
    [{ name: '   ' }, { name: 'A name for the participant is required' }],
    [{ bib: '12345678901' }, { bib: 'Bib number cannot exceed 10 letters or numbers' }],
    [{ bib: ' 1234567890 ' }, {}],
    [{ dob: '31.02.2000' }, { dob: 'Invalid date' }],
    [{ dob: '01.02' }, { dob: 'Invalid date format. Use dd.mm.yyyy' }],
    [
      { individual_start_time: '12:3' },
      { individual_start_time: 'Invalid time format. Use HH:MM:SS (24-hour)' },
    ],
    [{ groups: ['A', 'B'] }, { groups: 'Select a primary timing group' }],
    [
      { name: '', bib: ' ' },
      { name: 'A name for the participant is required', bib: 'A bib number for the participant is required' },
    ],
  ])('%o has the problems %o', (change, problems) => {
    expect(participantProblems({ ...good, ...change })).toEqual(problems);
  });

  it('is sent with its bib and chip trimmed, and without empty contact data', () => {
    const sent = toNewParticipant(
      {
        ...good,
        bib: ' 12 ',
        chip: ' C1 ',
        email: ' ',
        gender: 'female',
        dob: '29.02.2000',
        groups: ['A'],
        group: 'A',
      },
      event,
    );
    expect(sent).toMatchObject({
      bib: '12',
      chip: 'C1',
      gender: 'F',
      dob: '2000-02-29',
      group_id: 'A',
      group_ids: ['A'],
    });
    // The field was never filled in, yet it is sent with an empty value under its derived key.
    expect(sent.custom_fields).toEqual([{ field_name: 'shirt_size', value: '' }]);
    // A blank email must leave the key out altogether, which toMatchObject above would not reveal.
    expect(Object.keys(sent)).not.toEqual(expect.arrayContaining(['email']));
    // Untouched optional fields: an empty date and a missing race become null, and no groups
    // become an empty list.
    expect(toNewParticipant(good, event)).toMatchObject({ dob: null, race_token: null, group_ids: [] });
  });
});
