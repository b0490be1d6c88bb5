import { join } from 'node:path';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { copyOfEvent } from '../archives/eventCopies';
import { NO_PASSINGS } from '../storage/eventArchive';
import type { EventStore } from '../storage/eventStore';
import { emptyLists } from '../storage/records';
import { at, CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterEach(() => vi.useRealTimers());
afterAll(() => backend.stop());

/** Three races on one day. Their runners wear the same chips A, B and C. */
const RACES = {
  morning: { gun: 10, bibs: ['11', '12', '13'] },
  noon: { gun: 12, bibs: ['21', '22', '23'] },
  evening: { gun: 18, bibs: ['31', '32', '33'] },
};
type RaceName = keyof typeof RACES;
const NAMES = Object.keys(RACES) as RaceName[];
const CHIPS = ['A', 'B', 'C'];

const timesOf = (race: RaceName, runner: number, absent?: string) =>
  RACES[race].bibs[runner] === absent
    ? []
    : ['S 00', 'M 20', 'F 40'].map((place) => place.replace(' ', ` ${RACES[race].gun}:`) + `:0${runner + 5}`);

interface RaceDay {
  /** Each race is started at its gun time. */
  steps: string[];
  /**
   * The chips at the start, at the split and at the finish. Set only for participants who do not wear the planned chip.
   */
  wears?: Record<string, string[]>;
  /** Whether the chips of the morning race are entered for each participant instead of in the chip-to-bib table. */
  hasOwnChips?: boolean;
  /** Additional readings that must not count. */
  strays?: string[];
  absent?: string;
  /** The bib of a participant whose wave starts two minutes before the others. */
  early?: string;
}

const CLOSED = ['11:00 close morning', '13:00 close noon'];
const EVENING = '17:00 table evening';
const LAST_YEAR = ['08:30 entry 11 B', '08:31 entry 12 C', '08:32 entry 13 A'];
const CROSSWISE = { 11: ['B', 'B', 'B'], 12: ['A', 'A', 'A'] };

const DAYS: Record<string, RaceDay> = {
  'each race is closed before the next table is stored': { steps: [...CLOSED, '11:30 table noon', EVENING] },
  'no race is closed': { steps: ['11:30 table noon', EVENING] },
  'the next table is stored during the first race': {
    steps: [...CLOSED, '10:10 table noon', EVENING],
  },
  'the next table is stored after the gun of its race': {
    steps: [...CLOSED, '12:30 table noon', '18:50 table evening'],
  },
  'the next table is stored after the gun of its race, and no race is closed': {
    steps: ['12:30 table noon', '18:50 table evening'],
  },
  'the next table is stored after the gun of its race, and a participant of the first race was absent': {
    steps: ['12:30 table noon', '18:50 table evening'],
    absent: '12',
  },
  'a gun time is corrected': {
    steps: [...CLOSED, '11:30 table noon', '12:01 start noon 12:00:30', '12:30 start noon 12:00:00', EVENING],
  },
  'the second race was started together with the first one by mistake': {
    steps: ['10:00 start noon 10:00:00', '11:30 table noon', '12:05 start noon 12:00:00', EVENING],
  },
  'a wrong table is corrected during the race': {
    steps: ['09:30 table 12 11 13', '10:30 table morning', '11:30 table noon', EVENING],
  },
  'a wrong table is cleared during the race, because the participants have their chips in a list': {
    steps: ['09:30 table 12 11 13', '10:30 table', ...CLOSED, '11:30 table noon', EVENING],
    hasOwnChips: true,
  },
  'a wrong table is cleared before the race is opened, because the participants have their chips in a list': {
    steps: [
      ...['08:50 close morning', '09:30 table 12 11 13', '09:40 table', '09:50 open morning'],
      ...[...CLOSED, '11:30 table noon', EVENING],
    ],
    hasOwnChips: true,
  },
  "two participants wear each other's chips, and the operator corrects that": {
    steps: ['10:10 chip 11', '10:11 chip 12 A', '10:12 chip 11 B', ...CLOSED, '11:30 table noon', EVENING],
    hasOwnChips: true,
    wears: CROSSWISE,
  },
  'swapped chips are corrected with the help of a made-up chip code': {
    steps: ['10:10 chip 11 X', '10:11 chip 12 A', '10:12 chip 11 B', ...CLOSED, '11:30 table noon', EVENING],
    hasOwnChips: true,
    wears: CROSSWISE,
  },
  'swapped chips are corrected, and one of the two starts in an earlier wave': {
    steps: ['10:10 chip 11', '10:11 chip 12 A', '10:12 chip 11 B', ...CLOSED, '11:30 table noon', EVENING],
    hasOwnChips: true,
    wears: CROSSWISE,
    early: '12',
  },
  'a broken chip is replaced and left beside the finish': {
    steps: ['10:10 chip 11 X', ...CLOSED, '11:30 table noon', EVENING],
    hasOwnChips: true,
    wears: { 11: ['A', 'X', 'X'] },
    strays: ['A F 10:25:00', 'A F 10:50:00'],
  },
  'a broken chip is replaced in the table, and the next table is stored during the race': {
    steps: ['10:10 replace A X', '10:15 table noon', ...CLOSED, EVENING],
    wears: { 11: ['A', 'X', 'X'] },
    strays: ['A F 10:25:00', 'A F 10:50:00'],
  },
  'a participant gets a spare chip while the table still has the broken one': {
    steps: ['10:10 chip 11 X', ...CLOSED, '11:30 table noon', EVENING],
    wears: { 11: ['A', 'X', 'X'] },
    strays: ['A F 10:25:00', 'A F 10:50:00'],
  },
  'a replaced chip is given to another participant, and the same table is stored again': {
    steps: [
      ...['09:10 chip 11 X', '09:20 chip 12 A', '09:30 table morning'],
      ...[...CLOSED, '11:30 table noon', EVENING],
    ],
    wears: { 11: ['X', 'X', 'X'], 12: ['A', 'A', 'A'] },
    strays: ['B F 10:25:00'],
  },
  'the spare chip is lost, too, and the first chip is left beside the finish': {
    steps: ['10:10 chip 11 X', '10:30 chip 11 Y', ...CLOSED, '11:30 table noon', EVENING],
    wears: { 11: ['A', 'X', 'Y'] },
    strays: ['A F 10:25:00'],
  },
  'a participant loses one of two chips before the gun, and its row in the table is deleted': {
    steps: ['09:10 add X 11', '09:20 remove A', ...CLOSED, '11:30 table noon', EVENING],
    wears: { 11: ['X', 'X', 'X'] },
    strays: ['A F 10:25:00'],
  },
  'an imported list gives the chip of an absent participant to somebody else': {
    steps: [
      '09:10 chip 11 none',
      '09:20 entry 12 A',
      '09:30 chip 11',
      ...CLOSED,
      '11:30 table noon',
      EVENING,
    ],
    wears: { 12: ['A', 'A', 'A'] },
    absent: '11',
  },
  'two replaced chips are given to other participants during the race': {
    steps: ['09:10 chip 11 X', '10:10 chip 12 A', '10:25 chip 13 B', ...CLOSED, '11:30 table noon', EVENING],
    wears: { 11: ['X', 'X', 'X'], 12: ['B', 'A', 'A'], 13: ['C', 'C', 'B'] },
  },
  'a spare chip for the noon race is first given to the wrong participant': {
    steps: [
      ...['11:30 table noon', '11:40 chip 21 X', '11:41 chip 21', '11:42 chip 22 X'],
      ...['12:10 chip 23 Y', ...CLOSED, EVENING],
    ],
    hasOwnChips: true,
    wears: { 22: ['X', 'X', 'X'], 23: ['C', 'Y', 'Y'] },
    strays: ['B F 12:15:00', 'C F 12:25:00'],
  },
  'a spare chip for the morning race is first given to the wrong participant': {
    steps: ['10:10 chip 11 X', '10:25 chip 11', '10:26 chip 12 X', ...CLOSED, '11:30 table noon', EVENING],
    wears: { 12: ['B', 'B', 'X'] },
  },
  'a list with other chips than the table is imported during the race': {
    steps: ['10:10 list 11 12 13', ...CLOSED, '11:30 table noon', EVENING],
  },
  "the evening table is stored during the noon race, whose participants also have last year's chips": {
    steps: ['09:10 list 21 22 23', ...CLOSED, '11:30 table noon', '12:10 table evening'],
  },
  'the next table is stored during the race, and nobody has its bibs yet': {
    steps: ['09:10 list 11 12 13', '10:10 table 91 92 93', ...CLOSED, '11:30 table noon', EVENING],
  },
  'the next table leaves out chips that other participants of the closed race had last year': {
    steps: [...LAST_YEAR, ...CLOSED, '11:10 only X 21', '11:30 table noon', EVENING],
  },
  'the next table assigns chips that other participants had last year to bibs that nobody has yet': {
    steps: [...LAST_YEAR, ...CLOSED, '11:10 table 91 92 93', '11:30 table noon', EVENING],
  },
  "last year's list is imported again after the next table left out its chips": {
    steps: [
      ...[...LAST_YEAR, ...CLOSED, '11:10 only X 21'],
      ...['11:20 chip 11', '11:25 entry 11 B', '11:30 table noon', EVENING],
    ],
  },
  'times are swapped after the next table left out chips that other participants had last year': {
    steps: [...LAST_YEAR, ...CLOSED, '11:10 only X 21', '11:20 swap 11 12 TIME', '11:30 table noon', EVENING],
    wears: CROSSWISE,
  },
  'a chip is replaced after the next table was stored': {
    steps: ['10:10 table noon', '10:30 chip 11 X', ...CLOSED, EVENING],
    wears: { 11: ['A', 'A', 'X'] },
  },
  'a lost chip is given to another participant of the race': {
    steps: ['10:10 chip 11 X', '10:15 chip 12 A', ...CLOSED, '11:30 table noon', EVENING],
    hasOwnChips: true,
    wears: { 11: ['A', 'X', 'X'], 12: ['B', 'A', 'A'] },
  },
  'a table gives a lost chip to another participant of the race': {
    steps: ['10:10 chip 11 X', '10:15 table 12 lost 13', ...CLOSED, '11:30 table noon', EVENING],
    wears: { 11: ['A', 'X', 'X'], 12: ['B', 'A', 'A'] },
  },
  'a chip is removed from the table and belongs to its morning wearer again': {
    steps: [...CLOSED, '11:30 table noon', EVENING, '18:50 table 31 32'],
    hasOwnChips: true,
  },
  'a morning participant gets another chip in the evening for a future race': {
    steps: [...CLOSED, '11:30 table noon', EVENING, '18:50 close evening', '19:00 chip 11 X'],
  },
  'a new table without the chips of the day gives a morning participant another chip': {
    steps: [...CLOSED, '11:30 table noon', EVENING, '18:50 close evening', '19:00 only X 11'],
  },
  'a morning participant gets a chip that others wore later, after its row in the table is deleted': {
    steps: [
      ...[...CLOSED, '11:30 table noon', EVENING, '18:50 close evening'],
      ...['18:55 remove B', '19:00 chip 11 B'],
    ],
    absent: '12',
  },
  'the table gives a morning participant a chip that others wore later': {
    steps: [...CLOSED, '11:30 table noon', EVENING, '18:50 close evening', '19:00 add B 11'],
    absent: '12',
  },
  'a spare chip is returned before the gun, and the first chip is replaced during the race': {
    steps: [...CLOSED, '11:30 table noon', '11:40 chip 23 X', '11:45 chip 23', '12:30 replace C Y', EVENING],
    wears: { 23: ['C', 'C', 'Y'] },
    hasOwnChips: true,
  },
  'a spare chip is returned after the next gun, and entered for its new wearer later': {
    steps: [
      ...['10:10 chip 11 X', ...CLOSED, '11:30 table noon', '12:01 start noon 12:00:40'],
      ...['12:25 chip 11 gone', '12:26 chip 21 X', '12:35 start noon 12:00:00', EVENING],
    ],
    wears: { 11: ['A', 'X', 'X'], 21: ['X', 'X', 'X'] },
  },
  'a lost chip is worn at noon, and the spare chip is returned before the noon table is stored': {
    steps: ['10:10 chip 11 X', ...CLOSED, '12:25 chip 11', '12:30 table noon', EVENING],
    wears: { 11: ['A', 'X', 'X'] },
  },
  'the chip of an absent participant is read, and is briefly missing from the table': {
    steps: [...CLOSED, '11:30 table noon', '11:50 remove A', '11:51 table noon', EVENING],
    strays: ['A F 11:40:00'],
    absent: '11',
    hasOwnChips: true,
  },
  'the noon table is stored first by mistake, and again after the gun of the noon race': {
    steps: ['08:50 table noon', ...CLOSED, '12:30 table noon', EVENING],
  },
  'the times of two participants with swapped chips are swapped': {
    steps: ['10:50 swap 11 12 TIME', ...CLOSED, '11:30 table noon', EVENING],
    wears: CROSSWISE,
  },
  'a participant wore the chip of an absent participant, and gets its times through a swap': {
    steps: ['10:50 swap 11 12 TIME', ...CLOSED, '11:30 table noon', EVENING],
    wears: CROSSWISE,
    absent: '12',
  },
  'the bibs of two participants with swapped chips are swapped': {
    steps: ['10:30 swap 11 12 BIB', ...CLOSED, '11:30 table noon', EVENING],
    wears: CROSSWISE,
  },
};

const ARRIVALS: Record<string, (place: string) => boolean> = {
  live: () => false,
  'the starts arrive late': (place) => place === 'S',
  'the finishes arrive late': (place) => place === 'F',
  'everything arrives late': () => true,
};

async function startDay(hasOwnChips: boolean, early?: string) {
  const participants = NAMES.flatMap((race_token) =>
    RACES[race_token].bibs.map((bib, index) => ({
      bib,
      race_token,
      chip: hasOwnChips && race_token === 'morning' ? CHIPS[index] : null,
      group_id: bib === early ? 'LATE' : null,
    })),
  );
  const day = await createRaceDay(backend, { ...CLASSICAL, start_timestamp: null }, participants);
  const race = day.store.races.get('R')!;
  day.store.save({ put: { races: NAMES.map((name) => ({ ...race, race_token: name, name })) } });
  return day;
}
type Day = Awaited<ReturnType<typeof startDay>>;

const OPERATOR: Record<string, (day: Pick<Day, 'call' | 'store'>, ...words: string[]) => Promise<unknown>> = {
  table: (day, ...words) => {
    const bibs = RACES[words[0] as RaceName]?.bibs ?? words;
    const references = bibs.map((bib, index) => ({ chip_code: CHIPS[index], bib }));
    return day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references });
  },
  replace: (day, old, chip_code) => {
    const { id, bib } = day.store.referenceOfChip(old)!;
    return day.call('ApplyChipBibReferenceMutation', {
      operation: 'UPSERT',
      references: [{ id, chip_code, bib }],
    });
  },
  add: (day, chip_code, bib) =>
    day.call('ApplyChipBibReferenceMutation', { operation: 'UPSERT', references: [{ chip_code, bib }] }),
  only: (day, chip_code, bib) =>
    day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references: [{ chip_code, bib }] }),
  remove: (day, chip) =>
    day.call('ApplyChipBibReferenceMutation', {
      operation: 'DELETE',
      reference_ids: [day.store.referenceOfChip(chip)!.id],
    }),
  start: (day, race_token, time) =>
    day.call('SaveRace', { race_token, race: { start_timestamp: at(time!) } }),
  open: (day, race_token) => day.call('SaveRace', { race_token, race: { process_passings: true } }),
  close: (day, race_token) => day.call('SaveRace', { race_token, race: { process_passings: false } }),
  chip: (day, participant_token, chip = '') =>
    day.call('SaveParticipantInfo', { participant: { participant_token, chip } }),
  move: (day, participant_token, race_token) =>
    day.call('ChangeParticipantsRace', { race_token, participants_tokens: [participant_token] }),
  list: (day, ...bibs) =>
    day.call('NewParticipantsFromList', { participants: bibs.map((bib) => ({ bib, chip: `L${bib}` })) }),
  entry: (day, bib, chip) => day.call('NewParticipantsFromList', { participants: [{ bib, chip }] }),
  status: (day, participant_token, status) =>
    day.call('ChangeParticipantsStatus', {
      participants_tokens: [participant_token],
      new_status: { status },
    }),
  swap: (day, participant1_bib, participant2_bib, mode) =>
    day.call('SwapParticipantsBibs', { swap_info: { participant1_bib, participant2_bib, mode } }),
  'process-again': (day) =>
    day.call('ReprocessPassingsV2', { passing_tokens: [...day.store.passings.keys()] }),
};

function readingsOf({ wears = {}, strays = [], absent }: RaceDay): string[] {
  const runs = NAMES.flatMap((race) =>
    RACES[race].bibs.flatMap((bib, runner) =>
      timesOf(race, runner, absent).map((read, place) => `${wears[bib]?.[place] ?? CHIPS[runner]} ${read}`),
    ),
  );
  // The first runner of each race waits on the mat before the gun.
  const waiting = NAMES.map((race) => `A S ${RACES[race].gun - 1}:59:45`.replace(' 9:', ' 09:'));
  return [...runs, ...waiting, ...strays];
}

test.each(
  Object.entries(DAYS).flatMap(([name, day]) =>
    Object.entries(ARRIVALS).map(([order, isLate]) => [name, order, { isLate, ...day }] as const),
  ),
)("assigns each reading to the chip's wearer when %s (%s)", async (_name, _order, { isLate, ...raceDay }) => {
  const { steps, hasOwnChips = false, early } = raceDay;
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(at('08:00:00')) });
  const day = await startDay(hasOwnChips, early);
  const guns = NAMES.map((name) => `${RACES[name].gun}:00:00 start ${name} ${RACES[name].gun}:00:00`);
  const given = hasOwnChips ? [] : ['09:00 table morning'];
  const events = [
    ...[...given, ...guns, ...steps, '23:30 process-again'].map((step) => {
      const [time = '', action = '', ...words] = step.split(' ');
      return { time, run: () => OPERATOR[action]!(day, ...words) };
    }),
    ...readingsOf(raceDay).map((read) => {
      const [, place = '', time = ''] = read.split(' ');
      return { time: isLate(place) ? '23:00' : time, run: () => day.read(read) };
    }),
  ];
  const counted = async () => {
    const times: Record<string, string[]> = {};
    for (const { bibs } of Object.values(RACES))
      for (const bib of bibs)
        times[bib] = (await day.classified(bib))
          .filter((line) => line.includes(' VALID'))
          .map((line) => line.split(' ').slice(0, 2).join(' '));
    return times;
  };
  const expected = Object.fromEntries(
    NAMES.flatMap((race) =>
      RACES[race].bibs.map((bib, runner) => [bib, timesOf(race, runner, raceDay.absent)]),
    ),
  );
  for (const { time, run } of events.toSorted((a, b) => (a.time < b.time ? -1 : 1))) {
    vi.setSystemTime(new Date(at(time.padEnd(8, ':00'))));
    if (time === '23:30') expect(await counted()).toEqual(expected);
    await run();
  }
  expect(await counted()).toEqual(expected);
});

async function operatedDay() {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(at('09:00:00')) });
  const day = await startDay(false);
  const operate = (step: string) => {
    const [time = '', action = '', ...words] = step.split(' ');
    vi.setSystemTime(new Date(at(time)));
    return OPERATOR[action]!(day, ...words);
  };
  return { ...day, operate };
}

/** The first runner of the morning race has finished. Another runner wears the same chip at noon. */
async function dayAtNoon() {
  const day = await operatedDay();
  const { operate } = day;
  await operate('09:10:00 table morning');
  await operate('10:00:00 start morning 10:00:00');
  await day.read('A S 10:00:05', 'A F 10:40:05');
  return day;
}
const finishesOf = (store: EventStore) =>
  [...store.passings.values()]
    .filter(({ status, lap_id }) => status === 'VALID' && lap_id === 9999)
    .map(({ participant_token, timestamp }) => {
      const { bib } = store.participants.get(participant_token ?? '')!;
      return `${bib} ${timestamp.slice(11, 19)}`;
    });

/**
 * Tests the examples in `readingOwner.ts`. Ann has bib 11. Ben has bib 21, or bib 12 in the example in which both start
 * together.
 */
test.each([
  ['passed on', ['12:30:00 table noon'], { '10:40:00': '11', '12:05:00': '21', '12:40:00': '21' }],
  ['swapped', ['10:50:00 swap 11 12 TIME'], { '10:05:00': '12', '10:40:00': '12', '10:55:00': '11' }],
  [
    'replaced',
    ['10:20:00 chip 11 X', '11:30:00 table noon'],
    { '10:10:00': '11', '10:30:00': '21', '12:40:00': '21' },
  ],
  [
    'returned',
    ['10:20:00 chip 11 X', '11:00:00 chip 11', '11:30:00 table noon'],
    { '10:10:00': '11', '10:30:00': null, '12:40:00': '21' },
  ],
  [
    'mistaken',
    ['10:05:00 chip 21 Y', '12:00:00 start noon 12:00:00', '12:30:00 add A 21', '12:45:00 add A 11'],
    { '10:40:00': '11', '12:05:00': '11', '12:40:00': '11' },
  ],
])('assigns a reading to the participant who wore the chip at that time: %s', async (_, steps, owners) => {
  const { operate, read, store } = await operatedDay();
  await operate('09:10:00 table morning');
  await operate('10:00:00 start morning 10:00:00');
  for (const step of steps) {
    await operate(step);
    if (step.endsWith('X')) await read('X F 10:40:05');
  }
  await operate('12:50:00 start noon 12:00:00');
  const times = Object.keys(owners);
  await read(...times.map((time) => `A M ${time}`));
  const ownerAt = (time: string) =>
    [...store.passings.values()].find(({ chip, timestamp }) => chip === 'A' && timestamp === at(time))
      ?.participant_token;
  expect(times.map(ownerAt)).toEqual(Object.values(owners));
});

/** Participant 11 starts at 10:00, and participant 21 at 10:20. The later race is closed before the chips change. */
async function overlappingRaces([chipOf11, chipOf21]: Iterable<string>) {
  const day = await operatedDay();
  await day.operate('09:10:00 table 11 21');
  await day.operate('10:00:00 start morning 10:00:00');
  await day.operate('10:20:00 start noon 10:20:00');
  await day.read(`${chipOf11} S 10:00:05`, `${chipOf21} S 10:20:05`);
  await day.read(`${chipOf21} F 10:50:05`, `${chipOf11} F 10:55:05`);
  await day.operate('11:00:00 close noon');
  return day;
}

test.each([
  ["they wore each other's chips", 'BA', ['table 21 11']],
  ["they wore each other's chips, which are corrected one by one", 'BA', ['add A 21', 'add B 11']],
  ["they wore each other's chips, which are entered by hand", 'BA', ['chip 21 X', 'chip 11 B', 'chip 21 A']],
  ['chips are swapped by mistake', 'AB', ['add A 21', 'add B 11', 'add B 21', 'add A 11']],
  ['the first to finish gives their chip to the other', 'AB', ['add B 11']],
])('keeps the finishes of two overlapping races if %s', async (_, chips, steps) => {
  const { operate, store } = await overlappingRaces(chips);
  for (const [minute, step] of steps.entries()) await operate(`11:1${minute}:00 ${step}`);
  expect(finishesOf(store).sort()).toEqual(['11 10:55:05', '21 10:50:05']);
  await operate('11:20:00 process-again');
  expect(finishesOf(store).sort()).toEqual(['11 10:55:05', '21 10:50:05']);
});

test.each([[['status 21 DNS', 'add B 11']], [['add B 11', 'status 21 DNS']]])(
  'returns the finish of somebody who wore the chip of an absent participant: %j',
  async (steps) => {
    const { operate, store } = await overlappingRaces(['B', 'unused']);
    for (const [minute, step] of steps.entries()) await operate(`11:1${minute}:00 ${step}`);
    expect(finishesOf(store)).toEqual(['11 10:55:05']);
  },
);

test('moves counted readings to another running race only when they are processed again', async () => {
  const { operate, read, store } = await operatedDay();
  for (const step of [
    '09:10:00 table noon',
    '10:00:00 start morning 10:00:00',
    '10:10:00 start noon 10:10:00',
  ])
    await operate(step);
  await read('A S 10:00:05', 'A F 10:40:05');
  await operate('10:50:00 table morning');
  expect(finishesOf(store)).toEqual(['21 10:40:05']);
  await operate('10:55:00 process-again');
  expect(finishesOf(store)).toEqual(['11 10:40:05']);
});

test.each([[['table', 'table morning']], [['remove A', 'add A 11']]])(
  'corrects a closed race if wrong chips are first removed from the table: %j',
  async (corrections) => {
    const { operate, read, store } = await operatedDay();
    const before = ['entry 11 A', 'table 12 11 13', 'start morning 10:00:00'];
    for (const [minute, step] of before.entries()) await operate(`09:1${minute}:00 ${step}`);
    await read('A S 10:00:05', 'A F 10:40:05');
    const after = ['close morning', ...corrections, 'process-again'];
    for (const [minute, step] of after.entries()) await operate(`11:1${minute}:00 ${step}`);
    expect(finishesOf(store)).toEqual(['11 10:40:05']);
  },
);

test('warns about a chip-to-bib table that takes chips from an open race', async () => {
  const day = await dayAtNoon();
  await day.operate('10:50:00 start noon 10:00:00');
  const { preview } = (await day.operate('11:00:00 table noon')) as { preview: { warnings: string[] } };
  expect(preview.warnings).toEqual([expect.stringContaining('"morning" is still open')]);
  expect(finishesOf(day.store)).toEqual(['11 10:40:05']);
  await day.operate('11:10:00 process-again');
  expect(finishesOf(day.store)).toEqual(['21 10:40:05']);
  await day.operate('11:20:00 start noon 12:00:00');
  expect(finishesOf(day.store)).toEqual(['11 10:40:05']);
});

test('keeps the results of a closed race even if the next race started too early', async () => {
  const day = await dayAtNoon();
  for (const step of ['10:05:00 start noon 10:05:00', '10:50:00 close morning', '11:00:00 table noon'])
    await day.operate(step);
  expect(finishesOf(day.store)).toEqual(['11 10:40:05']);
});

test.each([
  ['before', ['11:00:00 chip 21 X', '11:01:00 move 21 morning', '11:30:00 table noon']],
  ['after', ['11:00:00 table noon', '11:30:00 chip 21 X', '11:31:00 move 21 morning']],
])(
  'gives participants no readings from before they got the chip (race changed %s the table was stored)',
  async (_, steps) => {
    const day = await dayAtNoon();
    await day.read('X S 10:00:06', 'A F 10:40:07', 'X F 10:41:00');
    for (const step of ['10:50:00 close morning', ...steps]) await day.operate(step);
    expect(finishesOf(day.store)).toEqual(['11 10:40:05', '21 10:41:00']);
  },
);

test('leaves readings of a replaced chip without an owner', async () => {
  const { operate, read, store } = await operatedDay();
  for (const step of ['09:10:00 table morning', '10:00:00 start morning 10:00:00', '10:10:00 chip 11 X'])
    await operate(step);
  await read('A F 10:25:00', 'X F 10:40:05');
  for (const step of ['11:00:00 close morning', '11:05:00 chip 11']) await operate(step);
  expect(finishesOf(store)).toEqual(['11 10:40:05']);
  await operate('11:10:00 chip 12 X');
  expect(finishesOf(store)).toEqual(['11 10:25:00', '12 10:40:05']);
});

test('gives late readings to a participant who was moved to a running race', async () => {
  const day = await dayAtNoon();
  const participant = { participant_token: '11', individual_start_time: '10:00:00' };
  await day.call('SaveParticipantInfo', { participant });
  for (const step of ['10:01:00 start evening 10:00:00', '10:50:00 close morning', '11:00:00 table noon'])
    await day.operate(step);
  await day.read('A F 11:10:00');
  await day.operate('11:20:00 move 11 evening');
  expect([...day.store.passings.values()].at(-1)!.participant_token).toBe('11');
});

test("keeps swapped times even if the computer's clock was an hour slow", async () => {
  const day = await dayAtNoon();
  await day.read('B S 10:00:06', 'B F 10:41:06');
  for (const step of ['09:50:00 swap 11 12 TIME', '10:55:00 close morning', '11:00:00 table noon'])
    await day.operate(step);
  expect(finishesOf(day.store)).toEqual(['12 10:40:05', '11 10:41:06']);
});

test("returns a reading to the chip's earlier wearer when the later wearer changes race", async () => {
  const day = await dayAtNoon();
  await day.operate('11:00:00 table noon');
  await day.operate('12:00:00 start noon 12:00:00');
  await day.read('A S 12:00:05');
  const owner = () => [...day.store.passings.values()].at(-1)!.participant_token;
  const owners = [owner()];
  for (const step of ['12:10:00 swap 21 31 BIB', '12:11:00 swap 21 31 BIB']) {
    await day.operate(step);
    owners.push(owner());
  }
  expect(owners).toEqual(['21', '11', '21']);
});

test('assigns a reading just before the gun to the race that is about to start', async () => {
  const day = await dayAtNoon();
  await day.operate('11:00:00 table noon');
  await day.operate('11:10:00 close morning');
  await day.operate('12:00:00 start noon 12:00:00');
  await day.read('A S 11:05:00', 'A S 11:59:45');
  const waiting = [...day.store.passings.values()].slice(-2);
  expect(waiting.map(({ participant_token }) => participant_token)).toEqual(['11', '21']);
});

test('finishes applying a new chip-to-bib table after a power failure', async () => {
  const day = await dayAtNoon();
  vi.spyOn(backend.backend.timing, 'changeEach').mockRejectedValueOnce(new Error('no power'));
  await expect(day.operate('10:50:00 table 12 11 13')).rejects.toThrow();
  expect(finishesOf(day.store)).toEqual(['11 10:40:05']);
  vi.useRealTimers();
  await backend.restart();
  const store = backend.backend.database.openEvent(day.event_token)!;
  await expect.poll(() => finishesOf(store)).toEqual(['12 10:40:05']);
});

/** Returns the status of the late reading and the bib of its owner. */
async function lateInCopy({ call }: Pick<Day, 'call'>) {
  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await call('ExportEventToFile', { file_path });
  const { event_token } = await backend.call('ImportEventFromFile', { file_path });
  const store = backend.backend.database.openEvent(event_token!)!;
  await backend.backend.timing.whenClassified(store);
  const split = [...store.checkpoints.values()].find(({ name }) => name === 'M')!.checkpoint_token;
  const device = { device_interface: 'FILE', checkpoints: [split] };
  await backend.call('AddFileDevice', { event_token, device_token: 'file', device });
  const passings = [{ chip: 'A', timestamp: at('10:20:05'), device_token: 'file' }];
  await backend.call('AddPassingsFromListV2', { event_token, passings });
  const late = [...store.passings.values()].findLast(({ chip }) => chip === 'A')!;
  return [late.status, store.participants.get(late.participant_token ?? '')?.bib];
}

test('remembers both chips of a participant in a copy of the event', async () => {
  const day = await operatedDay();
  for (const step of ['09:10:00 add A 11', '09:20:00 entry 11 X', '09:30:00 only B 12', '09:40:00 add A 11'])
    await day.operate(step);
  await day.operate('10:00:00 start morning 10:00:00');
  await day.read('A S 10:00:05');
  expect(await lateInCopy(day)).toEqual(['VALID', '11']);
});

test('remembers former wearers of a chip in an exported event', async () => {
  const day = await dayAtNoon();
  await day.operate('11:00:00 table noon');
  expect(await lateInCopy(day)).toEqual(['VALID', '11']);

  const options = { include_passings: true, include_participants: true };
  const { event, participants, chipHistories } = day.store;
  const whole = { ...emptyLists(), event, participants, chipHistories, passings: NO_PASSINGS };
  const shared = copyOfEvent(whole, 'Copy', options);
  expect(shared.lists.chipHistories).toEqual([]);
});

test('keeps the chip histories in a copy of the event', async () => {
  const day = await dayAtNoon();
  const steps = ['11:00:00 close morning', '12:00:00 start noon 12:00:00', '12:30:00 table noon'];
  for (const step of [...steps, '12:40:00 chip 11 X']) await day.operate(step);
  const file_path = join(backend.dataFolder, 'why.tar.gz');
  await day.call('ExportEventToFile', { file_path });
  const { event_token } = await backend.call('ImportEventFromFile', { file_path });
  const copy = backend.backend.database.openEvent(event_token!)!;
  await backend.backend.timing.whenClassified(copy);
  const reasonsIn = (store: EventStore) =>
    [...store.chipHistories.values()].map(({ chip, wearers }) => [
      chip,
      wearers.map(({ kept_until, counted_until }) => [kept_until, counted_until]),
    ]);
  expect(reasonsIn(day.store).flat(3).filter(Boolean).length).toBeGreaterThan(CHIPS.length);
  expect(reasonsIn(copy)).toEqual(reasonsIn(day.store));
});

test('keeps the results of an event from the previous version', async () => {
  const day = await dayAtNoon();
  const { store } = day;
  const references = [...store.chipReferences.values()].map((row, index) => ({
    ...row,
    bib: RACES.noon.bibs[index]!,
  }));
  const swapped = { ...[...store.passings.values()][0]!, passing_token: store.nextPassingToken(), chip: 'B' };
  const passings = [{ ...swapped, participant_token: '13', owner_fixed_at: at('10:50:00') }];
  const races = [{ ...store.races.get('noon')!, start_timestamp: at('10:00:00') }];
  store.save({ put: { passings, races, chipReferences: references }, values: { decided_by_rules: 7 } });
  vi.useRealTimers();
  await backend.restart();
  const opened = backend.backend.database.openEvent(day.event_token)!;
  await backend.backend.timing.whenClassified(opened);
  const late = ['A M 10:20:05', 'B M 10:20:06'].map((read) => {
    const [chip, place, time = ''] = read.split(' ');
    return { chip, timestamp: at(time), device_token: `reader-${place}` };
  });
  await day.call('AddPassingsFromListV2', { passings: late });
  const owners = [...opened.passings.values()].slice(-2).map(({ participant_token }) => participant_token);
  expect([finishesOf(opened), owners]).toEqual([['11 10:40:05'], ['11', '13']]);
});

test('returns a finish to its race if the previous version left it with the wrong wearer', async () => {
  const day = await overlappingRaces('BA');
  for (const step of ['11:10:00 table 21 11', '11:11:00 process-again']) await day.operate(step);
  const finish = day.store.passings.get(day.tokenOf('10:55:05', 'VALID'))!;
  const passings = [{ ...finish, participant_token: '21', race_token: 'noon' }];
  day.store.save({ put: { passings }, values: { decided_by_rules: 12 } });
  vi.useRealTimers();
  await backend.restart();
  const opened = backend.backend.database.openEvent(day.event_token)!;
  await backend.backend.timing.whenClassified(opened);
  expect(finishesOf(opened).sort()).toEqual(['11 10:55:05', '21 10:50:05']);
});

test('ignores readings of a replaced chip in an event from the previous version', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1', chip: 'SPARE' }]);
  await day.read('SPARE M 10:20:00');
  const [read] = day.store.passings.values();
  const start = { chip: 'E1', checkpoint_token: 'S', timestamp: at('10:00:05') };
  const passings = [{ ...read!, ...start, passing_token: day.store.nextPassingToken() }];
  day.store.save({ put: { passings }, values: { decided_by_rules: 7 } });
  await backend.restart();
  const opened = backend.backend.database.openEvent(day.event_token)!;
  await backend.backend.timing.whenClassified(opened);
  await day.read('E1 M 10:15:00', 'E1 F 10:30:00');
  const owners = [...opened.passings.values()].slice(-2).map(({ participant_token }) => participant_token);
  expect(owners).toEqual(['1', null]);
});

test('leaves readings of a chip without an owner if its wearer replaced it in the previous version', async () => {
  const day = await dayAtNoon();
  const spare = { ...day.store.participants.get('11')!, chip: 'X' };
  const former = {
    participant_token: '11',
    until: at('10:41:00'),
    kept_until: at('10:41:00'),
    replaced_by: 'X',
  };
  const put = { participants: [spare], chipHistories: [{ chip: 'A', wearers: [former] }] };
  day.store.save({ put, values: { decided_by_rules: 9 } });
  vi.useRealTimers();
  await backend.restart();
  const opened = backend.backend.database.openEvent(day.event_token)!;
  await backend.backend.timing.whenClassified(opened);
  await day.read('A F 10:50:00');
  const owners = [...opened.passings.values()].map(({ participant_token }) => participant_token);
  expect(owners).toEqual(['11', '11', null]);
});

test('returns a finish to the closed race if the previous version moved it to the next race', async () => {
  const { store, event_token } = await dayAtNoon();
  const [first] = store.passings.values();
  const [morning, noon] = [store.races.get('morning')!, store.races.get('noon')!];
  const races = [
    { ...morning, process_passings: false, switches: [{ at: at('11:00:00'), is_open: false }] },
    { ...noon, start_timestamp: at('09:55:00') },
  ];
  const row = { ...store.referenceOfChip('A')!, bib: '21' };
  const again = { participant_token: '21', race_token: 'noon', timestamp: at('10:40:06') };
  const passings = [{ ...first!, ...again, passing_token: store.nextPassingToken() }];
  const former = { participant_token: '11', until: at('11:05:00'), kept_until: at('10:40:05') };
  const chipHistories = [{ chip: 'A', wearers: [former] }];
  const put = { races, passings, chipHistories, chipReferences: [row] };
  store.save({ put, values: { decided_by_rules: 9 } });
  vi.useRealTimers();
  await backend.restart();
  const opened = backend.backend.database.openEvent(event_token)!;
  await backend.backend.timing.whenClassified(opened);
  expect([...opened.passings.values()].slice(0, 2).map(({ participant_token }) => participant_token)).toEqual(
    ['11', '11'],
  );
});

test("leaves a deleted participant's swapped readings without an owner", async () => {
  const day = await dayAtNoon();
  await day.read('B S 10:00:06', 'B F 10:41:06');
  await day.operate('10:50:00 swap 11 12 TIME');
  await day.call('DeleteParticipantsFromList', { participants_tokens: ['12'] });
  await day.call('NewParticipant', { participant: { bib: '12', race_token: 'morning' } });
  const file_path = join(backend.dataFolder, 'swapped.tar.gz');
  await day.call('ExportEventToFile', { file_path });
  const { event_token } = await backend.call('ImportEventFromFile', { file_path });
  const copy = backend.backend.database.openEvent(event_token!)!;
  await backend.backend.timing.whenClassified(copy);
  await OPERATOR['process-again']!(day);
  expect([finishesOf(day.store), finishesOf(copy)]).toEqual([['11 10:41:06'], ['11 10:41:06']]);
});

test('keeps swapped times when the operator corrects a bib', async () => {
  const day = await createRaceDay(
    backend,
    { ...LAPS, target_laps: 1, fixed_laps_checkered_on_winner: true },
    [{ bib: '1', chip: null }, { bib: '2' }],
  );
  const references = [{ chip_code: 'E1', bib: '1' }];
  await day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references });
  await day.read('E1 G 10:10:00');
  const passings = [{ bib: '2', timestamp: at('10:12:00'), device_token: 'reader-G' }];
  await day.call('AddPassingsFromListV2', { passings });
  await day.control('SetParticipantAsWinner', { participant_token: '1' });
  await OPERATOR.swap!(day, '1', '2', 'TIME');
  for (const [participant_token, bib] of ['1 7', '2 22', '2 2'].map((words) => words.split(' ')))
    await day.call('SaveParticipantInfo', { participant: { participant_token, bib } });
  await OPERATOR['process-again']!(day);
  expect(day.store.races.get('R')!.checkered_by).toBe('2');
  expect(await day.results()).toEqual(['2 1 600000 600000', '7 2 720000 720000']);
});
