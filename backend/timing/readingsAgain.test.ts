import { afterAll, beforeAll, expect, test } from 'vitest';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

/**
 * Runner 1 is read at the finish ten minutes too early, runner 4 wears an unknown chip, and runner 5 is read twice at
 * the start.
 */
const READS = [
  ...['E1 S 10:00:05', 'E2 S 10:00:06', 'E3 S 10:00:07', 'E9 S 10:00:08', 'E5 S 10:00:09', 'E5 S 10:00:21'],
  ...['E1 F 10:30:00', 'E1 F 10:40:00', 'E2 F 10:42:00', 'E3 F 10:45:00', 'E9 F 10:46:00', 'E5 F 10:47:00'],
];

const OTHER_RACE = { race_token: 'R2', name: 'Other race', process_passings: false };

async function raceDay() {
  const bibs = ['1', '2', '3', '4', '5'];
  const day = await createRaceDay(
    backend,
    CLASSICAL,
    bibs.map((bib) => ({ bib })),
  );
  const race = day.store.races.get('R')!;
  day.store.save({ put: { races: [{ ...race, ...OTHER_RACE }] } });
  await day.read(...READS);
  const save = (bib: string, fields: object) =>
    day.call('SaveParticipantInfo', { participant: { participant_token: bib, ...fields } });
  const decide = (time: string, new_status: string) =>
    day.call('ChangePassingsStatus', { passing_tokens: [day.tokenOf(time)], new_status });
  const swap = (participant1_bib: string, participant2_bib: string, mode: string) =>
    day.call('SwapParticipantsBibs', { swap_info: { participant1_bib, participant2_bib, mode } });
  return { ...day, save, decide, swap };
}
type Day = Awaited<ReturnType<typeof raceDay>>;

/** Sends all stored readings again, from the given device at each checkpoint. */
function sendAgain({ store }: Day, deviceAt: (checkpoint: string) => string) {
  const readings = READS.map((read) => {
    const [chip, checkpoint, time] = read.split(' ') as [string, string, string];
    return { chip, timestamp: at(time), device_token: deviceAt(checkpoint), type: PASSING_TYPE.LOCAL };
  });
  backend.backend.timing.addLiveReadings(store, readings);
}

const processAgain = (day: Day) =>
  day.call('ReprocessPassingsV2', { passing_tokens: [...day.store.passings.keys()] });

async function importFiles(day: Day) {
  for (const checkpoint of ['S', 'F']) {
    const device_token = `file-${checkpoint}`;
    const device = { device_interface: 'FILE', bounce_time: 0, checkpoints: [checkpoint] };
    await day.call('AddFileDevice', { device_token, device });
    const passings = READS.filter((read) => read.includes(` ${checkpoint} `)).map((read) => {
      const [chip, , time = ''] = read.split(' ');
      return { chip, timestamp: at(time), device_token };
    });
    await day.call('AddPassingsFromListV2', { passings });
  }
}

function replaceReaders(day: Day) {
  const old = ['S', 'F'].map((checkpoint) => day.store.devices.get(`reader-${checkpoint}`)!);
  const added = old.map((device) => ({ ...device, device_token: `new-${device.device_token}` }));
  const remove = { devices: old.map(({ device_token }) => device_token) };
  day.store.save({ put: { devices: added }, remove });
  sendAgain(day, (checkpoint) => `new-reader-${checkpoint}`);
}

function moveStartToFinish(day: Day) {
  const reader = day.store.devices.get('reader-S')!;
  day.store.save({ put: { devices: [{ ...reader, checkpoints: ['F'] }] } });
  sendAgain(day, (checkpoint) => `reader-${checkpoint}`);
}

const ARRIVALS: [string, (day: Day) => unknown][] = [
  ['by a rewind', (day) => sendAgain(day, (checkpoint) => `reader-${checkpoint}`)],
  ['in the backup files of the readers', importFiles],
  ['because everything is processed again', processAgain],
  ['from readers that were removed and added again', replaceReaders],
  ['by a rewind of a reader that has moved from the start to the finish', moveStartToFinish],
  [
    'in all these ways',
    async (day) => {
      for (const arriveAgain of [
        importFiles,
        processAgain,
        moveStartToFinish,
        processAgain,
        replaceReaders,
      ]) {
        await arriveAgain(day);
      }
    },
  ],
];

test.each<[string, (day: Day) => unknown]>([
  ['a normal race', () => undefined],
  ['invalidating a false finish', (day) => day.decide('10:30:00', 'INVALIDATED_BY_USER')],
  ['validating a later finish', (day) => day.decide('10:40:00', 'VALIDATED_BY_USER')],
  [
    'adding a finish by hand',
    (day) => {
      const passing = { bib: '2', timestamp: at('10:42:20'), checkpoint_token: 'F', lap_id: 9999 };
      return day.call('SavePassing', { participant_token: '2', passing });
    },
  ],
  ['swapping the times of two runners', (day) => day.swap('2', '3', 'TIME')],
  ['swapping the bibs of two runners', (day) => day.swap('2', '3', 'BIB')],
  [
    'swapping times and invalidating one of them',
    async (day) => {
      await day.swap('2', '3', 'TIME');
      await day.decide('10:42:00', 'INVALIDATED_BY_USER');
    },
  ],
  ['correcting a wrong chip', (day) => day.save('4', { chip: 'E9' })],
  ['replacing a broken chip', (day) => day.save('3', { chip: 'E33' })],
  [
    'giving a chip to a participant of a later race',
    async (day) => {
      const start_timestamp = at('15:00:00');
      await day.call('SaveRace', { race_token: 'R2', race: { start_timestamp } });
      await day.save('3', { chip: null });
      await day.save('4', { race_token: 'R2', chip: 'E3' });
    },
  ],
  [
    'moving a finisher to another race and back',
    async (day) => {
      await day.save('2', { race_token: 'R2' });
      await day.save('2', { race_token: 'R' });
    },
  ],
  [
    'disqualifying a finisher',
    (day) =>
      day.call('ChangeParticipantsStatus', { participants_tokens: ['2'], new_status: { status: 'DSQ' } }),
  ],
  [
    'setting a finisher to "not started"',
    (day) =>
      day.call('ChangeParticipantsStatus', {
        participants_tokens: ['2'],
        new_status: { status: 'NOT_STARTED' },
      }),
  ],
  ['closing the race', (day) => day.setOpen(false)],
])('shows the same results when all readings are sent again after %s', async (_, correct) => {
  for (const [way, arriveAgain] of ARRIVALS) {
    const day = await raceDay();
    await correct(day);
    const results = async () => [
      await day.results(),
      [...day.store.participants.values()].map(({ bib, status }) => `${bib} ${status}`),
    ];
    const corrected = await results();
    await arriveAgain(day);
    expect(await results(), way).toEqual(corrected);
  }
});

const statusesAt = ({ store }: Day, time: string) =>
  [...store.passings.values()].filter(({ timestamp }) => timestamp === at(time)).map(({ status }) => status);

/** Opens or closes a race, reader or checkpoint, as if it had always been in that state. */
function setClosed(
  { store }: Day,
  kind: 'races' | 'devices' | 'checkpoints',
  key: string,
  isClosed: boolean,
) {
  for (const fields of [{ process_passings: !isClosed }, { switches: [] }]) {
    store.save({ put: { [kind]: [{ ...store[kind].get(key)!, ...fields }] } });
  }
}

test('counts a refused reading if it arrives again after the race or reader was opened', async () => {
  const day = await raceDay();
  const gates = [
    ['races', 'R', 'M 10:21:00', 'VALID'],
    ['devices', 'reader-M', 'M 10:22:00', 'VALID'],
    ['checkpoints', 'M', 'M 10:23:00', 'CHECKPOINT_CLOSED'],
  ] as const;
  for (const [kind, key, read, status] of gates) {
    const time = read.slice(2);
    setClosed(day, kind, key, true);
    await day.read(`E2 ${read}`);
    expect(statusesAt(day, time)[0]).toMatch('_CLOSED');
    setClosed(day, kind, key, false);
    await day.read(`E2 ${read}`);
    expect(statusesAt(day, time), kind).toEqual([status]);

    setClosed(day, kind, key, true);
    await day.read(`E2 ${read}`);
    expect(statusesAt(day, time), `${kind} closed again`).toEqual([status]);
    setClosed(day, kind, key, false);
    await day.decide(time, 'INVALIDATED_BY_USER');
  }
  // If another device has reported the same reading, the record of that device counts instead of the refused one.
  setClosed(day, 'devices', 'reader-M', true);
  await day.read('E3 M 10:24:00');
  await day.call('AddFileDevice', {
    device_token: 'file',
    device: { device_interface: 'FILE', checkpoints: ['M'] },
  });
  const passings = [{ chip: 'E3', timestamp: at('10:24:00'), device_token: 'file' }];
  await day.call('AddPassingsFromListV2', { passings });
  expect(statusesAt(day, '10:24:00')).toEqual(['DEVICE_CLOSED', 'VALID']);
  await day.call('ChangePassingsStatus', {
    passing_tokens: [day.tokenOf('10:24:00', 'VALID')],
    new_status: 'INVALIDATED_BY_USER',
  });
  setClosed(day, 'devices', 'reader-M', false);
  await day.read('E3 M 10:24:00');
  expect(statusesAt(day, '10:24:00')).toEqual(['DEVICE_CLOSED', 'INVALIDATED_BY_USER']);
});

test('counts a reading that arrives again after its reader was assigned to a checkpoint', async () => {
  const day = await raceDay();
  const reader = day.store.devices.get('reader-M')!;
  const serve = (checkpoints: string[]) => day.store.save({ put: { devices: [{ ...reader, checkpoints }] } });
  serve([]);
  await day.read('E2 M 10:20:00');
  expect(statusesAt(day, '10:20:00')).toEqual(['WRONG_RACE']);
  serve(['M']);
  await day.read('E2 M 10:20:00');
  expect(await day.classified('2')).toContain('M 10:20:00 VALID 1 1200000');
});

test('keeps accepted readings when a runner is moved to another race and back', async () => {
  const day = await raceDay();
  await day.control('ResetRace');
  await day.control('SaveRace', { race: { start_timestamp: at('10:00:00') } });
  setClosed(day, 'races', 'R', true);
  await day.setOpen(true);
  await day.read(...READS);
  await day.setOpen(false);

  const results = await day.results();
  expect(results).toHaveLength(4);
  for (const fields of [
    { race_token: 'R2' },
    { race_token: null },
    { race_token: 'R2' },
    { race_token: 'R' },
  ]) {
    await day.save('2', fields);
  }
  await day.swap('2', '3', 'BIB');
  await day.swap('2', '3', 'BIB');
  await processAgain(day);
  expect(await day.results()).toEqual(results);
  // Readings that arrive too late are refused, even if the runner is moved to another race and back.
  await day.read('E2 M 10:20:00');
  for (const isOpen of [false, true]) {
    await day.setOpen(isOpen);
    await day.save('2', { race_token: 'R2' });
    await day.save('2', { race_token: 'R' });
    expect(statusesAt(day, '10:20:00')).toEqual(['RACE_CLOSED']);
  }
});

test("moves a bib's readings to the participant who is given the bib", async () => {
  const day = await raceDay();
  await day.save('3', { chip: null });
  await day.call('ApplyChipBibReferenceMutation', {
    operation: 'REPLACE',
    references: [{ chip_code: 'E1', bib: '1' }],
  });
  const before = await day.results();
  await day.save('1', { bib: '77', chip: null });
  await day.save('4', { bib: '1' });
  expect((await day.classified('1')).at(-1)).toBe('NOT_STARTED');
  expect((await day.results())[0]).toBe(before[0]);
  expect(day.store.participantByBib('1')?.participant_token).toBe('4');

  // Another table gives the chip to another participant, who also gets the reading and its copy from the backup file.
  await importFiles(day);
  const references = [{ chip_code: 'E1', bib: '3' }];
  await day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references });
  const stored = [...day.store.passings.values()];
  const ofReader = stored.filter(({ chip, device_interface }) => chip === 'E1' && !device_interface);
  const passing_tokens = ofReader.map(({ passing_token }) => passing_token);
  await day.call('ReprocessPassingsV2', { passing_tokens });
  expect((await day.classified('4')).at(-1)).toBe('NOT_STARTED');
});

test('ends the status "not started" when a participant gains readings through a corrected chip', async () => {
  const day = await raceDay();
  const setStatus = (status: string) =>
    day.call('ChangeParticipantsStatus', { participants_tokens: ['4'], new_status: { status } });
  await setStatus('DNS');
  await setStatus('NOT_STARTED');
  await day.save('4', { chip: 'E9' });
  expect((await day.classified('4')).at(-1)).toBe('FINISH');
  await setStatus('NOT_STARTED');
  await day.save('4', { name: 'Ana' });
  expect((await day.classified('4')).at(-1)).toBe('NOT_STARTED');
});

test('keeps readings at the old checkpoint when their reader is moved', async () => {
  const day = await raceDay();
  moveStartToFinish(day);
  const passing_tokens = [day.tokenOf('10:00:05')];
  expect(await day.call('GetPassingsReadElsewhere', { passing_tokens })).toBe(1);
  await day.call('ReprocessPassingsV2', { passing_tokens });
  expect((await day.classified('1'))[0]).toBe('S 10:00:05 VALID 0 5000');

  const again = { passing_tokens: [day.tokenOf('10:00:05', 'VALID')], to_present_checkpoints: true };
  await day.call('ReprocessPassingsV2', again);
  expect(await day.classified('1')).toContain('F 10:00:05 VALID 9999 5000');
  const moved = [day.tokenOf('10:00:05', 'VALID')];
  expect(await day.call('GetPassingsReadElsewhere', { passing_tokens: moved })).toBe(0);
});

test('counts a reading even if its copy from a file is invalidated', async () => {
  const day = await raceDay();
  await importFiles(day);
  const ofFile = [...day.store.passings.values()].filter(
    ({ device_interface }) => device_interface === 'FILE',
  );
  const passing_tokens = ofFile.map(({ passing_token }) => passing_token);
  const results = await day.results();
  await day.call('ChangePassingsStatus', { passing_tokens, new_status: 'INVALIDATED_BY_USER' });
  expect(await day.results()).toEqual(results);
  await processAgain(day);
  expect(await day.results()).toEqual(results);
});

test('keeps manual decisions when several passings are reprocessed together', async () => {
  const day = await raceDay();
  await day.decide('10:30:00', 'INVALIDATED_BY_USER');
  const token = day.tokenOf('10:30:00');
  await day.call('ReprocessPassingsV2', { passing_tokens: [token, day.tokenOf('10:40:00')] });
  expect(statusesAt(day, '10:30:00')).toEqual(['INVALIDATED_BY_USER']);
  await day.call('ReprocessPassingsV2', { passing_tokens: [token] });
  expect(statusesAt(day, '10:30:00')).toEqual(['RE_PROCESSED', 'VALID']);
});

test('keeps manual decisions when a corrected chip-to-bib table moves the readings', async () => {
  const day = await raceDay();
  const saveTable = (bib: string, chip_code = 'E1') =>
    day.call('ApplyChipBibReferenceMutation', {
      operation: 'REPLACE',
      references: [{ chip_code, bib }],
      reprocess_affected_passings: true,
    });
  await day.decide('10:40:00', 'VALIDATED_BY_USER');
  await saveTable('4');
  expect((await day.classified('1')).at(-1)).toBe('NOT_STARTED');
  expect(await day.classified('4')).toContain('F 10:40:00 VALIDATED_BY_USER 9999 2400000');
  await saveTable('1');
  expect(await day.results()).toContain('1 1 2395000');

  await day.read('E99 F 10:50:00');
  await day.decide('10:50:00', 'VALIDATED_BY_USER');
  await saveTable('4', 'E99');
  expect(await day.classified('4')).toContain('F 10:50:00 VALIDATED_BY_USER 9999 3000000');
});
