import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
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

async function newCheckpoint(name: string): Promise<string> {
  await call('NewCheckpoint', { checkpoint: { name } });
  return (await call('GetCheckpointsList')).at(-1)!.checkpoint_token!;
}

async function newRace(name = 'Ten', fields: object = {}): Promise<string> {
  const [start, finish] = [await newCheckpoint('Start'), await newCheckpoint('Finish')];
  const checkpoints = [
    { checkpoint_token: start, checkpoint_type: 'START', lap_id: 0 },
    { checkpoint_token: finish, checkpoint_type: 'FINISH', lap_id: 9999 },
  ];
  await call('NewRace', { race: { name, timing_format: 'CLASSICAL', checkpoints, ...fields } });
  return (await call('GetRacesList')).at(-1)!.race_token!;
}

type End = [name: string, lap: number];
const endOf = (text: string): End => {
  const [, name = '', lap] = /^(\D+)(\d+)$/.exec(text) ?? [];
  return [name, Number(lap)];
};

test('saving event settings changes only the fields that were sent', async () => {
  const save = (event_info: object) => call('SaveEventConfiguration', { event_info });
  await save({ location: 'Porto', season_date: '2025-12-31', notifications: { valid_passings: true } });
  expect(await save({ status: 'PUBLISHED', location: null })).toBe('SUCCESS');
  expect(await save({ status: 'DRAFT' })).toBe('SUCCESS');
  await expect(save({ name: ' ' })).rejects.toThrow('Event name is required');

  await backend.restart();
  expect(await call('GetEventConfiguration')).toMatchObject({
    name: 'Spring run',
    status: 'PUBLISHED',
    location: null,
    season_date: '2025-12-31',
    notifications: { valid_passings: true, orphan_passings: true, bounced_passings: false },
    publication_auto_update: { enabled: false, participants: true, results: true, progress: false },
  });
});

test('notifies pages of the changed settings', async () => {
  const changes = await backend.subscribe('EventConfigurationUpdated', { event_token });
  const race_token = await newRace();
  const races = await backend.subscribe('RaceUpdated', { event_token });

  await call('SaveRace', { race_token, race: { start_timestamp: '2025-06-01T10:00:00.000Z' } });
  const change = await changes.next(
    ({ changed_fields }) => changed_fields!.length === 1 && !changed_fields![0]!.startsWith('checkpoints'),
  );
  expect(change).toMatchObject({ changed_fields: [`races.${race_token}`], structural: true });
  expect(
    await changes.next((each) => each.changed_fields![0] === `races.${race_token}.start_timestamp`),
  ).toMatchObject({
    event_token,
    notification: 'event_configuration_updated',
    affected_race_tokens: [race_token],
    structural: true,
  });
  const isStarted = ({ start_timestamp }: { start_timestamp?: string | null }) =>
    start_timestamp === '2025-06-01T10:00:00.000';
  expect(await races.next(isStarted)).toMatchObject({ race_token });

  // A page may read the settings just before a change, and subscribe just after it.
  const late = await backend.subscribe('RaceUpdated', { event_token });
  expect(await late.next(isStarted)).toMatchObject({ race_token });
  expect(late.received.map((race) => race.race_token)).not.toContain(race_token);
});

test('saving a race changes only the fields that were sent', async () => {
  const race_token = await newRace();
  const race = { default_location: 'Porto', default_center: { latitude: 41.1, longitude: -8.6 } };
  await call('SaveRace', { race_token, race: { course: { source_type: 'GPX', distance_meters: 10_000 } } });
  await call('SaveRace', { race_token, race: { course: race } });

  const stored = await call('GetRaceInfo', { race_token });
  expect(stored).toMatchObject({ name: 'Ten', process_passings: false, start_timestamp: null });
  expect(stored.course).toMatchObject({ ...race, source_type: 'GPX', distance_meters: 10_000 });
  expect(stored.checkpoints!.every((entry) => entry.race_checkpoint_id)).toBe(true);

  const definition = { name: 'Ten', timing_format: 'CLASSICAL' };
  expect(await call('SaveRace', { race_token, race: definition })).toBe('NothingToSave');
  expect(await call('SaveRace', { race_token, race: { process_passings: false } })).toBe('SUCCESS');
  const [all, ...races] = await call('GetRacesList', { include_all: true });
  expect([all!.race_token, races.length]).toEqual(['all', 1]);
});

test('creates a race together with its segments, or nothing if a segment is invalid', async () => {
  const generated = call('NewRace', { race: { name: 'Ten' }, generate_segments: true });
  await expect(generated).rejects.toThrow('CloudOnly');
  const finish = await newCheckpoint('Finish');
  const race = {
    name: 'Ten',
    checkpoints: [{ checkpoint_token: finish, checkpoint_type: 'FINISH', lap_id: 9999 }],
  };
  const segment = {
    name: 'Gun',
    checkpoint_from: 'GUNSHOT',
    checkpoint_to: finish,
    race_order_segment: true,
  };
  await expect(call('NewRaceWithSegments', { race, segments: [segment, segment] })).rejects.toThrow(
    'race order',
  );
  expect(await call('GetRacesList')).toEqual([]);

  await call('NewRaceWithSegments', { race, segments: [{ ...segment, client_segment_id: 'a' }] });
  const [{ race_token }] = (await call('GetRacesList')) as [{ race_token: string }];
  expect(await call('GetSegmentsByRaceList', { race_token })).toMatchObject([{ ...segment, race_token }]);
  await expect(call('NewSegment', { segment: { ...segment, race_token } })).rejects.toThrow('race order');
  const [{ segment_token }] = (await call('GetSegmentsList')) as [{ segment_token: string }];
  expect(await call('SaveSegment', { segment_token, segment: { name: 'Gun time' } })).toBe('SUCCESS');

  await call('DeleteRace', { race_token });
  expect([await call('GetRacesList'), await call('GetSegmentsList')]).toEqual([[], []]);
});

test('updates the start and end of segments when the course changes', async () => {
  const tokens: Record<string, string> = { GUNSHOT: 'GUNSHOT' };
  for (const name of ['S', 'A', 'B', 'M', 'F', 'G']) tokens[name] = await newCheckpoint(name);
  /** The first checkpoint starts the race and the last one ends it. */
  const course = (passes: string) =>
    passes.split(' ').map((pass, index, { length }) => ({
      checkpoint_token: tokens[pass],
      checkpoint_type: index === 0 ? 'START' : index === length - 1 ? 'FINISH' : 'INTERMEDIATE',
      lap_id: index === length - 1 ? 9999 : index,
    }));
  const cases = [
    ['S A F', 'S A G', ['S0-F9999', 'GUNSHOT0-A1'], ['S0-G9999', 'GUNSHOT0-A1']],
    ['S A F', 'G A F', ['S0-F9999', 'S0-A1'], ['G0-F9999', 'G0-A1']],
    ['S A B F', 'S M A B F', ['A1-B2', 'B2-F9999'], ['A2-B3', 'B3-F9999']],
    ['S A B F', 'S A B', ['A1-B2', 'B2-F9999'], ['A1-B9999', 'B2-F9999']],
    // If one of two passes is removed, the segment keeps its lap number, because it is unclear which pass was removed.
    ['S M M F', 'S A M M F', ['M1-M2', 'GUNSHOT0-M2'], ['M2-M3', 'GUNSHOT0-M3']],
    ['S M A M F', 'S A M F', ['M1-M3', 'A2-F9999'], ['M1-M3', 'A1-F9999']],
    ['S A F', 'S B F', ['S0-A1'], ['S0-A1']],
  ] as const;

  const nameOf = (token?: string | null) => Object.keys(tokens).find((name) => tokens[name] === token);
  const races: string[] = [];
  for (const [before, after, ends] of cases) {
    const segments = ends.map((text, index) => {
      const [[from, lap_from], [to, lap_to]] = text.split('-').map(endOf) as [End, End];
      const name = `Part ${index}`;
      return { name, checkpoint_from: tokens[from], lap_from, checkpoint_to: tokens[to], lap_to };
    });
    await call('NewRaceWithSegments', { race: { name: before, checkpoints: course(before) }, segments });
    const race_token = (await call('GetRacesList')).at(-1)!.race_token!;
    await call('SaveRace', { race_token, race: { checkpoints: course(after) } });
    races.push(race_token);
  }
  // The races share checkpoints, so each change could affect the segments of other races.
  const segments = await call('GetSegmentsList');
  const results = races.map((race_token) =>
    segments
      .filter((each) => each.race_token === race_token)
      .map(
        (each) =>
          `${nameOf(each.checkpoint_from)}${each.lap_from}-${nameOf(each.checkpoint_to)}${each.lap_to}`,
      ),
  );
  expect(results).toEqual(cases.map(([, , , expected]) => expected));
});

test('deleting a checkpoint removes it from its devices', async () => {
  const checkpoint_token = await newCheckpoint('Spare');
  const device = { device_name: 'Backup', device_interface: 'FILE', checkpoints: [checkpoint_token] };
  await call('AddFileDevice', { device_token: 'bkp', device });
  expect(await call('DeleteCheckpoint', { checkpoint_token })).toBe('SUCCESS');
  expect(await call('GetEventDevicesList')).toMatchObject([{ device_token: 'bkp', checkpoints: [] }]);
});

test('a checkpoint in use cannot be deleted', async () => {
  const race_token = await newRace();
  const { checkpoints } = await call('GetRaceInfo', { race_token });
  const [start] = checkpoints as [{ checkpoint_token: string; race_checkpoint_id: string }];
  const { checkpoint_token, race_checkpoint_id } = start;
  await expect(call('DeleteCheckpoint', { checkpoint_token })).rejects.toThrow(
    'The race "Ten" uses this checkpoint.',
  );
  expect(await call('SaveCheckpoint', { checkpoint_token, checkpoint: { name: 'Start' } })).toBe(
    'NothingToSave',
  );

  await call('SaveRaceCourse', {
    race_token,
    course: { distance_meters: 0 },
    checkpoint_placements: [{ race_checkpoint_id, checkpoint_token, route_point_index: 7 }],
    checkpoint_positions: [{ checkpoint_token, latitude: 41, longitude: -8 }],
  });
  const placed = await call('GetRaceInfo', { race_token });
  expect(placed.checkpoints!.map((entry) => entry.placement?.route_point_index)).toEqual([7, undefined]);
  expect(await call('GetCheckpointsRacesAssignationDetailed')).toMatchObject([
    { latitude: 41, process_passings: true, races: [{ race_token, lap_id: 0, checkpoint_type: 'START' }] },
    { latitude: null, races: [{ lap_id: 9999 }] },
  ]);
});

test('settings that renumber the laps cannot be changed after the checkered flag', async () => {
  const day = await createRaceDay(
    backend,
    { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
    [{ bib: '1' }],
  );
  const changes = [true, false].flatMap((value) => [
    () => day.control('SaveRace', { race: { initial_finish_crossing: value } }),
    () =>
      day.call('SaveParticipantInfo', {
        participant: { participant_token: '1', tt_initial_section_missing: value },
      }),
  ]);
  await day.read('E1 G 10:10:00');
  for (const change of changes) expect(await change()).toBe('SUCCESS');
  await day.read('E1 G 10:20:00');
  for (const change of changes.slice(0, 2))
    await expect(change()).rejects.toThrow('ExistingCheckeredReviewRequired');
});

test('a group cannot be deleted while it has members', async () => {
  await call('NewGroup', { group: { label: 'W2', time_difference: -600, is_rankable: false } });
  await expect(call('NewGroup', { group: { label: 'W2' } })).rejects.toThrow('already exists');
  await call('SaveGroup', {
    group_label: 'W2',
    group: { time_difference: 30, ranking_exclusions: ['OVERALL'] },
  });
  expect(await call('GetGroupsList')).toEqual([
    { label: 'W2', time_difference: 30, ranking_exclusions: ['OVERALL'], is_rankable: false },
  ]);
  await call('NewParticipant', { participant: { name: 'Ana', bib: '1', group_id: 'W2', group_ids: ['W2'] } });
  await expect(call('DeleteGroups', { group_labels: ['W2'] })).rejects.toThrow(
    'GroupMembershipsMustBeRemovedBeforeDeletion',
  );
});

test('imported participants get the existing spelling of their group', async () => {
  const storedEarlier = [
    { bib: '1', group_id: 'w2', group_ids: ['w2 ', 'W2', 'Club'] },
    { bib: '2', group_id: 'wave3' },
  ];
  const day = await createRaceDay(backend, CLASSICAL, storedEarlier, 'gun');
  await day.read('E1 F 10:30:00', 'E2 F 10:30:00');
  await day.call('NewGroup', { group: { label: 'Wave 3', time_difference: 600 } });
  await expect(day.call('NewGroup', { group: { label: 'WAVE 3' } })).rejects.toThrow('"Wave 3" already');

  const participants = [
    { bib: '3', chip: 'E3', group_id: ' WAVE  3', age_group: 'm40' },
    { bib: '4', chip: 'E4', group_id: 'CLUB', age_group: 'M 40' },
  ];
  await day.control('NewParticipantsFromList', { participants });
  const groups = () =>
    [...day.store.participants.values()].map(({ group_id, group_ids, age_group }) =>
      [group_id, group_ids ?? [], age_group ?? []].flat().join(),
    );
  expect(groups()).toEqual(['W2,W2,Club', 'Wave 3', 'Wave 3,m40', 'Club,m40']);
  await day.call('NewAgeGroup', { age_group: { code: 'M40' } });
  await expect(day.call('NewAgeGroup', { age_group: { code: 'm40' } })).rejects.toThrow('"M40" already');
  expect(groups().slice(2)).toEqual(['Wave 3,M40', 'Club,M40']);
  expect(await day.results()).toEqual(['1 1 1200000', '2 2 2400000']);
});

test('assigns age groups by age and gender', async () => {
  const women = { label: 'Women', gender: 'F', min_age: 20, max_age: 39 };
  await call('NewAgeGroup', { age_group: { code: 'OLD', label: 'Old', min_age: 0, max_age: 99 } });
  const list = [
    { ...women, code: 'F20' },
    { ...women, code: 'F30', min_age: 35 },
    { label: 'Men', code: 'M20', gender: 'M', min_age: 20, max_age: 99 },
  ];
  expect(await backend.call('NewAgeGroupsFromList', { event_token, age_groups: list })).toBe(0);
  expect((await call('GetAgeGroupsList'))[0]).toMatchObject({
    code: 'F20',
    min_dob: '1985-06-02',
    max_dob: '2005-06-01',
  });

  const people: [string, object][] = [
    ['assigned', { gender: 'F', dob: '2005-06-01' }],
    ['too young', { gender: 'F', dob: '2005-06-02' }],
    ['two groups', { gender: 'F', dob: '1988-01-01' }],
    ['gender unknown', { gender: '?', dob: '1988-01-01' }],
    ['no birth date', { gender: 'M' }],
    ['year of birth only', { gender: 'M', yob: 1990 }],
  ];
  for (const [index, [name, fields]] of people.entries()) {
    await call('NewParticipant', { participant: { name, bib: String(index), ...fields } });
  }
  const report = JSON.parse(await call('ApplyAgeGroupsToParticipants'));
  expect(report.summary).toMatchObject({
    participants_scanned: 6,
    assigned: 2,
    changed: 2,
    no_age_group_available: 1,
    duplicity: 1,
    insufficient_info: 2,
    age_group_counts: { F20: 1, M20: 1 },
  });
  expect(report.insufficient_info.map((entry: { reason_code: string }) => entry.reason_code)).toEqual([
    'UNMAPPED_GENDER',
    'MISSING_DOB',
  ]);
  expect((await call('GetParticipantInfo', { bib: '0' })).age_group).toBe('F20');
});

test('a new event date or gender mapping keeps age groups that were set by hand', async () => {
  const ages = { gender: 'ALL', age_reference: 'EVENT_START_DATE' };
  const age_groups = [
    { ...ages, code: 'U40', min_age: 0, max_age: 39 },
    { ...ages, code: 'M40', min_age: 40, max_age: 99 },
    { ...ages, code: 'GUESTS', min_age: null },
  ];
  await call('NewAgeGroupsFromList', { age_groups });
  const dob = '1986-06-02';
  for (const [bib, age_group] of ['U40', 'GUESTS', null].entries()) {
    await call('NewParticipant', { participant: { name: 'Ana', bib: String(bib), dob, age_group } });
  }
  const groupsIn = (event: string) =>
    [...backend.backend.database.openEvent(event)!.participants.values()].map(({ age_group }) => age_group);

  const { event: copy } = (await backend.backend.archives.add(
    'copy',
    {
      ...{ event_token, name: 'Next year', options: { include_participants: true } },
      settings: { start_date: '2026-06-07' },
    },
    { company_api_token: 'C', status: 'DRAFT' },
  ))!;
  expect(groupsIn(copy.event_token)).toEqual(['M40', 'GUESTS', null]);
  await call('SaveEventConfiguration', { event_info: { start_date: '2026-06-01' } });
  expect(groupsIn(event_token)).toEqual(['U40', 'GUESTS', null]);
  await call('SaveEventConfiguration', { event_info: { start_date: '2026-06-02' } });
  expect(groupsIn(event_token)).toEqual(['M40', 'GUESTS', null]);

  const mapAs = (value_for_male: string, value_for_female: string) =>
    call('SaveEventConfiguration', { event_info: { gender_mapping: { value_for_male, value_for_female } } });
  await mapAs('H,M', 'F');
  await call('NewAgeGroupsFromList', {
    age_groups: ['F', 'M'].map((gender) => ({
      ...ages,
      gender,
      code: `${gender}30`,
      min_age: 30,
      max_age: 39,
    })),
  });
  for (const [bib, age_group] of ['M30', 'GUESTS'].entries()) {
    const participant = { name: 'Eva', bib: `1${bib}`, gender: 'M', dob: '1990-01-01', age_group };
    await call('NewParticipant', { participant });
  }
  await mapAs('H', 'M');
  expect(groupsIn(event_token).slice(3)).toEqual(['F30', 'GUESTS']);
});

test('all events of a company share the same age group lists', async () => {
  const company = { company_api_token: 'COMPANY1' };
  const age_groups_group = {
    group_code: 'x',
    group_label: 'Club',
    age_groups: [{ code: 'F20', min_age: 20 }],
  };
  await backend.call('NewCompanyAgeGroupsGroup', { ...company, age_groups_group });
  await expect(backend.call('NewCompanyAgeGroupsGroup', { ...company, age_groups_group })).rejects.toThrow(
    'already',
  );
  expect(await backend.call('GetCompanyAgeGroupsGroupsList', company)).toMatchObject([age_groups_group]);
  await backend.call('DeleteCompanyAgeGroupsGroup', { ...company, group_label: 'Club' });
  expect(await backend.call('GetCompanyAgeGroupsGroupsList', company)).toEqual([]);
});

test('saving a screen overwrites the stored screen that has the same token', async () => {
  const screen = {
    screen_token: 'S1',
    screen_type: 'podiums',
    race_tokens: ['R1'],
    top_limit: 3,
    access_code: '1234',
  };
  expect(await call('NewEventScreen', { screen })).toMatchObject(screen);
  await call('NewEventScreen', { screen: { ...screen, cloud_enabled: true, top_limit: null } });
  const expected = { ...screen, cloud_enabled: true, top_limit: null };
  expect(await backend.call('GetEventScreens', { event_token }, { idToken: '' })).toMatchObject([expected]);
  await call('DeleteEventScreen', { screen_token: 'S1' });
  expect(await call('GetEventScreens')).toEqual([]);
});

test('deleting a race also deletes the screens that showed only this race', async () => {
  for (const name of ['Stays', 'Goes']) await call('NewRace', { race: { name } });
  const races = (await call('GetRacesList')) as { race_token: string }[];
  const [stays, goes] = races.map(({ race_token }) => race_token);
  const podium = (race_token?: string) => ({ race_token, podium_type: 'overall' });
  const point = (race_token?: string) => ({ race_token, checkpoint_token: 'F' });
  const screens = {
    all: { race_tokens: [] },
    other: { race_tokens: [stays] },
    both: {
      race_tokens: [goes, stays],
      podium_types: [podium(goes), podium(stays)],
      checkpoint_tokens: [point(stays), point(goes)],
    },
    own: { race_tokens: [goes] },
    'own podium': { race_tokens: [goes, stays], podium_types: [podium(goes)] },
  };
  for (const [screen_token, screen] of Object.entries(screens))
    await call('NewEventScreen', { screen: { screen_token, ...screen } });

  await call('DeleteRace', { race_token: goes });
  expect(await call('GetEventScreens')).toMatchObject([
    { screen_token: 'all', race_tokens: [] },
    { screen_token: 'other', race_tokens: [stays] },
    {
      screen_token: 'both',
      race_tokens: [stays],
      podium_types: [podium(stays)],
      checkpoint_tokens: [point(stays)],
    },
  ]);
});

test("keeps the readings of an imported file when the file's device is removed", async () => {
  const checkpoint = await newCheckpoint('Finish');
  const device = {
    device_name: 'Backup',
    device_interface: 'FILE',
    bounce_time: 10,
    checkpoints: [checkpoint],
  };
  await call('AddFileDevice', { device_token: 'bkp1', device });
  const passings = ['10:00:05', '10:00:01'].map((time) => ({
    chip: 'E1',
    timestamp: `2025-06-01T${time}Z`,
    device_token: 'bkp1',
  }));
  await call('AddPassingsFromListV2', { passings });
  const statistics = () => call('GetDevicesPassingsStatisticsByEvent');
  await expect.poll(statistics).toMatchObject([
    {
      device_token: 'bkp1',
      device_name: 'Backup',
      total_passings: 2,
      last_passing_timestamp: '2025-06-01T10:00:05.000',
    },
  ]);
  await call('RemoveFileDevice', { device_token: 'bkp1' });
  expect([await call('GetEventDevicesList'), (await statistics()).length]).toEqual([[], 1]);
});
