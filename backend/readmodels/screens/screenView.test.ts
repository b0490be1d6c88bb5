import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { EventScreen } from '../../../renderer/domain/generated/records';
import { findPacked } from '../../../renderer/domain/results/packedRecords';
import type {
  CheckpointInfoView,
  LastArrivalsView,
  PodiumsView,
  RaceCheckEntry,
  RaceCheckView,
  ScreenRanking,
  ShowcaseView,
} from '../../../renderer/domain/results/screenViews';
import { EventReader } from '../../storage/eventReader';
import { at, CLASSICAL, createRaceDay, LAPS, type RaceDayArguments } from '../../testing/raceDay';
import { startTestBackend, type TestBackend } from '../../testing/testBackend';
import * as asking from '../requestScreenView';
import * as arrivalViews from './arrivalViews';

let backend: TestBackend;
beforeAll(async () => void (backend = await startTestBackend()));
afterAll(() => backend.stop());

const PRIVATE = { email: 'ana@example.org', telephone: '600123123', dob: '1980-02-03' };
const FIELD = [
  { bib: '1', name: 'Ana', lastname: 'Sá', gender: 'F', age_group: 'F40', club: 'Porto', ...PRIVATE },
  { bib: '2', name: 'Bo', gender: 'M', age_group: 'M40' },
  { bib: '3', name: 'Cy', gender: 'M', age_group: 'M40' },
  { bib: '4', name: 'Di', gender: 'M', age_group: 'M40' },
  { bib: '5', name: 'Ed', gender: 'M', age_group: 'M40' },
  { bib: '6', name: 'Flo', gender: 'F' },
];
const FINISHES = ['E2 F 10:30:00', 'E3 F 10:31:00', 'E4 F 10:31:00', 'E1 F 10:32:05', 'E5 F 10:40:00'];

async function openDay(...raceDay: RaceDayArguments) {
  const day = await createRaceDay(backend, ...raceDay);
  async function textOf(screen: EventScreen): Promise<string> {
    await day.call('NewEventScreen', { screen: { screen_token: 'scr', ...screen } });
    return backend.call('GetScreenView', { event_token: day.event_token, screen_token: 'scr' });
  }
  const viewOf = async <View>(screen: EventScreen) =>
    (JSON.parse(await textOf(screen)) as { view: View }).view;
  return { ...day, textOf, viewOf };
}

async function finishedDay(race = {}) {
  const day = await openDay({ ...CLASSICAL, ...race }, FIELD);
  await day.read(...FINISHES);
  return day;
}

const entriesOf = ({ packed_entries = [] }: RaceCheckView) =>
  packed_entries.flatMap((race) => findPacked<RaceCheckEntry, 'bib'>(race, 'bib', () => true));

const lines = (rows: ScreenRanking[] = []) =>
  rows.map((row) => `${row.place} ${row.name} ${row.time} ${row.gap}`);
const epoch = (time: string) => new Date(at(time)).getTime();

test('lists the last arrivals from newest to oldest', async () => {
  const day = await finishedDay();
  const [race] = (await day.viewOf<LastArrivalsView>({ screen_type: 'last-arrivals' })).races!;
  expect(race).toMatchObject({ label: 'Race', start_timestamp: epoch('10:00:00'), segment_label: 'chip' });
  expect(lines([race!.winner!, ...race!.arrivals!.slice(0, 2)])).toEqual([
    '1 Bo 30:00 —',
    '5 Ed 40:00 +10:00',
    '4 Ana Sá 32:05 +2:05',
  ]);
  expect(race!.arrivals![1]).toMatchObject({ team: 'Porto', category: 'F40', timestamp: epoch('10:32:05') });

  await day.control('ResetRace');
  const after = await day.viewOf<LastArrivalsView>({ screen_type: 'an-unknown-type' });
  expect(after.races).toMatchObject([{ winner: null, arrivals: [] }]);
});

const FIRST_MEN = ['1 Bo 30:00 —', '2 Cy 31:00 +1:00', '2 Di 31:00 +1:00'];
const WITH_WINNERS = { F40: ['1 Ana Sá 32:05 —'], M40: FIRST_MEN };

test.each([
  ['overall', [true, true], { Overall: FIRST_MEN }],
  ['age-groups', [true, true], { M40: ['1 Ed 40:00 —'] }],
  ['age-groups', [false, true], WITH_WINNERS],
  ['age-groups', [true, false], WITH_WINNERS],
])(
  '%s podiums exclude winners only if both the screen and the race are set to exclude them: %j',
  async (podium_type, excluded, expected) => {
    const [exclude_winners, byRace] = excluded;
    const day = await finishedDay({ exclude_winners: byRace });
    const podium_types = [
      { race_token: 'R', podium_type },
      { race_token: 'deleted', podium_type },
    ];
    const view = await day.viewOf<PodiumsView>({
      screen_type: 'podiums',
      podium_types,
      top_limit: 3,
      exclude_winners,
    });
    expect(view.selections).toMatchObject([{ key: `R:${podium_type}` }]);
    const groups = view.selections![0]!.groups!;
    expect(Object.fromEntries(groups.map((group) => [group.label, lines(group.rankings)]))).toEqual(expected);
  },
);

test('the showcase shows a podium for each gender', async () => {
  const view = await (await finishedDay()).viewOf<ShowcaseView>({ screen_type: 'event-showcase' });
  expect(view.arrivals![0]).toMatchObject({ raceToken: 'R', name: 'Ed' });
  expect(lines(view.podiums!.R!.female)).toEqual(['1 Ana Sá 32:05 —']);
  expect(view.podiums!.R!.male).toHaveLength(3);
});

test('screens show the number of laps next to the time in a laps race', async () => {
  const day = await openDay(LAPS, FIELD);
  await day.read('E1 G 10:05:00', 'E2 G 10:06:00', 'E1 G 10:10:00');
  const finishers = ['1', '2'].map((bib) => ({ ...day.store.participants.get(bib)!, status: 'FINISH' }));
  day.store.save({ put: { participants: finishers } });
  const lapsOf = (rows: ScreenRanking[] = []) =>
    rows.map(({ name, laps, time }) => `${name} ${laps} ${time}`);
  const [ana, bo] = ['Ana Sá 2 laps 10:00', 'Bo 1 lap 6:00'];

  const { races } = await day.viewOf<LastArrivalsView>({ screen_type: 'last-arrivals' });
  expect(lapsOf([races![0]!.winner!, ...races![0]!.arrivals!])).toEqual([ana, ana, bo]);
  const { podiums } = await day.viewOf<ShowcaseView>({ screen_type: 'event-showcase' });
  expect([lapsOf(podiums!.R!.female), lapsOf(podiums!.R!.male)]).toEqual([[ana], [bo]]);
});

test('a checkpoint screen lists valid passings with their lap numbers', async () => {
  const day = await openDay(LAPS, FIELD);
  await day.read('E1 G 10:05:00', 'E1 G 10:05:20', 'E2 G 10:06:00', 'E1 X 10:07:00', 'E1 G 10:10:00');
  const checkpoint_tokens = [{ race_token: 'R', checkpoint_token: 'G' }];
  const view = await day.viewOf<CheckpointInfoView>({ screen_type: 'checkpoint-info', checkpoint_tokens });
  expect(view.selections![0]!.rows!.map((row) => `${row.bib} ${row.lap} ${row.time} ${row.clock}`)).toEqual([
    '1 2 10:00 10:10:00',
    '2 1 6:00 10:06:00',
    '1 1 5:00 10:05:00',
  ]);
});

test('the kiosk shows official results only for finishers', async () => {
  const day = await finishedDay();
  const [disqualified, punished] = ['2', '3'].map((bib) => day.store.participants.get(bib)!);
  day.store.save({
    put: {
      participants: [
        { ...disqualified!, status: 'DSQ' },
        { ...punished!, penalty_or_reward_time_seconds: 120 },
      ],
    },
  });
  await day.read('E6 S 10:01:00');
  const entries = entriesOf(await day.viewOf({ screen_type: 'race-check' }));
  const entry = (bib: string) => entries.find((each) => each.bib === bib)!;
  const resultOf = (bib: string) => {
    const { participant_status, race_time_millis, official_time_millis, segments } = entry(bib);
    const tiles = segments?.map(({ name, race_order_segment, segment_time_millis, segment_rank }) =>
      [name, race_order_segment && 'official', segment_time_millis, segment_rank].filter(Boolean).join(' '),
    );
    return [participant_status, race_time_millis, official_time_millis, tiles];
  };
  expect(entry('1')).toMatchObject({
    official_segment_name: 'chip',
    race_date: '2025-06-01',
    rankings: { global_rank: 2, gender_rank: 1 },
  });
  expect(resultOf('3')).toEqual([
    'FINISH',
    1_980_000,
    1_980_000,
    ['gun 1860000 1', 'chip official 1980000 3'],
  ]);
  expect(resultOf('2')).toEqual(['DSQ', undefined, undefined, []]);
  expect(resultOf('6')).toEqual(['IN_RACE', undefined, undefined, ['gun']]);
});

test('the kiosk shows the status of participants in a laps race until they have a result', async () => {
  const day = await openDay(LAPS, FIELD);
  await day.read('E1 G 10:05:00', 'E2 G 10:06:00');
  day.store.save({ put: { participants: [{ ...day.store.participants.get('2')!, status: 'FINISH' }] } });
  const entries = entriesOf(await day.viewOf({ screen_type: 'race-check' }));
  expect(entries.slice(0, 2)).toMatchObject([
    { participant_status: 'IN_RACE' },
    { race_time_millis: 360_000 },
  ]);
  expect(entries[0]!.race_time_millis).toBeUndefined();
});

test('displays receive the view of a large race in compressed form', async () => {
  const name = `"${'🏃'.repeat(100)}`;
  const day = await openDay(
    CLASSICAL,
    Array.from({ length: 2000 }, (_, index) => ({ bib: String(index + 1), name: `${name}${index}` })),
  );
  const entries = entriesOf(await day.viewOf({ screen_type: 'race-check' }));
  expect(entries.filter((entry) => entry.name === `${name}${Number(entry.bib) - 1}`)).toHaveLength(2000);

  const query = `{ getScreenView(event_token: "${day.event_token}", screen_token: "scr") }`;
  const answer = await fetch(`http://localhost:${backend.backend.port}/graphql`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'Accept-Encoding': 'gzip, deflate' },
    body: JSON.stringify({ query }),
  });
  expect(answer.headers.get('Content-Encoding')).toBe('gzip');
  const getScreenView = await day.textOf({ screen_type: 'race-check' });
  expect(await answer.json()).toEqual({ data: { getScreenView } });
});

test.each(['last-arrivals', 'podiums', 'checkpoint-info', 'event-showcase', 'race-check'])(
  'the view of a %s screen contains no private data',
  async (screen_type) => {
    const text = await (
      await finishedDay()
    ).textOf({
      screen_type,
      access_code: 'secret-code',
      podium_types: [{ race_token: 'R', podium_type: 'gender' }],
      checkpoint_tokens: [{ race_token: 'R', checkpoint_token: 'F' }],
    });
    expect(text).toContain('Ana');
    for (const secret of [...Object.values(PRIVATE), 'secret-code', 'COMPANY1'])
      expect(text).not.toContain(secret);
  },
);

test('the showcase shows a podium for each gender, even if the event defines no gender values', async () => {
  const day = await finishedDay();
  await day.call('SaveEventConfiguration', {
    event_info: { gender_mapping: { value_for_male: '', value_for_female: '' } },
  });
  const { podiums } = await day.viewOf<ShowcaseView>({ screen_type: 'event-showcase' });
  expect(Object.values(podiums!)).toMatchObject([{ male: { length: 3 }, female: [{ name: 'Ana Sá' }] }]);
});

test('does not send a view again to a display that already has it', async () => {
  const day = await finishedDay();
  const { version } = JSON.parse(await day.textOf({ screen_type: 'race-check' })) as { version: string };
  const ask = () => day.call('GetScreenView', { screen_token: 'scr', known_version: version });
  expect(await ask()).toBe('{"unchanged":true}');

  await day.read('E6 F 10:50:00');
  await expect.poll(ask).toContain('Flo');
});

test("keeps the operator's event in memory while displays request views of other events", async () => {
  const read = vi.spyOn(EventReader.prototype, 'records');
  const [today, ...former] = [await finishedDay(), await finishedDay(), await finishedDay()];
  await today!.results();
  for (const day of former) await day.textOf({ screen_type: 'last-arrivals' });
  read.mockClear();
  for (let times = 0; times < 3; times += 1) {
    for (const day of former)
      expect(await day.call('GetScreenView', { screen_token: 'scr' })).toContain('Ana');
    await today!.results();
  }
  expect(read).not.toHaveBeenCalled();
});

test('builds a view only once after each change', async () => {
  // The cloud's copy is built independently and would be counted too.
  vi.spyOn(asking, 'requestScreenSnapshot').mockResolvedValue('{}');
  const day = await finishedDay();
  const build = vi.spyOn(arrivalViews, 'lastArrivalsView');
  const first = await day.textOf({ screen_type: 'last-arrivals' });
  const ask = () => day.call('GetScreenView', { screen_token: 'scr' });
  expect(await Promise.all([ask(), ask(), ask()])).toEqual([first, first, first]);
  expect(build).toHaveBeenCalledTimes(1);

  await day.read('E6 F 10:50:00');
  await expect.poll(ask).toContain('Flo');
  expect(build).toHaveBeenCalledTimes(2);

  await day.call('DeleteEventScreen', { screen_token: 'scr' });
  expect(await ask()).toBeNull();
});
