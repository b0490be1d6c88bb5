/*
 * Sends the same readings through the backend with one reader at each mat and again with a second
 * reader, and expects equal results after a correction and again after its undo. The helpers of
 * `raceDay` name passings by wall-clock time, because the passing stored for a crossing can differ
 * between the two runs. `outcomes` plays one combination of race, correction and second reader
 * from start to end, and the table of races feeds it. Two further tests cover a reading that
 * arrives after its chip has changed hands and a crossing whose invalidated passing is deleted.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredPassing, StoredRace } from '../storage/records';
import { at, CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

/**
 * These are the suffixes of the device tokens, as in `reader-S`. The list covers both kinds of
 * race, so loops over it also reach mats at which the current race has no readings.
 */
const MATS = ['S', 'M', 'F', 'G'];

/**
 * The first runner is read at the finish ten minutes too early. The third and the fourth runner wear each other's
 * chips.
 */
const TEN_KILOMETRES = [
  ...['E1 S 10:00:05', 'E2 S 10:00:06', 'E3 S 10:00:07', 'E4 S 10:00:08', 'E5 S 10:00:09'],
  ...['E1 M 10:20:00', 'E2 M 10:21:00', 'E3 M 10:22:00', 'E4 M 10:23:00', 'E5 M 10:24:00'],
  ...['E1 F 10:30:00', 'E1 F 10:40:00', 'E2 F 10:41:00', 'E3 F 10:42:00', 'E4 F 10:43:00', 'E5 F 10:44:00'],
];
/** All riders keep riding after they have finished. */
const THREE_LAPS = { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true };
/**
 * Rider 1 is read for the third time at 10:30:00 and rider 2 at 10:33:00. Rider 3 has no reading
 * between 10:15:00 and 10:31:00, which leaves room for the lap added by hand at 10:22:30.
 */
const RIDERS = [
  ...['E1 G 10:10:00', 'E2 G 10:11:00', 'E3 G 10:15:00', 'E1 G 10:20:00', 'E2 G 10:22:00', 'E1 G 10:30:00'],
  ...['E3 G 10:31:00', 'E2 G 10:33:00', 'E1 G 10:40:00', 'E2 G 10:44:00', 'E3 G 10:47:00'],
];

async function raceDay(race: Partial<StoredRace>) {
  const bibs = ['1', '2', '3', '4', '5'];
  const day = await createRaceDay(
    backend,
    race,
    bibs.map((bib) => ({ bib })),
  );
  // `reader-F` becomes `second-F`, the form that `readBy` builds from a device prefix and a
  // checkpoint.
  const readers = [...day.store.devices.values()].map((reader) => ({
    ...reader,
    device_token: reader.device_token.replace('reader', 'second'),
  }));
  // The second devices are stored even for the run with one reader, so the two runs differ in
  // their readings and not in this setup.
  day.store.save({ put: { devices: readers } });
  // Accepts passings less than 500 ms away. A second reader's passing 300 ms off is therefore
  // found, while a repeated reading 2500 ms later is not.
  const tokenAt = (time: string) => {
    const distance = ({ timestamp }: StoredPassing) =>
      Math.abs(wallClockMillis(timestamp)! - wallClockMillis(at(time))!);
    const there = [...day.store.passings.values()].filter((passing) => distance(passing) < 500);
    // Earlier words win: a passing decided by the user comes before one that is merely valid. The
    // empty word matches every status, so any passing nearby serves as the last resort. A passing
    // may appear more than once in the list, which does no harm because only the first entry is
    // used.
    const chosen = ['BY_USER', 'VALID', 'EOTR', ''].flatMap((word) =>
      there.filter(({ status }) => status.includes(word)),
    );
    // Throws if nothing was stored near that time, so a wrong time in a test case fails at once.
    return chosen[0]!.passing_token;
  };
  // Times are looked up when the action runs, so an undo finds the passings as the correction left
  // them.
  const tokensAt = (times: string[]) => ({ passing_tokens: times.map(tokenAt) });
  return {
    ...day,
    /** Each crossing is read several times, after these numbers of milliseconds. */
    async readBy(device: string, reads: string[], ...after: number[]) {
      const passings = reads.flatMap((read) => {
        const [chip, checkpoint, time = ''] = read.split(' ');
        const device_token = `${device}-${checkpoint}`;
        const crossedAt = wallClockMillis(at(time))!;
        // With the delays 300, 2800 and 5300, a crossing at 10:40:00 is sent as 10:40:00.300,
        // 10:40:02.800 and 10:40:05.300.
        return after.map((later) => ({ chip, device_token, timestamp: formatWallClock(crossedAt + later) }));
      });
      // If the second reader's list were refused unnoticed, the day would simply equal the one
      // with a single reader and the comparison would prove nothing.
      expect(await day.call('AddPassingsFromListV2', { passings })).toBe('SUCCESS');
    },
    decide: (new_status: string, ...times: string[]) =>
      day.call('ChangePassingsStatus', { new_status, ...tokensAt(times) }),
    processAgain: (...times: string[]) => day.call('ReprocessPassingsV2', tokensAt(times)),
    processAllAgain: () =>
      day.call('ReprocessPassingsV2', { passing_tokens: [...day.store.passings.keys()] }),
    async purge(device: string) {
      for (const checkpoint of MATS)
        await day.call('PurgeLocalDevicePassings', { device_token: `${device}-${checkpoint}` });
    },
    remove: (...times: string[]) =>
      day.call('DeletePassings', { participant_token: '-', ...tokensAt(times) }),
    // The bib also serves as the participant's token here, as in `save` and `setStatus`. The
    // fields of `lap` are spread last and override the defaults.
    add: (bib: string, passing: string, lap: object) => {
      const [checkpoint_token, time = ''] = passing.split(' ');
      const added = { bib, checkpoint_token, timestamp: at(time), status: 'VALIDATED_BY_USER', ...lap };
      return day.call('SavePassing', { participant_token: bib, passing: added });
    },
    swap: (mode: string, participant1_bib: string, participant2_bib: string) =>
      day.call('SwapParticipantsBibs', { swap_info: { mode, participant1_bib, participant2_bib } }),
    save: (participant_token: string, fields: object) =>
      day.call('SaveParticipantInfo', { participant: { participant_token, ...fields } }),
    setStatus: (token: string, status: string) =>
      day.call('ChangeParticipantsStatus', { participants_tokens: [token], new_status: { status } }),
    saveTable: (...references: object[]) =>
      day.call('ApplyChipBibReferenceMutation', { operation: 'REPLACE', references }),
    async outcome() {
      const { checkered_by, checkered_virtual_lap } = day.store.races.get('R')!;
      const statuses = [...day.store.participants.values()].map(({ bib, status }) => `${bib} ${status}`);
      // Numbers of four or more digits are taken as milliseconds and rounded to seconds, so
      // 2400300 and 2399700 both become 2400. This hides the 300 ms between the readers. Shorter
      // numbers stay as they are.
      const seconds = (row: string) =>
        row.replace(/\d{4,}/g, (millis) => `${Math.round(Number(millis) / 1000)}`);
      return [(await day.results()).map(seconds), statuses, `${checkered_by} ${checkered_virtual_lap}`];
    },
  };
}
type Day = Awaited<ReturnType<typeof raceDay>>;
/**
 * The undo need not restore the first state. Its outcome is only compared with that of the other
 * run, so it may even do nothing.
 */
type Correction = [name: string, correct: (day: Day) => unknown, undo: (day: Day) => unknown];

const CORRECTED_TABLE: Correction = [
  'correcting a chip table and processing its passings again',
  async (day) => {
    await day.saveTable({ chip_code: 'E3', bib: '4' }, { chip_code: 'E4', bib: '3' });
    // These are the crossings of E3 and E4 at S, M and F. One passing is chosen for each, so the
    // repeated readings of the same crossing are not part of the request.
    const counted = ['10:00:07', '10:00:08', '10:22:00', '10:23:00', '10:42:00', '10:43:00'];
    await day.processAgain(...counted);
  },
  () => undefined,
];
const NOT_STARTED: Correction = [
  'setting a finisher to "not started"',
  (day) => day.setStatus('2', 'NOT_STARTED'),
  (day) => day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['2'] }),
];

const READ_AGAIN = [0, 2500, 5000];

interface SecondReader {
  /**
   * The prefix of the second reader's device tokens. `before` sends its readings before the correction, `after` imports
   * them from a file afterwards.
   */
  before?: string;
  after?: string;
  /**
   * Milliseconds added to each of the second reader's readings. The amount must stay below 500
   * either way, or `tokenAt` and the rounding in `outcome` no longer bridge the difference.
   */
  later: number;
  /** A further action that must not change the results. */
  then?: (day: Day) => Promise<unknown>;
}

/**
 * The sign of `later` decides which reader saw a crossing first, regardless of arrival: with -300
 * the earlier reading is the one that reaches the backend last.
 */
const SECOND_READER: [string, SecondReader][] = [
  ['live, a little later', { before: 'second', later: 300 }],
  ['live, a little earlier', { before: 'second', later: -300 }],
  ['in a file that comes later', { after: 'file', later: 300 }],
  ['in a file with earlier times', { after: 'file', later: -300 }],
  [
    'in a file with earlier times, and everything is processed again',
    { after: 'file', later: -300, then: (day) => day.processAllAgain() },
  ],
  ['live, and is purged', { before: 'second', later: -300, then: (day) => day.purge('second') }],
  [
    'in a file, and the first reader is purged',
    { after: 'file', later: -300, then: (day) => day.purge('reader') },
  ],
];

/**
 * Each call plays a new day, so a correction cannot leak into the next combination.
 */
async function outcomes(
  race: Partial<StoredRace>,
  reads: string[],
  [, correct, undo]: Correction,
  { before, after, later, then }: SecondReader,
) {
  const day = await raceDay(race);
  // For -300 this gives -300, 2200 and 4700.
  const bySecond = READ_AGAIN.map((millis) => millis + later);
  await day.readBy('reader', reads, ...READ_AGAIN);
  if (before) await day.readBy(before, reads, ...bySecond);
  await correct(day);
  if (after) {
    // The file devices are added before their readings are sent, since `raceDay` only stores the
    // `second` ones.
    for (const checkpoint of MATS) {
      const device = { device_interface: 'FILE', checkpoints: [checkpoint] };
      await day.call('AddFileDevice', { device_token: `${after}-${checkpoint}`, device });
    }
    await day.readBy(after, reads, ...bySecond);
  }
  await then?.(day);
  // Must be taken before the undo, which changes the same store.
  const corrected = await day.outcome();
  await undo(day);
  return { corrected, undone: await day.outcome() };
}

describe.each<[string, Partial<StoredRace>, string[], Correction[]]>([
  [
    'a classical race',
    CLASSICAL,
    TEN_KILOMETRES,
    [
      ['doing nothing', () => undefined, () => undefined],
      [
        'invalidating a false finish',
        (day) => day.decide('INVALIDATED_BY_USER', '10:30:00'),
        (day) => day.decide('VALIDATED_BY_USER', '10:30:00'),
      ],
      [
        'validating a later finish',
        (day) => day.decide('VALIDATED_BY_USER', '10:40:00'),
        (day) => day.decide('INVALIDATED_BY_USER', '10:40:00'),
      ],
      [
        'invalidating a finish and validating it again',
        async (day) => {
          await day.decide('INVALIDATED_BY_USER', '10:41:00');
          // The second lookup prefers the passing decided by the user, so it returns to the one
          // just invalidated even if another reading of the crossing now counts.
          await day.decide('VALIDATED_BY_USER', '10:41:00');
        },
        (day) => day.decide('INVALIDATED_BY_USER', '10:41:00'),
      ],
      [
        'adding a finish by hand',
        (day) => day.add('2', 'F 10:40:50', { lap_id: 9999 }),
        (day) => day.remove('10:40:50'),
      ],
      [
        'typing a bib and invalidating it',
        async (day) => {
          // This lies 1.6 seconds before the finish at 10:41:00, far enough for `tokenAt` to tell
          // them apart.
          await day.call('AddFloatingPassingV2', { passing: { bib: '2', timestamp: at('10:40:58.400') } });
          await day.decide('INVALIDATED_BY_USER', '10:40:58.400');
        },
        (day) => day.remove('10:40:58.400'),
      ],
      ['swapping times', (day) => day.swap('TIME', '2', '3'), (day) => day.swap('TIME', '2', '3')],
      ['swapping bibs', (day) => day.swap('BIB', '2', '3'), (day) => day.swap('BIB', '2', '3')],
      [
        'giving a chip to another runner',
        async (day) => {
          // The chip is taken from runner 2 before runner 3 gets it, and the undo frees it first
          // as well, so E2 never has two wearers.
          await day.save('2', { chip: null });
          await day.save('3', { chip: 'E2' });
        },
        async (day) => {
          await day.save('3', { chip: 'E3' });
          await day.save('2', { chip: 'E2' });
        },
      ],
      CORRECTED_TABLE,
      NOT_STARTED,
    ],
  ],
  [
    'a race in which the last start counts',
    { ...CLASSICAL, start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' },
    TEN_KILOMETRES,
    [CORRECTED_TABLE, NOT_STARTED],
  ],
  [
    'a three-lap race',
    THREE_LAPS,
    RIDERS,
    [
      [
        'invalidating a lap of the winner',
        (day) => day.decide('INVALIDATED_BY_USER', '10:20:00'),
        (day) => day.decide('VALIDATED_BY_USER', '10:20:00'),
      ],
      ['swapping times', (day) => day.swap('TIME', '1', '2'), (day) => day.swap('TIME', '1', '2')],
      [
        'adding a lap by hand',
        (day) => day.add('3', 'G 10:22:30', { lap_id: 2, virtual_lap: 2, lap_no: 2, closes_lap: true }),
        (day) => day.remove('10:22:30'),
      ],
      [
        'clearing the winner',
        (day) => day.control('RemoveLapsRaceWinner'),
        (day) => day.control('SetParticipantAsWinner', { participant_token: '1' }),
      ],
    ],
  ],
])('with two readers at each mat, the results of %s', (_race, race, reads, corrections) => {
  test.each(corrections)('match those with one reader after %s', async (...correction) => {
    // Without `before` and `after`, only the first reader sends anything, which gives the
    // reference.
    const one = await outcomes(race, reads, correction, { later: 0 });
    for (const [name, second] of SECOND_READER) {
      // The name is the failure message and tells which kind of second reader broke the match.
      expect(await outcomes(race, reads, correction, second), name).toEqual(one);
    }
  });
});

test.each<[string, (day: Day) => Promise<unknown>]>([
  [
    'has been replaced since then',
    async (day) => {
      await day.save('1', { chip: 'E11' });
      await day.read('E11 F 10:40:00');
    },
  ],
  [
    'is now worn in a later race',
    async (day) => {
      const race = day.store.races.get('R')!;
      const later = { race_token: 'R2', name: 'Afternoon', start_timestamp: at('15:00:00') };
      // The later race is a copy of the first with its own token, name and start, so both exist
      // when runner 5 takes over the chip.
      day.store.save({ put: { races: [{ ...race, ...later }] } });
      await day.read('E1 F 10:40:00');
      await day.save('1', { chip: null });
      await day.save('5', { chip: 'E1', race_token: 'R2' });
      await day.read('E1 S 15:00:05');
    },
  ],
])(
  "assigns a late reading to the chip's wearer at the time of the reading, even if the chip %s",
  async (_, hand) => {
    const day = await raceDay(CLASSICAL);
    await day.read('E1 S 10:00:05');
    await hand(day);
    // The reading is sent last but lies between the start and the finish. By now E1 belongs to
    // nobody or to runner 5, yet it must count for runner 1.
    await day.readBy('second', ['E1 M 10:20:00'], 0);
    // The last number is the time since 10:00:00 in milliseconds: 20 minutes are 1200000.
    expect(await day.classified('1')).toEqual([
      'S 10:00:05 VALID 0 5000',
      'M 10:20:00 VALID 1 1200000',
      'F 10:40:00 VALID 9999 2400000',
      'FINISH',
    ]);
  },
);

test('keeps a crossing invalid after its invalidated passing is deleted', async () => {
  const day = await raceDay(CLASSICAL);
  // Each crossing is read twice, so a second reading at 10:30:02.500 remains when the first is
  // invalidated. It must not turn into a finish.
  await day.readBy('reader', ['E1 S 10:00:05', 'E1 F 10:30:00'], 0, 2500);
  await day.decide('INVALIDATED_BY_USER', '10:30:00');
  // The token is kept now, because the passing is deleted only after the manual one has been
  // added.
  const [refused] = [...day.store.passings.values()].filter(({ status }) => status.startsWith('INVALIDATED'));
  const isFinished = () => day.store.participants.get('1')!.status === 'FINISH';
  expect(isFinished()).toBe(false);
  // The operator adds a passing because somebody saw the runner there.
  const passing = { bib: '1', timestamp: at('10:30:01') };
  await day.call('AddManualPassingV2', { checkpoint_token: 'F', passing });
  expect(isFinished()).toBe(true);
  await day.call('DeletePassings', { participant_token: '-', passing_tokens: [refused!.passing_token] });
  expect(isFinished()).toBe(true);
  // The manual passing is a full second from the refused one and 1.5 seconds from the repeated
  // reading, so only it is removed. The remaining reading must still not finish the runner.
  await day.remove('10:30:01');
  expect(isFinished()).toBe(false);
});
