import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
let event_token: string;

beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());
beforeEach(async () => {
  event_token = await backend.call('NewEvent', { event: { name: 'Spring run', start_date: '2025-06-01' } });
});

const call: TestBackend['call'] = (name, variables, options) =>
  backend.call(name, { event_token, ...variables }, options);
const add = (participant: object) => call('NewParticipant', { participant });

async function newRace(name: string): Promise<string> {
  await call('NewRace', { race: { name } });
  return (await call('GetRacesList')).at(-1)!.race_token!;
}

const importList = (participants: object[], race_token: string | null = null) =>
  call('NewParticipantsFromList', { participants, race_token, clean: false }).then((text) =>
    JSON.parse(text),
  );

test('refuses a bib or a chip that another participant already has', async () => {
  const participant_token = await add({ name: 'ana  lópez', bib: ' 12 ', chip: 'e12' });
  await expect(add({ name: 'Eva', bib: '12' })).rejects.toThrow('DuplicateBib');
  await expect(add({ name: 'Eva', bib: '13', chip: ' E12' })).rejects.toThrow('DuplicateChip');
  const other = await add({ name: 'Eva', bib: '13' });
  const save = (participant: object) => call('SaveParticipantInfo', { participant });
  await expect(save({ participant_token: other, bib: '12' })).rejects.toThrow('DuplicateBib');
  await expect(save({ participant_token: other, group_ids: ['A'] })).rejects.toThrow('PrimaryGroupRequired');
  await expect(save({ participant_token: other, group_ids: ['A'], group_id: 'B' })).rejects.toThrow(
    'PrimaryGroupMustBeMember',
  );

  expect(await save({ participant_token, penalty_or_reward_time_seconds: 30 })).toBe('SUCCESS');
  for (const key of [{ participant_token }, { bib: '12' }, { chip: 'E12' }]) {
    expect(await call('GetParticipantInfo', key)).toMatchObject({
      name: 'Ana López',
      bib: '12',
      penalty_or_reward_time_seconds: 30,
      status: 'NOT_STARTED',
      participant_status: 'NOT_STARTED',
    });
  }
  await call('DeleteParticipantsFromList', { participants_tokens: [participant_token] });
  expect(await backend.call('GetParticipantInfo', { event_token, bib: '12' })).toBeNull();
});

test.each([
  [{ yob: 1985 }, '1985-02-28', 1985],
  [{ dob: '1984-02-29', yob: 1985 }, '1985-02-28', 1985],
  [{ dob: '1985-07-27' }, '1985-07-27', 1985],
  [{ dob: '1985-07-27', yob: 1984 }, '1985-07-27', 1985],
  [{ yob: null }, '1984-02-29', 1984],
  [{ dob: null }, null, 1984],
  [{ dob: null, yob: null }, null, null],
])('the birth year matches the birth date after a correction to %o', async (sent, dob, yob) => {
  // The birth date and the birth year in this list contradict each other.
  const listed = { name: 'Ana', bib: '1', dob: '1984-02-29', yob: 1961 };
  await importList([listed]);
  await importList([listed]);
  const { participant_token, ...birth } = await call('GetParticipantInfo', { bib: '1' });
  expect(birth).toMatchObject({ dob: '1984-02-29', yob: 1984 });

  await call('SaveParticipantInfo', { participant: { participant_token, ...sent } });
  await call('ApplyAgeGroupsToParticipants');
  expect(await call('GetParticipantInfo', { bib: '1' })).toMatchObject({ dob, yob });
});

test('a participant who takes over the bib of a non-starter can still start', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', name: 'Ana', lastname: 'Luz' }], 'gun');
  const save = (names: object) =>
    day.call('SaveParticipantInfo', { participant: { participant_token: '1', ...names } });
  const new_status = { status: 'DNS', status_reason: 'ill' };
  await day.call('ChangeParticipantsStatus', { participants_tokens: ['1'], new_status });
  await day.read('E1 F 10:30:00');
  await save({ lastname: 'Luz Mar' });
  expect(day.store.participantByBib('1')).toMatchObject(new_status);
  await save({ name: 'Tom', lastname: 'Berg' });
  expect(day.store.participantByBib('1')).toMatchObject({ status: 'FINISH', status_reason: null });
  expect(await day.results()).toEqual(['1 1 1800000']);
});

test('pages are notified when participants are added, changed or deleted', async () => {
  const news = await backend.subscribe('EventConfigurationUpdated', { event_token });
  const expectNotification = async () => expect((await news.next()).changed_fields).toEqual(['participants']);
  const participant_token = await add({ name: 'Ana', bib: '1' });
  await expectNotification();
  await importList([{ name: 'Eva', bib: '2' }]);
  await expectNotification();
  await call('SaveParticipantInfo', { participant: { participant_token, name: 'Anna' } });
  await expectNotification();
  const participants_tokens = [participant_token];
  await call('ChangeParticipantsStatus', { participants_tokens, new_status: { status: 'DNF' } });
  await expectNotification();
  await call('SwapParticipantsBibs', {
    swap_info: { participant1_bib: '1', participant2_bib: '2', mode: 'BIB' },
  });
  await expectNotification();
  await call('DeleteParticipantsFromList', { participants_tokens });
  await expectNotification();
});

test('two users can save different custom fields of the same participant', async () => {
  const participant_token = await add({ name: 'Ana', bib: '1' });
  const save = (field_name: string, value: string) =>
    call('SaveParticipantInfo', {
      participant: { participant_token, custom_fields: [{ field_name, value }] },
    });
  await save('shirt', 'XL');
  await save('bus', '7');
  await save('shirt', '');
  expect((await call('GetParticipantInfo', { bib: '1' })).custom_fields).toEqual([
    { field_name: 'shirt', value: '' },
    { field_name: 'bus', value: '7' },
  ]);
});

test('an import does not clear fields of existing participants', async () => {
  const race_token = await newRace('Ten');
  const imported = (participants: object[]) => importList(participants, race_token);
  const row = {
    name: 'Ana',
    city: 'Porto',
    group_id: 'W1',
    custom_fields: [{ field_name: 'shirt', value: 'M' }],
  };
  expect(
    await imported([
      { bib: '1', chip: 'E1', ...row },
      { bib: '2', name: 'Eva' },
      { bib: '1', name: 'Twin' },
    ]),
  ).toEqual({
    imported_new: ['1', '2'],
    updated: [],
    duplicated: ['1'],
    not_imported: [],
  });
  const news = { name: '', city: null, group_id: 'W2', custom_fields: [{ field_name: 'shirt', value: '' }] };
  expect(
    await imported([
      { bib: '1', lastname: 'López', ...news },
      { bib: '2', chip: 'E1' },
    ]),
  ).toMatchObject({
    updated: ['1'],
    not_imported: [{ bib: '2', chip: 'E1', reason: 'TAKEN_CHIP' }],
  });
  expect(await call('GetParticipantInfo', { bib: '1' })).toMatchObject({
    ...row,
    lastname: 'López',
    chip: 'E1',
    race_token,
    group_id: 'W2',
    group_ids: null,
  });
});

test('an import keeps capital letters that the operator typed', async () => {
  const known = {
    name: 'Ronald McDonald',
    club: 'Riverside AC',
    city: 'LG NORD',
    country: 'SUI',
    group_id: 'A',
  };
  const participant_token = await add({ bib: '1' });
  await call('SaveParticipantInfo', { participant: { participant_token, ...known, group_ids: ['A', 'B'] } });
  const news = {
    name: 'Ronald Mcdonald',
    lastname: '',
    club: 'Riverside Ac',
    city: 'Lg Nord',
    country: 'sui',
    group_id: 'C',
  };
  await importList([{ bib: '1', ...news }]);
  expect(await call('GetParticipantInfo', { bib: '1' })).toMatchObject({
    ...known,
    group_id: 'C',
    group_ids: ['C', 'B'],
  });
});

test('an import corrects the capital letters of names if the event has no style for names', async () => {
  const participant_data_style = { name: 'NONE', lastname: 'NONE' };
  await call('SaveEventConfiguration', { event_info: { participant_data_style } });
  await importList([{ bib: '1', name: 'JEAN', lastname: 'DuPONT', club: 'Riverside AC' }]);
  const nameAfter = async (news: object) => {
    await importList([{ bib: '1', club: 'Riverside Ac', ...news }]);
    const { name, lastname, club } = await call('GetParticipantInfo', { bib: '1' });
    return [name, lastname, club];
  };
  expect(await nameAfter({ name: 'Jean', lastname: 'DuPont' })).toEqual(['Jean', 'DuPont', 'Riverside AC']);
  expect(await nameAfter({ name: 'jean Dupont', lastname: '' })).toEqual(['jean', 'Dupont', 'Riverside AC']);
});

test('an import never assigns a chip that another participant keeps', async () => {
  const people = ['1', '2', '3', '4'].map((bib) => ({ bib, chip: `E${bib}` }));
  await importList(people);
  const chips = async () =>
    (await call('GetParticipantsPage', { offset: 0, limit: 10 })).items!.map(({ chip }) => chip);

  const exchanged = ['E2', 'E3', 'E1'].map((chip, index) => ({ bib: String(index + 1), chip }));
  expect(await importList(exchanged)).toMatchObject({ updated: ['1', '2', '3'], not_imported: [] });
  expect(await chips()).toEqual(['E2', 'E3', 'E1', 'E4']);
  // The fourth participant keeps chip E4, so the third cannot get it and keeps E1, and so on.
  const blocked = ['E3', 'E1', 'E4'].map((chip, index) => ({ bib: String(index + 1), chip }));
  const refused = [{ bib: '1' }, { bib: '2' }, { bib: '3' }];
  expect(await importList(blocked)).toMatchObject({ updated: [], not_imported: refused });
  expect(await chips()).toEqual(['E2', 'E3', 'E1', 'E4']);
});

test("a participant who gets another bib gets no data of the bib's previous owner", async () => {
  const people = ['Silva', 'Dias', 'Berg'].map((lastname, index) => ({
    ...{ bib: String(index + 1), name: 'Ana', lastname, chip: `E${index + 1}`, dob: '1990-01-01' },
    custom_fields: [{ field_name: 'shirt', value: 'M' }],
  }));
  await importList(people);
  const { participant_token } = await call('GetParticipantInfo', { bib: '1' });
  const new_status = { status: 'DNS' };
  await call('ChangeParticipantsStatus', { participants_tokens: [participant_token!], new_status });

  const listed = [
    { bib: '1', name: 'Ana', lastname: 'Diaz', chip: 'E2' },
    { bib: '2', name: 'Ana', lastname: 'Berg', chip: 'E3' },
  ];
  expect(await importList(listed)).toMatchObject({ updated: ['1', '2'], not_imported: [] });
  const { items } = await call('GetParticipantsPage', { offset: 0, limit: 10 });
  expect(items!.map(({ bib, lastname, chip }) => [bib, lastname, chip])).toEqual([
    ['1', 'Diaz', 'E2'],
    ['2', 'Berg', 'E3'],
    ['3', 'Berg', null],
  ]);
  expect(items![0]).toMatchObject({ status: 'NOT_STARTED', dob: null, custom_fields: null });
});

test("a new participant who takes over a bib also gets the bib's readings", async () => {
  const people = [
    { bib: '1', name: 'Ana', club: 'Sol', group_id: 'W2' },
    { bib: '2', name: 'Eva', individual_start_time: '10:01:00' },
  ];
  const day = await createRaceDay(backend, CLASSICAL, people, 'gun');
  const save = (participant: object) => day.call('SaveParticipantInfo', { participant });
  await save({ participant_token: '1', penalty_or_reward_time_seconds: 30 });
  const new_status = { status: 'DNS' };
  await day.call('ChangeParticipantsStatus', { participants_tokens: ['2'], new_status });
  await day.read('E1 F 10:30:00', 'E2 F 10:31:00');
  const participants = [
    { bib: '1', name: 'Bo' },
    { bib: '2', name: 'Cy' },
  ];
  await day.call('NewParticipantsFromList', { participants });
  expect(await day.results()).toEqual(['1 1 1200000', '2 2 1800000']);
  const { penalty_or_reward_time_seconds, club } = day.store.participantByBib('1')!;
  expect([penalty_or_reward_time_seconds, club]).toEqual([30, undefined]);
});

test.each([
  ['9', ['9', 'W-09']],
  ['w09', ['W-09']],
  ['x9', []],
])('a kiosk search for "%s" finds the bibs %j', async (bib, found) => {
  for (const stored of ['W-09', '9', '90']) await add({ name: 'Ana', bib: stored });
  expect((await call('GetKioskParticipants', { bib })).map((each) => each.bib)).toEqual(found);
});

test('the participants page returns only participants who match the filter', async () => {
  const [ten, five] = [await newRace('Ten'), await newRace('Five')];
  await add({
    name: 'Ana',
    bib: '10',
    gender: 'F',
    race_token: ten,
    group_id: 'W1',
    group_ids: ['W1', 'Club'],
  });
  await add({ name: 'Rui', bib: '9', gender: 'M', race_token: ten, team: 'Sul' });
  await add({ name: 'Eva', lastname: 'Dias', bib: '100', gender: 'x', race_token: five, age_group: 'F20' });

  const bibs = async (variables: object) =>
    (await call('GetParticipantsPage', { offset: 0, limit: 100, ...variables })).items!.map(({ bib }) => bib);
  const filtered = (match_any: boolean, ...items: [string, string, string?][]) =>
    bibs({
      column_filter: {
        match_any,
        items: items.map(([field, operator, value]) => ({ field, operator, values: value ? [value] : [] })),
      },
    });
  expect(await filtered(false, ['group_id', 'equals', 'club'])).toEqual(['10']);
  expect(await filtered(false, ['group_id', 'doesNotEqual', 'club'], ['team', 'isEmpty'])).toEqual(['100']);
  expect(await filtered(true, ['team', 'contains', 'SU'], ['age_group', 'startsWith', 'f'])).toEqual([
    '9',
    '100',
  ]);
  expect(await bibs({})).toEqual(['9', '10', '100']);
  expect(await bibs({ race_token: ten })).toEqual(['9', '10']);
  expect(await bibs({ search: 'dias EVA' })).toEqual(['100']);
  expect(await bibs({ status: 'DID_NOT' })).toEqual([]);
  expect(await bibs({ demographics_mode: 'gender', demographics_value: 'UNKNOWN' })).toEqual(['100']);
  expect(await bibs({ demographics_mode: 'group', demographics_value: '__NO_GROUP__' })).toEqual([
    '9',
    '100',
  ]);
  expect(await call('GetParticipantsPage', { offset: 1, limit: 1 })).toMatchObject({
    total_count: 3,
    offset: 1,
    limit: 1,
    items: [{ bib: '10' }],
  });

  const filter = [{ field_name: 'race_token', value: ten }];
  expect((await call('GetParticipantsList', { filter })).length).toBe(2);
  expect(await call('GetParticipantsRegistrationSummary', { filter })).toEqual({
    total_participants: [{ value: 'TOTAL', count: 2 }],
    status_summary: [{ value: 'NOT_STARTED', count: 2 }],
    time_adjustments_summary: [],
    genders_summary: [
      { value: 'F', count: 1 },
      { value: 'M', count: 1 },
    ],
    age_groups_summary: [{ value: '__NO_AGE_GROUP__', count: 2 }],
    groups_summary: [
      { value: 'W1', count: 1 },
      { value: 'Club', count: 1 },
      { value: '__NO_GROUP__', count: 1 },
    ],
    teams_summary: [{ value: 'Sul', count: 1 }],
    clubs_summary: [],
    races_summary: [
      { value: ten, count: 2 },
      { value: 'Ten', count: 2 },
    ],
  });
});

test('returns a complete list of thousands of participants', async () => {
  const participants = Array.from({ length: 2345 }, (_, index) => ({
    participant_token: `P${index}`,
    bib: String(index + 1),
    name: index % 2 ? 'Łucja "Lu"' : null,
  }));
  backend.backend.database.openEvent(event_token)!.save({ put: { participants } });
  const list = await call('GetParticipantsList');
  expect(list).toHaveLength(participants.length);
  expect(list).toMatchObject(participants);
  expect(list.at(-1)).toHaveProperty('email', null);
});

test("applies the event's casing style to all participants", async () => {
  await add({ name: 'Ana', bib: '1', city: 'Porto' });
  await add({ name: 'EVA', bib: '2' });
  await call('SaveEventConfiguration', { event_info: { participant_data_style: { name: 'UPPERCASE' } } });
  const answer = JSON.parse(await call('ApplyParticipantDataStyleToParticipants'));
  expect(answer).toEqual({ updated: 2, unchanged: 0 });
  expect(await call('GetParticipantInfo', { bib: '1' })).toMatchObject({ name: 'ANA', city: 'Porto' });

  await call('NewCustomField', { field_name: ' Shirt size ' });
  await expect(call('NewCustomField', { field_name: 'shirt SIZE' })).rejects.toThrow('already exists');
  expect(await call('GetCustomFieldsList')).toEqual(['Shirt size']);
  await call('DeleteCustomField', { field_name: 'Shirt size' });
  expect(await call('GetCustomFieldsList')).toEqual([]);
});
