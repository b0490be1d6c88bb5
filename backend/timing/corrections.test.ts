import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import type { StoredRace } from '../storage/records';
import { at, CLASSICAL, createRaceDay, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

/** The operator's actions identify passings by their time. */
async function raceDay(race: Partial<StoredRace>, reads: readonly string[]) {
  const day = await createRaceDay(backend, race, [
    { bib: '1' },
    { bib: '2', group_id: 'LATE' },
    { bib: '3' },
  ]);
  const isLapsRace = race.timing_format === 'TIME_TRIAL';
  await day.read(...reads);
  const done = async (answer: Promise<unknown>) => expect(await answer).toBe('SUCCESS');
  const setStatus = (new_status: string, times: string[]) =>
    done(
      day.call('ChangePassingsStatus', {
        new_status,
        passing_tokens: times.map((time) => day.tokenOf(time)),
      }),
    );
  return {
    ...day,
    done,
    validate: (...times: string[]) => setStatus('VALIDATED_BY_USER', times),
    invalidate: (...times: string[]) => setStatus('INVALIDATED_BY_USER', times),
    remove: (time: string) =>
      done(day.call('DeletePassings', { participant_token: '-', passing_tokens: [day.tokenOf(time)] })),
    add(bib: string, passing: string, lap: number) {
      const [checkpoint_token, time = ''] = passing.split(' ');
      const named = isLapsRace
        ? { lap_id: 1, virtual_lap: lap, lap_no: lap, closes_lap: true }
        : { lap_id: lap };
      const added = { bib, checkpoint_token, timestamp: at(time), status: 'VALIDATED_BY_USER', ...named };
      return done(day.call('SavePassing', { participant_token: bib, passing: added }));
    },
    type: (bib: string, time: string) =>
      done(day.call('AddFloatingPassingV2', { passing: { bib, timestamp: at(time) } })),
    swap: (mode: string, participant1_bib: string, participant2_bib: string) =>
      done(day.call('SwapParticipantsBibs', { swap_info: { mode, participant1_bib, participant2_bib } })),
    save: (participant_token: string, fields: object) =>
      done(day.call('SaveParticipantInfo', { participant: { participant_token, ...fields } })),
    setParticipantStatus: (token: string, status: string) =>
      done(day.call('ChangeParticipantsStatus', { participants_tokens: [token], new_status: { status } })),
    bounce: (bounce_time: number) =>
      done(day.call('SaveCheckpoint', { checkpoint_token: 'G', checkpoint: { bounce_time } })),
    async outcome() {
      const { checkered_by, checkered_at_ts, checkered_virtual_lap } = day.store.races.get('R')!;
      const flag = `${checkered_by} ${checkered_at_ts?.slice(11, 19)} lap ${checkered_virtual_lap}`;
      return [...(await day.results()), ...(isLapsRace ? [checkered_by ? flag : null] : [])];
    },
  };
}
type Day = Awaited<ReturnType<typeof raceDay>>;

/** A false reading at the finish makes the first runner 18 minutes too fast. */
const TEN_KILOMETRES = [
  ...['E1 S 10:00:05', 'E1 M 10:20:00', 'E1 F 10:30:00', 'E1 F 10:48:00'],
  ...['E2 M 10:21:00', 'E2 F 10:41:00'],
  ...['E3 S 10:00:07', 'E3 M 10:22:00', 'E3 F 10:42:00', 'E3 F 10:42:05'],
];
const TRUE_ORDER = ['3 1 2513000', '2 2 2580000', '1 3 2875000'];

/** All riders continue after their finish. */
const THREE_LAPS = { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true };
const RIDERS = [
  ...['E1 G 10:10:00', 'E1 G 10:20:00', 'E1 G 10:30:00', 'E1 G 10:40:00'],
  ...['E2 G 10:11:00', 'E2 G 10:22:00', 'E2 G 10:33:00', 'E2 G 10:44:00'],
  ...['E3 G 10:15:00', 'E3 G 10:31:00', 'E3 G 10:47:00'],
];

type Correction = [
  name: string,
  correct: (day: Day) => Promise<unknown>,
  outcome: (string | null)[],
  undo: (day: Day) => Promise<unknown>,
];

describe.each<[string, Partial<StoredRace>, string[], Correction[]]>([
  [
    'a classical race',
    CLASSICAL,
    TEN_KILOMETRES,
    [
      [
        'a false finish is invalidated',
        (day) => day.invalidate('10:30:00'),
        TRUE_ORDER,
        (day) => day.validate('10:30:00'),
      ],
      [
        'the true finish is validated instead of the false one',
        (day) => day.validate('10:48:00'),
        TRUE_ORDER,
        (day) => day.invalidate('10:48:00'),
      ],
      [
        'a finish is added by hand, and then another finish is added to correct it',
        async (day) => {
          await day.add('1', 'F 10:35:00', 9999);
          await day.add('1', 'F 10:47:50', 9999);
        },
        ['3 1 2513000', '2 2 2580000', '1 3 2865000'],
        async (day) => {
          await day.remove('10:35:00');
          await day.remove('10:47:50');
        },
      ],
      [
        'a finish is validated after another finish was added by hand',
        async (day) => {
          await day.add('1', 'F 10:35:00', 9999);
          await day.validate('10:48:00');
        },
        TRUE_ORDER,
        async (day) => {
          await day.invalidate('10:48:00');
          await day.remove('10:35:00');
        },
      ],
      [
        'a synthetic start is invalidated',
        (day) => day.invalidate('10:00:00'),
        ['1 1 1795000', '3 2 2513000', '2 - -'],
        (day) => day.validate('10:00:00'),
      ],
      [
        'the synthetic start of a participant in a group is validated',
        (day) => day.validate('10:00:00'),
        ['1 1 1795000', '3 2 2513000', '2 3 2580000'],
        () => Promise.resolve(),
      ],
      [
        'all passings of a runner are validated',
        (day) => day.validate('10:00:07', '10:22:00', '10:42:00', '10:42:05'),
        ['1 1 1795000', '3 2 2513000', '2 3 2580000'],
        (day) => day.invalidate('10:42:05'),
      ],
      [
        'the chip reading beside a typed bib is invalidated',
        async (day) => {
          await day.type('2', '10:40:59');
          await day.invalidate('10:41:00');
        },
        ['1 1 1795000', '3 2 2513000', '2 3 2579000'],
        async (day) => {
          await day.remove('10:40:59');
          await day.validate('10:41:00');
        },
      ],
      [
        'a bib is typed by mistake',
        (day) => day.type('2', '10:30:30'),
        ['1 1 1795000', '2 2 1950000', '3 3 2513000'],
        (day) => day.remove('10:30:30'),
      ],
      [
        'the bibs of two runners are swapped',
        (day) => day.swap('BIB', '1', '2'),
        ['1 1 1795000', '2 2 2460000', '3 3 2513000'],
        (day) => day.swap('BIB', '1', '2'),
      ],
      [
        'the times of two runners are swapped',
        (day) => day.swap('TIME', '1', '2'),
        ['2 1 1795000', '1 2 2460000', '3 3 2513000'],
        (day) => day.swap('TIME', '1', '2'),
      ],
      [
        'the times of two runners are swapped, and another finish is validated',
        async (day) => {
          await day.swap('TIME', '1', '3');
          await day.validate('10:48:00');
        },
        ['1 1 2513000', '2 2 2580000', '3 3 2875000'],
        async (day) => {
          await day.invalidate('10:48:00');
          await day.swap('TIME', '1', '3');
        },
      ],
      [
        'a runner is taken out of the race',
        (day) => day.save('1', { race_token: null }),
        ['3 1 2513000', '2 2 2580000'],
        (day) => day.save('1', { race_token: 'R' }),
      ],
      [
        'a chip is given to another runner',
        async (day) => {
          await day.save('1', { chip: null });
          await day.save('3', { chip: 'E1' });
        },
        ['3 1 1795000', '2 2 2580000'],
        async (day) => {
          await day.save('3', { chip: 'E3' });
          await day.save('1', { chip: 'E1' });
        },
      ],
      [
        'a runner is disqualified',
        (day) => day.setParticipantStatus('1', 'DSQ'),
        ['3 1 2513000', '2 2 2580000', '1 - 1795000'],
        (day) => day.done(day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['1'] })),
      ],
      [
        'a runner gets an individual start time',
        (day) => day.save('3', { individual_start_time: '10:05:00' }),
        ['1 1 1795000', '3 2 2220000', '2 3 2580000'],
        (day) => day.save('3', { individual_start_time: null }),
      ],
      [
        'the gun time is changed',
        (day) => day.done(day.control('SaveRace', { race: { start_timestamp: at('10:00:06') } })),
        ['1 1 1794000', '3 2 2513000', '2 3 2574000'],
        (day) => day.done(day.control('SaveRace', { race: { start_timestamp: at('10:00:00') } })),
      ],
    ],
  ],
  [
    'a three-lap race',
    THREE_LAPS,
    RIDERS,
    [
      [
        'a lap of the winner is invalidated',
        (day) => day.invalidate('10:20:00'),
        [
          '2 1 2100000 780000+660000+660000',
          '1 2 2400000 600000+1200000+600000',
          '3 3 2820000 900000+960000+960000',
          '2 10:33:00 lap 3',
        ],
        (day) => day.validate('10:20:00'),
      ],
      [
        'a false lap is added by hand',
        (day) => day.add('2', 'G 10:16:00', 2),
        [
          '2 1 1440000 780000+300000+360000',
          '1 2 1800000 600000+600000+600000',
          '3 3 1860000 900000+960000',
          '2 10:22:00 lap 3',
        ],
        (day) => day.remove('10:16:00'),
      ],
      [
        'a bib is typed by mistake in the last lap of the winner',
        (day) => day.type('1', '10:25:00'),
        [
          '1 1 1500000 600000+600000+300000',
          '2 2 2100000 780000+660000+660000',
          '3 3 1860000 900000+960000',
          '1 10:25:00 lap 3',
        ],
        (day) => day.remove('10:25:00'),
      ],
      [
        'a bib is typed by mistake after the winner was set by hand',
        async (day) => {
          await day.control('SetParticipantAsWinner', { participant_token: '1' });
          await day.type('1', '10:25:00');
        },
        [
          '1 1 1500000 600000+600000+300000',
          '2 2 2100000 780000+660000+660000',
          '3 3 1860000 900000+960000',
          '1 10:25:00 lap 3',
        ],
        (day) => day.remove('10:25:00'),
      ],
      [
        'the operator confirms a winner who only won because of a double reading',
        async (day) => {
          await day.read('E1 G 10:12:00');
          await day.control('SetParticipantAsWinner', { participant_token: '1' });
        },
        [
          '1 1 1200000 600000+120000+480000',
          '2 2 1440000 780000+660000',
          '3 3 1860000 900000+960000',
          '1 10:20:00 lap 3',
        ],
        (day) => day.invalidate('10:12:00'),
      ],
      [
        'another winner is set after a double reading ended the race a lap too early',
        async (day) => {
          await day.read('E1 G 10:12:00');
          await day.control('SetParticipantAsWinner', { participant_token: '2' });
        },
        [
          '1 1 1200000 600000+120000+480000',
          '2 2 2100000 780000+660000+660000',
          '3 3 2820000 900000+960000+960000',
          '2 10:33:00 lap 3',
        ],
        async (day) => {
          await day.control('SetParticipantAsWinner', { participant_token: '1' });
          await day.invalidate('10:12:00');
        },
      ],
      [
        'the winner is cleared',
        (day) => day.control('RemoveLapsRaceWinner'),
        [
          '1 1 1800000 600000+600000+600000',
          '2 2 2100000 780000+660000+660000',
          '3 3 2820000 900000+960000+960000',
          null,
        ],
        (day) => day.control('SetParticipantAsWinner', { participant_token: '1' }),
      ],
      [
        'another winner is set',
        (day) => day.done(day.control('SetParticipantAsWinner', { participant_token: '2' })),
        [
          '1 1 1800000 600000+600000+600000',
          '2 2 2100000 780000+660000+660000',
          '3 3 1860000 900000+960000',
          '2 10:30:00 lap 3',
        ],
        (day) => day.done(day.control('SetParticipantAsWinner', { participant_token: '1' })),
      ],
      [
        'the winner is disqualified',
        (day) => day.setParticipantStatus('1', 'DSQ'),
        [
          '2 1 2100000 780000+660000+660000',
          '3 2 1860000 900000+960000',
          '1 - 1800000 600000+600000+600000',
          '1 10:30:00 lap 3',
        ],
        (day) => day.done(day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['1'] })),
      ],
      [
        'the winner is set to "not started"',
        (day) => day.setParticipantStatus('1', 'NOT_STARTED'),
        ['2 1 2100000 780000+660000+660000', '3 2 2820000 900000+960000+960000', '2 10:33:00 lap 3'],
        (day) => day.done(day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['1'] })),
      ],
      [
        'a winner set by hand is then set to "not started"',
        async (day) => {
          await day.done(day.control('SetParticipantAsWinner', { participant_token: '1' }));
          await day.setParticipantStatus('1', 'NOT_STARTED');
        },
        ['2 1 2100000 780000+660000+660000', '3 2 2820000 900000+960000+960000', '2 10:33:00 lap 3'],
        (day) => day.done(day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: ['1'] })),
      ],
      [
        'the times of the winner and another rider are swapped',
        (day) => day.swap('TIME', '1', '2'),
        [
          '2 1 1920000 720000+600000+600000',
          '1 2 1980000 660000+660000+660000',
          '3 3 1860000 900000+960000',
          '2 10:30:00 lap 3',
        ],
        (day) => day.swap('TIME', '1', '2'),
      ],
      [
        'the bounce time is made longer',
        (day) => day.bounce(650),
        [
          '2 1 2100000 780000+660000+660000',
          '3 2 2820000 900000+960000+960000',
          '1 3 2400000 1200000+1200000',
          '2 10:33:00 lap 3',
        ],
        (day) => day.bounce(60),
      ],
    ],
  ],
])('%s', (_race, race, reads, corrections) => {
  test.each(corrections)(
    'restores the results when the operator undoes a correction: %s',
    async (_name, correct, outcome, undo) => {
      const day = await raceDay(race, reads);
      const before = await day.outcome();
      await correct(day);
      expect(await day.outcome()).toEqual(outcome);
      await undo(day);
      expect(await day.outcome()).toEqual(before);
    },
  );
});
