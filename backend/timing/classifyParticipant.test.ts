import { expect, test } from 'vitest';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { classifyParticipant } from './classifyParticipant';

const DAY = '2025-06-01T';
/** "10:00:05" or "10:00:05.250" on the day of the race. */
const at = (time: string) => `${DAY}${time}${time.includes('.') ? '' : '.000'}`;

const start = { checkpoint_token: 'S', checkpoint_type: 'START', lap_id: 0 };
const intermediate = (checkpoint_token: string, lap_id: number) => ({
  checkpoint_token,
  checkpoint_type: 'INTERMEDIATE',
  lap_id,
});
const finish = { checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999 };

/** Out of the water over the mat, away by bike, and over the mat again before and after the second change. */
const TRIATHLON = [
  ...[start, intermediate('C', 1), intermediate('M', 2)],
  ...[intermediate('C', 3), intermediate('C', 4), finish],
];

/** Four rounds over one mat, which is also start and finish. */
const ROUNDS = [start, intermediate('F', 1), intermediate('F', 2), intermediate('F', 3), finish].map(
  (entry) => ({ ...entry, checkpoint_token: 'F' }),
);

const ONE_LINE = [{ ...start, checkpoint_token: 'F' }, finish];

const START_REQUIRED = { auto_create_missing_start: false, allow_finish_without_start: false };

const CLASSICAL: StoredRace = {
  race_token: 'R',
  timing_format: 'CLASSICAL',
  start_timestamp: at('10:00:00'),
  start_mode: 'INDIVIDUAL',
  start_creation_mode: 'RACE_START_TIME',
  auto_create_missing_start: true,
  allow_finish_without_start: true,
  checkpoints: [start, intermediate('M', 1), finish],
};
const LAPS: StoredRace = {
  race_token: 'R',
  timing_format: 'TIME_TRIAL',
  start_timestamp: at('10:00:00'),
  start_mode: 'INDIVIDUAL',
  checkpoints: [
    { checkpoint_token: 'X', checkpoint_type: 'SECTOR', lap_id: 1, sector_seq: 1, closes_lap: false },
    { checkpoint_token: 'G', checkpoint_type: 'LAP_GATE', lap_id: 1, sector_seq: 2, closes_lap: true },
  ],
};
const checkpointsWith = (bounce_time: number) =>
  new Map<string, StoredCheckpoint>(
    ['S', 'M', 'F', 'C', 'X', 'G'].map((token) => [token, { checkpoint_token: token, bounce_time }]),
  );

interface Case {
  race?: Partial<StoredRace>;
  participant?: Partial<StoredParticipant>;
  offset?: number;
  /** Of every checkpoint, in seconds. */
  bounce?: number;
  /** "F 10:40:00", each read by the checkpoint's own device; with what the operator did to it. */
  reads: (string | [string, Partial<StoredPassing>])[];
}

let lastToken = 1000;
function passing([read, changes]: [string, Partial<StoredPassing>]): StoredPassing {
  const [checkpoint = '', time = ''] = read.split(' ');
  lastToken += 1;
  return {
    passing_token: String(lastToken),
    participant_token: 'P',
    race_token: 'R',
    checkpoint_token: checkpoint,
    device_token: `reader-${checkpoint}`,
    bib: null,
    chip: 'E1',
    timestamp: at(time),
    status: '',
    type: 'LOCAL',
    ...changes,
  };
}

/** Kept of somebody whom the reader saw there without a break. */
const stay =
  (checkpoint: string) =>
  (time: string): [string, Partial<StoredPassing>] => [`${checkpoint} ${time}`, { is_staying: true }];

function timingOf({ race, participant, offset = 0, bounce = 60, reads }: Case, format = CLASSICAL) {
  return {
    participant: { participant_token: 'P', race_token: 'R', ...participant },
    race: { ...format, ...race },
    passings: reads.map((read) => passing(typeof read === 'string' ? [read, {}] : read)),
    checkpoints: checkpointsWith(bounce),
    devices: new Map(),
    groupOffsetSeconds: offset,
  };
}

/** The decisions in time order, "F 10:40:00 VALID 9999", then the participant's status. */
function decide(timing: ReturnType<typeof timingOf>): string[] {
  const { changed, missingStart, participantStatus } = classifyParticipant(timing);
  const decided = new Map(timing.passings.map((stored) => [stored.passing_token, stored]));
  for (const each of changed) decided.set(each.passing_token, each);
  const lines = [...decided.values()].map((each) => {
    const lap = [each.lap_id, each.tt_initial_section ? 'initial' : null].filter((part) => part != null);
    return [each.timestamp.slice(11).replace('.000', ''), each.checkpoint_token, each.status, ...lap].join(
      ' ',
    );
  });
  if (missingStart) lines.push(`${missingStart.timestamp.slice(11, 19)} S ${missingStart.status} 0 new`);
  return [...lines.sort(), participantStatus];
}

test.each<[string, Case, string[]]>([
  [
    'an individual start; what was read before it does not swallow the start',
    {
      participant: { individual_start_time: '10:05:00' },
      offset: -600,
      reads: ['S 10:04:58', 'S 10:05:01', 'F 10:45:00'],
    },
    ['10:04:58 S TIME_INVALID', '10:05:01 S VALID 0', '10:45:00 F VALID 9999', 'FINISH'],
  ],
  [
    'a missing start is created',
    { reads: ['F 10:41:00'] },
    ['10:00:00 S SYNTHETIC_START_CREATED 0 new', '10:41:00 F VALID 9999', 'FINISH'],
  ],
  [
    'a created start carries the group offset where the own start time cancels it',
    { participant: { individual_start_time: '10:05:00' }, offset: 120, reads: ['F 10:41:00'] },
    ['10:07:00 S SYNTHETIC_START_CREATED 0 new', '10:41:00 F VALID 9999', 'FINISH'],
  ],
  [
    'the real start replaces the created one',
    {
      reads: [
        'F 10:41:00',
        ['S 10:00:00', { type: 'SYSTEM', status: 'SYNTHETIC_START_CREATED' }],
        'S 10:00:10',
      ],
    },
    [
      '10:00:00 S INVALIDATED_BY_POLICY',
      '10:00:10 S VALIDATED_BY_POLICY 0',
      '10:41:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'a created start that the operator refused is not made again',
    {
      race: { allow_finish_without_start: false },
      reads: ['F 10:41:00', ['S 10:00:00', { type: 'SYSTEM', status: 'INVALIDATED_BY_USER' }]],
    },
    ['10:00:00 S INVALIDATED_BY_USER', '10:41:00 F BLOCKED_MISSING_START', 'NOT_STARTED'],
  ],
  [
    'a finish counts without a start where the race allows it',
    { race: { auto_create_missing_start: false }, reads: ['F 10:41:00'] },
    ['10:41:00 F VALID 9999', 'FINISH'],
  ],
  [
    'double reads',
    {
      reads: [
        'S 10:00:05',
        'F 10:40:00',
        'F 10:40:04',
        'F 10:40:09.999',
        'F 10:40:10',
        'F 10:40:59.999',
        'F 10:41:05',
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:40:00 F VALID 9999',
      '10:40:04 F BOUNCED_BY_DEVICE',
      '10:40:09.999 F BOUNCED_BY_DEVICE',
      '10:40:10 F BOUNCED_BY_CHECKPOINT',
      '10:40:59.999 F BOUNCED_BY_CHECKPOINT',
      '10:41:05 F EOTR',
      'FINISH',
    ],
  ],
  [
    'double reads after the operator refused the first one',
    {
      reads: [
        'S 10:00:05',
        ['F 10:40:00', { status: 'INVALIDATED_BY_USER' }],
        'F 10:40:04',
        'F 10:40:09.999',
        'F 10:40:10',
        'F 10:40:59.999',
        'F 10:41:00',
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:40:00 F INVALIDATED_BY_USER',
      '10:40:04 F VALID 9999',
      '10:40:09.999 F BOUNCED_BY_DEVICE',
      '10:40:10 F BOUNCED_BY_DEVICE',
      '10:40:59.999 F BOUNCED_BY_CHECKPOINT',
      '10:41:00 F BOUNCED_BY_CHECKPOINT',
      'FINISH',
    ],
  ],
  [
    'the last start counts',
    {
      race: { start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' },
      reads: ['S 10:00:02', 'S 10:00:30', 'S 10:03:00', 'M 10:20:00', 'S 11:30:00'],
    },
    [
      '10:00:02 S INVALIDATED_BY_POLICY 0',
      '10:00:30 S INVALIDATED_BY_POLICY 0',
      '10:03:00 S VALIDATED_BY_POLICY 0',
      '10:20:00 M VALID 1',
      '11:30:00 S EOTR',
      'IN_RACE',
    ],
  ],
  [
    'a checkpoint passed twice, its earlier reading uploaded last',
    {
      race: { checkpoints: [start, intermediate('C', 1), intermediate('C', 2), finish] },
      reads: ['S 10:00:05', 'C 10:40:00', 'F 11:00:00', 'C 10:20:00'],
    },
    ['10:00:05 S VALID 0', '10:20:00 C VALID 1', '10:40:00 C VALID 2', '11:00:00 F VALID 9999', 'FINISH'],
  ],
  [
    'who was missed at a checkpoint and passes it on his way back from the finish has no time there',
    { reads: ['S 10:00:05', 'F 10:40:00', 'M 10:50:00', 'M 10:55:00'] },
    ['10:00:05 S VALID 0', '10:40:00 F VALID 9999', '10:50:00 M EOTR', '10:55:00 M EOTR', 'FINISH'],
  ],
  [
    'start and finish on one mat: a lone reading is no finish',
    { race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] }, reads: ['S 10:40:00'] },
    ['10:40:00 S VALID 0', 'IN_RACE'],
  ],
  [
    'and becomes the finish when the start is added by hand',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:40:00', ['S 10:00:03', { status: 'VALIDATED_BY_USER', lap_by_hand: { lap_id: 0 } }]],
    },
    ['10:00:03 S VALIDATED_BY_USER 0', '10:40:00 S VALID 9999', 'FINISH'],
  ],
  [
    'a finish given by hand is not taken by a reading that comes before it',
    {
      reads: [
        'S 10:00:05',
        ['F 10:40:00', { status: 'VALIDATED_BY_USER', lap_by_hand: { lap_id: 9999 } }],
        'F 10:38:00',
      ],
    },
    ['10:00:05 S VALID 0', '10:38:00 F EOTR', '10:40:00 F VALIDATED_BY_USER 9999', 'FINISH'],
  ],
  [
    'a finish by hand keeps the start and the splits, however often he passed the finish before',
    {
      reads: [
        ...['S 10:00:05', 'M 10:20:00', 'F 10:40:00', 'F 10:42:00', 'F 10:44:00'],
        ['F 10:46:00', { status: 'VALIDATED_BY_USER' }],
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:20:00 M VALID 1',
      '10:40:00 F EOTR',
      '10:42:00 F EOTR',
      '10:44:00 F EOTR',
      '10:46:00 F VALIDATED_BY_USER 9999',
      'FINISH',
    ],
  ],
  [
    'the latest word on a finish holds, and the one before it counts again without it',
    {
      reads: [
        'S 10:00:05',
        ['F 10:30:00', { status: 'VALIDATED_BY_USER', validation: 1 }],
        ['F 10:40:00', { status: 'EOTR', validation: 3, lap_by_hand: { lap_id: 9999 } }],
        ['F 10:50:00', { status: 'VALIDATED_BY_USER', validation: 2 }],
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:30:00 F EOTR',
      '10:40:00 F VALIDATED_BY_USER 9999',
      '10:50:00 F EOTR',
      'FINISH',
    ],
  ],
  [
    'a lap added by hand takes it from the reading just before, and leaves the next lap alone',
    {
      race: { checkpoints: [start, intermediate('C', 1), intermediate('C', 2), finish] },
      reads: [
        'S 10:00:05',
        'C 10:19:58',
        ['C 10:20:00', { status: 'VALIDATED_BY_USER', lap_by_hand: { lap_id: 1 } }],
        'C 10:40:00',
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:19:58 C EOTR',
      '10:20:00 C VALIDATED_BY_USER 1',
      '10:40:00 C VALID 2',
      'IN_RACE',
    ],
  ],
  [
    'a missed lap that is added before another one leaves the reading between them its lap',
    {
      race: { checkpoints: ROUNDS },
      reads: [
        'F 10:00:05',
        ['F 10:10:00', { status: 'VALIDATED_BY_USER', validation: 2, lap_by_hand: { lap_id: 1 } }],
        'F 10:20:00',
        ['F 10:30:00', { status: 'VALIDATED_BY_USER', validation: 1, lap_by_hand: { lap_id: 2 } }],
        'F 10:40:00',
      ],
    },
    [
      '10:00:05 F VALID 0',
      '10:10:00 F VALIDATED_BY_USER 1',
      '10:20:00 F VALID 2',
      '10:30:00 F VALIDATED_BY_USER 3',
      '10:40:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'a lap added behind a double reading goes back with the others when that is refused',
    {
      race: { checkpoints: ROUNDS },
      reads: [
        'F 10:00:05',
        'F 10:10:00',
        ['F 10:11:10', { status: 'INVALIDATED_BY_USER' }],
        ['F 10:20:00', { status: 'VALIDATED_BY_USER', validation: 1, lap_by_hand: { lap_id: 3 } }],
        'F 10:30:00',
        'F 10:40:00',
      ],
    },
    [
      '10:00:05 F VALID 0',
      '10:10:00 F VALID 1',
      '10:11:10 F INVALIDATED_BY_USER',
      '10:20:00 F VALIDATED_BY_USER 2',
      '10:30:00 F VALID 3',
      '10:40:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'a lap added by hand keeps its name where one before it was missed, also with a reading just before',
    {
      race: { checkpoints: ROUNDS },
      reads: [
        'F 10:00:05',
        'F 10:19:50',
        ['F 10:20:00', { status: 'VALIDATED_BY_USER', validation: 1, lap_by_hand: { lap_id: 2 } }],
        'F 10:30:00',
        'F 10:40:00',
      ],
    },
    [
      '10:00:05 F VALID 0',
      '10:19:50 F EOTR',
      '10:20:00 F VALIDATED_BY_USER 2',
      '10:30:00 F VALID 3',
      '10:40:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'a reading that is validated though its checkpoint was passed often enough takes the last lap there',
    {
      race: { checkpoints: [start, intermediate('C', 1), intermediate('C', 2), finish] },
      reads: [
        'S 10:00:05',
        'C 10:10:00',
        'C 10:20:00',
        ['C 10:40:00', { status: 'VALIDATED_BY_USER' }],
        'F 11:00:00',
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:10:00 C VALID 1',
      '10:20:00 C EOTR',
      '10:40:00 C VALIDATED_BY_USER 2',
      '11:00:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'a double reading that is validated takes the lap of the first one',
    {
      race: { checkpoints: [start, intermediate('C', 1), intermediate('C', 2), finish] },
      reads: [
        'S 10:00:05',
        ['C 10:20:00', { status: 'VALIDATED_BY_USER', validation: 1, lap_by_hand: { lap_id: 1 } }],
        'C 10:20:10',
        ['C 10:20:30', { status: 'VALIDATED_BY_USER', validation: 2 }],
        'C 10:40:00',
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:20:00 C EOTR',
      '10:20:10 C EOTR',
      '10:20:30 C VALIDATED_BY_USER 1',
      '10:40:00 C VALID 2',
      'IN_RACE',
    ],
  ],
  [
    'a mat that is read once more does not skip what is passed only afterwards',
    {
      race: { checkpoints: TRIATHLON },
      reads: [
        ...['S 10:00:05', 'C 10:25:00', 'C 10:26:08', 'M 10:28:00'],
        ...['C 11:30:00', 'C 11:32:00', 'F 11:57:00'],
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:25:00 C VALID 1',
      '10:26:08 C EOTR',
      '10:28:00 M VALID 2',
      '11:30:00 C VALID 3',
      '11:32:00 C VALID 4',
      '11:57:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'but it does where the checkpoint between was missed',
    {
      race: { checkpoints: TRIATHLON },
      reads: ['S 10:00:05', 'C 10:25:00', 'C 11:30:00', 'C 11:32:00', 'F 11:57:00'],
    },
    [
      '10:00:05 S VALID 0',
      '10:25:00 C VALID 1',
      '11:30:00 C VALID 3',
      '11:32:00 C VALID 4',
      '11:57:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'one line for start and finish: who stands about at the start has not finished',
    {
      race: { checkpoints: [start, intermediate('M', 1), { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:00:05', 'S 10:01:10', 'M 10:20:00', 'S 10:40:00'],
    },
    ['10:00:05 S VALID 0', '10:01:10 S EOTR', '10:20:00 M VALID 1', '10:40:00 S VALID 9999', 'FINISH'],
  ],
  [
    'nor has who stands about there after a round',
    {
      race: {
        checkpoints: [
          ...[start, intermediate('M', 1), intermediate('S', 2), intermediate('M', 3)],
          { ...finish, checkpoint_token: 'S' },
        ],
      },
      reads: ['S 10:00:05', 'M 10:10:00', 'S 10:20:00', 'S 10:24:00', 'M 10:32:00', 'S 10:42:00'],
    },
    [
      '10:00:05 S VALID 0',
      '10:10:00 M VALID 1',
      '10:20:00 S VALID 2',
      '10:24:00 S EOTR',
      '10:32:00 M VALID 3',
      '10:42:00 S VALID 9999',
      'FINISH',
    ],
  ],
  [
    'and a finisher who walks back along the course keeps his finish',
    {
      race: { checkpoints: [start, intermediate('M', 1), { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:00:05', 'S 10:40:00', 'M 10:50:00', 'S 11:00:00'],
    },
    ['10:00:05 S VALID 0', '10:40:00 S VALID 9999', '10:50:00 M EOTR', '11:00:00 S EOTR', 'FINISH'],
  ],
  [
    'a wave that waits beside the line starts when it crosses it after its own start',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      offset: -600,
      reads: ['S 10:05:00', 'S 10:07:10', 'S 10:09:50', 'S 10:10:04', 'S 10:10:30', 'S 10:50:00'],
    },
    [
      '10:05:00 S INVALIDATED_BY_POLICY 0',
      '10:07:10 S INVALIDATED_BY_POLICY 0',
      '10:09:50 S INVALIDATED_BY_POLICY 0',
      '10:10:04 S VALIDATED_BY_POLICY 0',
      '10:10:30 S BOUNCED_BY_CHECKPOINT',
      '10:50:00 S VALID 9999',
      'FINISH',
    ],
  ],
  [
    'who waited on the mat and left it just before his wave, since its gun was noted late, has started then',
    {
      offset: -600,
      reads: ['S 10:09:20', ...['10:09:40', '10:09:52', '10:09:59'].map(stay('S')), 'F 10:50:00'],
    },
    [
      '10:09:20 S INVALIDATED_BY_POLICY 0',
      '10:09:40 S BOUNCED_BY_CHECKPOINT',
      '10:09:52 S INVALIDATED_BY_POLICY 0',
      '10:09:59 S VALIDATED_BY_POLICY 0',
      '10:50:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'also where one reader serves start and finish',
    {
      offset: -600,
      reads: ['10:05:00', '10:10:04', '10:50:00'].map((time) => [
        `- ${time}`,
        { checkpoint_choice: ['S', 'F'] },
      ]),
    },
    [
      '10:05:00 S INVALIDATED_BY_POLICY 0',
      '10:10:04 S VALIDATED_BY_POLICY 0',
      '10:50:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'who stays beside the reader of start and finish has not finished',
    {
      reads: ['10:00:05', '10:00:14', '10:01:10', '10:25:00'].map((time) => [
        `- ${time}`,
        { checkpoint_choice: ['S', 'F'] },
      ]),
    },
    [
      '10:00:05 S VALID 0',
      '10:00:14 S BOUNCED_BY_DEVICE',
      '10:01:10 S EOTR',
      '10:25:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'who stays beside a line that is start and finish has not finished',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:00:05', ...['10:00:14', '10:00:50', '10:01:10', '10:01:30'].map(stay('S')), 'S 10:25:00'],
    },
    [
      '10:00:05 S VALID 0',
      '10:00:14 S BOUNCED_BY_DEVICE',
      '10:00:50 S BOUNCED_BY_CHECKPOINT',
      '10:01:10 S BOUNCED_BY_CHECKPOINT',
      '10:01:30 S BOUNCED_BY_CHECKPOINT',
      '10:25:00 S VALID 9999',
      'FINISH',
    ],
  ],
  [
    'who left a little before his start over the one line has finished when he comes back',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 09:59:58', 'S 10:25:00'],
    },
    [
      '09:59:58 S TIME_INVALID',
      '10:00:00 S SYNTHETIC_START_CREATED 0 new',
      '10:25:00 S VALID 9999',
      'FINISH',
    ],
  ],
  [
    'but whoever ran with an earlier wave has finished',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      offset: -600,
      reads: ['S 10:00:05', 'S 10:00:07', 'S 10:25:00'],
    },
    ['10:00:05 S VALID 0', '10:00:07 S BOUNCED_BY_DEVICE', '10:25:00 S VALID 9999', 'FINISH'],
  ],
  [
    'nor has he started at the finish who was missed at the start, and walks back over the one line',
    {
      race: { checkpoints: [start, intermediate('M', 1), { ...finish, checkpoint_token: 'S' }] },
      reads: ['M 10:20:00', 'S 10:40:00', 'S 10:50:00'],
    },
    [
      '10:00:00 S SYNTHETIC_START_CREATED 0 new',
      '10:20:00 M VALID 1',
      '10:40:00 S VALID 9999',
      '10:50:00 S EOTR',
      'FINISH',
    ],
  ],
  [
    'who crosses a finish beside the start on his way out has not finished',
    { reads: ['S 10:00:05', 'F 10:00:10', 'M 10:20:00', 'F 10:40:00'] },
    ['10:00:05 S VALID 0', '10:00:10 F EOTR', '10:20:00 M VALID 1', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'also before anything else is read of him',
    { reads: ['S 10:00:05', 'F 10:00:10'] },
    ['10:00:05 S VALID 0', '10:00:10 F EOTR', 'IN_RACE'],
  ],
  [
    'nor who crosses it on his way to the start',
    { reads: ['F 10:03:02', 'S 10:03:07'] },
    ['10:03:02 F EOTR', '10:03:07 S VALID 0', 'IN_RACE'],
  ],
  [
    'but a finisher who was missed at the start has, though he walks on over it and back',
    { reads: ['F 10:40:00', 'S 10:40:15', 'F 10:50:00'] },
    [
      '10:00:00 S SYNTHETIC_START_CREATED 0 new',
      '10:40:00 F VALID 9999',
      '10:40:15 S EOTR',
      '10:50:00 F EOTR',
      'FINISH',
    ],
  ],
  [
    'also in a race of a few minutes',
    { reads: ['F 10:03:02', 'S 10:06:03', 'F 10:08:03'] },
    [
      '10:00:00 S SYNTHETIC_START_CREATED 0 new',
      '10:03:02 F VALID 9999',
      '10:06:03 S EOTR',
      '10:08:03 F EOTR',
      'FINISH',
    ],
  ],
  [
    'and in one of less',
    { reads: ['F 10:01:20', 'S 10:03:10'] },
    ['10:00:00 S SYNTHETIC_START_CREATED 0 new', '10:01:20 F VALID 9999', '10:03:10 S EOTR', 'FINISH'],
  ],
  [
    'nor does he start anew on one line, when he crosses it again',
    {
      race: { checkpoints: [start, intermediate('M', 1), { ...finish, checkpoint_token: 'S' }] },
      reads: ['M 10:02:20', 'S 10:04:50', 'S 10:08:00'],
    },
    [
      ...['10:00:00 S SYNTHETIC_START_CREATED 0 new', '10:02:20 M VALID 1', '10:04:50 S VALID 9999'],
      ...['10:08:00 S EOTR', 'FINISH'],
    ],
  ],
  [
    'but who comes late, and passes a finish and a split before he starts, is still to finish',
    { reads: ['F 10:01:20', 'M 10:01:50', 'S 10:03:10', 'M 10:20:00', 'F 10:40:00'] },
    [
      ...['10:01:20 F EOTR', '10:01:50 M EOTR', '10:03:10 S VALID 0', '10:20:00 M VALID 1'],
      ...['10:40:00 F VALID 9999', 'FINISH'],
    ],
  ],
  [
    'a mat of the second half that lies beside the start takes its time when it is passed again',
    {
      race: { checkpoints: [start, intermediate('M', 1), intermediate('C', 2), finish] },
      reads: ['S 10:00:05', 'C 10:00:12', 'M 10:20:00', 'C 10:30:00', 'F 10:40:00'],
    },
    [
      '10:00:05 S VALID 0',
      '10:00:12 C EOTR',
      '10:20:00 M VALID 1',
      '10:30:00 C VALID 2',
      '10:40:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'a bib typed just after the chip was read is the same passing',
    {
      race: { start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' },
      reads: [
        'S 10:00:05',
        ['- 10:00:30', { checkpoint_choice: [], type: 'FLOATING' }],
        'M 10:20:00',
        ['- 10:20:02', { checkpoint_choice: [], type: 'FLOATING' }],
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:00:30 S BOUNCED_BY_CHECKPOINT',
      '10:20:00 M VALID 1',
      '10:20:02 M BOUNCED_BY_CHECKPOINT',
      'IN_RACE',
    ],
  ],
  [
    'of a bib typed before the chip is read the reading counts, also at the start',
    {
      reads: [
        ['- 10:00:04', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
        'S 10:00:05',
        ['- 10:39:41', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
        'F 10:40:01',
      ],
    },
    [
      '10:00:04 S BOUNCED_BY_CHECKPOINT',
      '10:00:05 S VALID 0',
      '10:39:41 F BOUNCED_BY_CHECKPOINT',
      '10:40:01 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'also of a reading that only a closed race has refused, in which he stood until then',
    {
      reads: [
        'S 10:00:05',
        ['- 10:39:41', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
        ['F 10:40:01', { closed_gates: ['former race'] }],
      ],
    },
    ['10:00:05 S VALID 0', '10:39:41 F BOUNCED_BY_CHECKPOINT', '10:40:01 F VALID 9999', 'FINISH'],
  ],
  [
    'and one typed just before a passing that is then added by hand is no finish',
    {
      reads: [
        'S 10:00:05',
        ['- 10:19:58', { checkpoint_choice: [], type: 'FLOATING' }],
        ['M 10:20:00', { status: 'VALIDATED_BY_USER', lap_by_hand: { lap_id: 1 } }],
      ],
    },
    ['10:00:05 S VALID 0', '10:19:58 M EOTR', '10:20:00 M VALIDATED_BY_USER 1', 'IN_RACE'],
  ],
  [
    'one reader for start and finish, and a reading without checkpoint',
    {
      reads: [
        ['- 10:00:05', { checkpoint_choice: ['S', 'F'] }],
        ['- 10:00:25', { checkpoint_choice: ['S', 'F'] }],
        ['- 10:20:00', { checkpoint_choice: [], type: 'FLOATING' }],
        ['- 10:40:00', { checkpoint_choice: ['S', 'F'] }],
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:00:25 S BOUNCED_BY_CHECKPOINT',
      '10:20:00 M VALID 1',
      '10:40:00 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'who is read at the finish beside his rounds has finished when he has passed one more split and comes again',
    {
      race: {
        checkpoints: [start, intermediate('M', 1), intermediate('M', 2), intermediate('M', 3), finish],
      },
      reads: ['S 10:00:05', 'M 10:20:00', 'M 10:40:00', 'F 10:41:00', 'M 11:00:00', 'F 11:20:00'],
    },
    [
      ...['10:00:05 S VALID 0', '10:20:00 M VALID 1', '10:40:00 M VALID 2', '10:41:00 F EOTR'],
      ...['11:00:00 M VALID 3', '11:20:00 F VALID 9999', 'FINISH'],
    ],
  ],
  [
    'who is read at a split while he is still about the start passes it when he comes again',
    { reads: ['S 10:00:05', 'M 10:02:00', 'M 10:20:00', 'F 10:40:00'] },
    ['10:00:05 S VALID 0', '10:02:00 M EOTR', '10:20:00 M VALID 1', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'who waits beside a line that is start and finish since before the gun has not finished when his wave starts',
    {
      race: { checkpoints: [{ ...start, checkpoint_token: 'F' }, finish] },
      offset: -600,
      reads: ['F 09:59:55', 'F 10:10:05', 'F 10:50:00'],
    },
    ['09:59:55 F TIME_INVALID', '10:10:05 F VALID 0', '10:50:00 F VALID 9999', 'FINISH'],
  ],
  [
    'who crosses one line for start and finish just before a gun that was noted late is home, also when he walks back',
    {
      race: { checkpoints: [{ ...start, checkpoint_token: 'F' }, finish] },
      reads: ['F 09:59:59', 'F 10:03:00', 'F 10:08:00'],
    },
    [
      ...['09:59:59 F TIME_INVALID', '10:00:00 S SYNTHETIC_START_CREATED 0 new', '10:03:00 F VALID 9999'],
      ...['10:08:00 F EOTR', 'FINISH'],
    ],
  ],
  [
    'he is in the race before he is read again',
    { reads: ['S 09:59:59'] },
    ['09:59:59 S TIME_INVALID', 'IN_RACE'],
  ],
  [
    'but with a start time of his own he may still wait for it',
    { participant: { individual_start_time: '10:05:00' }, reads: ['S 10:04:58'] },
    ['10:04:58 S TIME_INVALID', 'NOT_STARTED'],
  ],
  [
    'he has started with the gun where each has to be read at the start, and his group adds nothing to that',
    {
      race: {
        checkpoints: [{ ...start, checkpoint_token: 'F' }, finish],
        auto_create_missing_start: false,
        allow_finish_without_start: false,
      },
      offset: 120,
      reads: ['F 09:59:59', 'F 10:03:00', 'F 10:08:00'],
    },
    [
      ...['09:59:59 F TIME_INVALID', '10:02:00 S SYNTHETIC_START_CREATED 0 new', '10:03:00 F VALID 9999'],
      ...['10:08:00 F EOTR', 'FINISH'],
    ],
  ],
  [
    'so has who ran with the first wave, though his group starts later',
    { offset: -600, reads: ['S 09:59:57', 'F 10:40:58'] },
    [
      '09:50:00 S SYNTHETIC_START_CREATED 0 new',
      '09:59:57 S TIME_INVALID',
      '10:40:58 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'the same, when his wave left the line before its time',
    {
      race: { checkpoints: [{ ...start, checkpoint_token: 'F' }, finish] },
      offset: -600,
      reads: ['F 10:09:40', 'F 10:30:00', 'F 10:35:00'],
    },
    ['10:09:40 F VALID 0', '10:30:00 F VALID 9999', '10:35:00 F EOTR', 'FINISH'],
  ],
  [
    'who crosses start and finish while he waits for his wave has started with it, and finishes later',
    {
      race: { checkpoints: [start, finish] },
      offset: -300,
      reads: ['S 10:04:10', 'F 10:04:40', 'S 10:05:01', 'F 10:08:00'],
    },
    [
      ...[
        '10:04:10 S INVALIDATED_BY_POLICY 0',
        '10:04:40 F TIME_INVALID',
        '10:05:01 S VALIDATED_BY_POLICY 0',
      ],
      ...['10:08:00 F VALID 9999', 'FINISH'],
    ],
  ],
  [
    'and until he comes home he is in the race',
    {
      race: { checkpoints: [start, finish] },
      offset: -600,
      reads: ['S 10:05:00', 'F 10:06:00', 'S 10:10:30'],
    },
    [
      '10:05:00 S INVALIDATED_BY_POLICY 0',
      '10:06:00 F TIME_INVALID',
      '10:10:30 S VALIDATED_BY_POLICY 0',
      'IN_RACE',
    ],
  ],
  [
    'and so has he if it left a few seconds before its noted time',
    {
      race: { checkpoints: [start, finish] },
      offset: -600,
      reads: ['S 10:03:00', 'F 10:06:00', 'S 10:09:55', 'F 10:50:00'],
    },
    [
      ...[
        '10:03:00 S INVALIDATED_BY_POLICY 0',
        '10:06:00 F TIME_INVALID',
        '10:09:55 S VALIDATED_BY_POLICY 0',
      ],
      ...['10:50:00 F VALID 9999', 'FINISH'],
    ],
  ],
  [
    'he has, though he starts long after it',
    {
      race: { checkpoints: [start, finish] },
      offset: -300,
      reads: ['S 10:03:00', 'F 10:06:00', 'S 10:07:00', 'F 10:40:00'],
    },
    [
      ...['10:03:00 S INVALIDATED_BY_POLICY 0', '10:06:00 F EOTR', '10:07:00 S VALIDATED_BY_POLICY 0'],
      ...['10:40:00 F VALID 9999', 'FINISH'],
    ],
  ],
  [
    'but who ran with the first wave is home, also when he walks over both mats once more',
    {
      race: { checkpoints: [start, finish] },
      offset: -600,
      reads: ['S 10:00:05', 'F 10:09:00', 'S 10:25:00', 'F 10:26:00'],
    },
    ['10:00:05 S VALID 0', '10:09:00 F VALID 9999', '10:25:00 S EOTR', '10:26:00 F EOTR', 'FINISH'],
  ],
  [
    'participants who ran with the first wave keep their finish, however often they cross the start afterwards',
    {
      race: { checkpoints: [start, finish] },
      offset: -3000,
      reads: ['S 10:00:05', 'F 10:40:00', 'S 10:45:00', 'S 10:55:00'],
    },
    ['10:00:05 S VALID 0', '10:40:00 F VALID 9999', '10:45:00 S EOTR', '10:55:00 S EOTR', 'FINISH'],
  ],
  [
    'also those who left minutes after the gun, if they were read at a split',
    { offset: -3000, reads: ['S 10:02:00', 'M 10:20:00', 'F 10:40:00', 'S 10:55:00'] },
    ['10:02:00 S VALID 0', '10:20:00 M VALID 1', '10:40:00 F VALID 9999', '10:55:00 S EOTR', 'FINISH'],
  ],
  [
    'participants who were missed when their wave left get no second race by walking back over start and finish',
    {
      race: { ...START_REQUIRED, checkpoints: [start, finish] },
      offset: -600,
      reads: ['S 10:08:00', 'F 10:40:00', 'S 10:50:00', 'F 10:51:00'],
    },
    ['10:08:00 S VALID 0', '10:40:00 F VALID 9999', '10:50:00 S EOTR', '10:51:00 F EOTR', 'FINISH'],
  ],
  [
    'and none at all if the start must be read and never was',
    { race: START_REQUIRED, reads: ['M 10:20:00', 'F 10:40:00', 'S 10:50:00', 'F 10:51:00'] },
    [
      ...['10:20:00 M BLOCKED_MISSING_START', '10:40:00 F BLOCKED_MISSING_START'],
      ...['10:50:00 S BLOCKED_MISSING_START', '10:51:00 F BLOCKED_MISSING_START', 'NOT_STARTED'],
    ],
  ],
  [
    'but participants who pass the finish on their way to such a start are in the race',
    { race: START_REQUIRED, reads: ['F 10:10:00', 'S 10:20:00'] },
    ['10:10:00 F EOTR', '10:20:00 S VALID 0', 'IN_RACE'],
  ],
  [
    'closed gates, in the order of their weight',
    {
      reads: [
        ['S 10:00:05', { closed_gates: ['R', 'S', 'reader-S'] }],
        ['M 10:20:00', { closed_gates: ['R', 'M'] }],
        ['F 10:40:00', { closed_gates: ['R'] }],
        ['X 10:50:00', { closed_gates: ['R'] }],
      ],
    },
    [
      '10:00:05 S DEVICE_CLOSED',
      '10:20:00 M CHECKPOINT_CLOSED',
      '10:40:00 F RACE_CLOSED',
      '10:50:00 X WRONG_RACE',
      'NOT_STARTED',
    ],
  ],
  [
    'one reader for start and finish: what came while the finish was closed hides no finish',
    {
      reads: [
        ['- 10:00:05', { checkpoint_choice: ['S', 'F'] }],
        ['- 10:40:00', { checkpoint_choice: ['S', 'F'], closed_gates: ['F'] }],
        ['- 10:40:01', { checkpoint_choice: ['S', 'F'], closed_gates: ['F'] }],
        ['- 10:40:30', { checkpoint_choice: ['S', 'F'] }],
      ],
    },
    [
      '10:00:05 S VALID 0',
      '10:40:00 F CHECKPOINT_CLOSED',
      '10:40:01 F CHECKPOINT_CLOSED',
      '10:40:30 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'who was set to not started stays so when only a start was created since',
    {
      participant: { not_started_since: '9999' },
      reads: [
        ['F 10:40:00', { passing_token: '9998' }],
        ['S 10:00:00', { passing_token: '10000', type: 'SYSTEM', status: 'SYNTHETIC_START_CREATED' }],
      ],
    },
    ['10:00:00 S SYNTHETIC_START_CREATED 0', '10:40:00 F VALID 9999', 'NOT_STARTED'],
  ],
  [
    'the course passes its finish on the way: who goes on has not finished there',
    {
      race: {
        checkpoints: [start, intermediate('M', 1), intermediate('C', 2), intermediate('X', 3), finish],
      },
      reads: [
        'S 10:00:05',
        'M 10:20:00',
        'F 10:30:00',
        'C 10:40:00',
        'X 10:50:00',
        'F 11:00:00',
        'C 11:10:00',
      ],
    },
    [
      ...['10:00:05 S VALID 0', '10:20:00 M VALID 1', '10:30:00 F EOTR', '10:40:00 C VALID 2'],
      ...['10:50:00 X VALID 3', '11:00:00 F VALID 9999', '11:10:00 C EOTR', 'FINISH'],
    ],
  ],
  [
    'a mat of the last part that reads who passes near it in the first waits for the true crossing',
    {
      race: { checkpoints: [start, intermediate('M', 1), intermediate('C', 2), finish] },
      reads: ['S 10:00:05', 'C 10:10:00', 'M 10:20:00'],
    },
    ['10:00:05 S VALID 0', '10:10:00 C EOTR', '10:20:00 M VALID 1', 'IN_RACE'],
  ],
  [
    'who waited on the line for the gun and was missed in his first round keeps the round that the operator names',
    {
      race: { checkpoints: ROUNDS },
      reads: [
        ...['F 09:57:01', 'F 09:58:02', 'F 09:59:03', 'F 10:00:05'],
        ['F 10:40:00', { status: 'VALIDATED_BY_USER', validation: 1, lap_by_hand: { lap_id: 2 } }],
        'F 11:00:00',
      ],
    },
    [
      ...['09:57:01 F TIME_INVALID', '09:58:02 F TIME_INVALID', '09:59:03 F TIME_INVALID'],
      ...['10:00:05 F VALID 0', '10:40:00 F VALIDATED_BY_USER 2', '11:00:00 F VALID 3', 'IN_RACE'],
    ],
  ],
  [
    'the operator may confirm a start just before a gun that was noted late, but not one of a rehearsal',
    {
      reads: [
        ['S 09:40:00', { status: 'VALIDATED_BY_USER', validation: 1, validated_at: at('09:41:00') }],
        ['S 09:59:59', { status: 'VALIDATED_BY_USER', validation: 2 }],
        'F 10:40:00',
      ],
    },
    ['09:40:00 S TIME_INVALID', '09:59:59 S VALIDATED_BY_USER 0', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'the operator may confirm that somebody left before his turn on the start list, also while that is to come',
    {
      participant: { individual_start_time: '10:12:00' },
      reads: [
        ['S 10:07:00', { status: 'VALIDATED_BY_USER', validation: 1, validated_at: at('10:08:00') }],
        'F 10:40:00',
      ],
    },
    ['10:07:00 S VALIDATED_BY_USER 0', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'and a start long before the gun, also when a former version did not note when he said so',
    { reads: [['S 09:30:00', { status: 'VALIDATED_BY_USER', validation: 1 }], 'F 10:40:00'] },
    ['09:30:00 S VALIDATED_BY_USER 0', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'but who had waited on the mat starts with the gun, also when the operator lets count all that was read there',
    {
      reads: [
        ['S 09:52:00', { status: 'VALIDATED_BY_USER', validation: 1, validated_at: at('11:00:00') }],
        ['S 10:00:05', { status: 'VALIDATED_BY_USER', validation: 1, validated_at: at('11:00:00') }],
        'F 10:40:00',
      ],
    },
    ['09:52:00 S EOTR', '10:00:05 S VALIDATED_BY_USER 0', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'nor has anybody finished by that where start and finish are one mat',
    {
      race: { checkpoints: ONE_LINE },
      reads: [
        ['F 09:56:00', { status: 'VALIDATED_BY_USER', validation: 1 }],
        ['F 10:00:10', { status: 'VALIDATED_BY_USER', validation: 1 }],
      ],
    },
    ['09:56:00 F EOTR', '10:00:10 F VALIDATED_BY_USER 0', 'IN_RACE'],
  ],
  [
    'also while a later wave waits',
    {
      race: { checkpoints: ONE_LINE },
      offset: -600,
      reads: [['F 10:04:00', { status: 'VALIDATED_BY_USER', validation: 1 }], 'F 10:10:05'],
    },
    ['10:04:00 F EOTR', '10:10:05 F VALID 0', 'IN_RACE'],
  ],
  [
    'but a finish there that the operator validates later counts, however soon after the gun',
    {
      race: { checkpoints: ONE_LINE },
      reads: [
        ['F 09:30:00', { status: 'VALIDATED_BY_USER', validation: 1 }],
        ['F 10:03:00', { status: 'VALIDATED_BY_USER', validation: 2 }],
      ],
    },
    ['09:30:00 F VALIDATED_BY_USER 0', '10:03:00 F VALIDATED_BY_USER 9999', 'FINISH'],
  ],
  [
    'and who starts once more does so at his new turn, though his first start had been confirmed',
    {
      participant: { individual_start_time: '10:12:00' },
      reads: [
        ['S 10:05:00', { status: 'VALIDATED_BY_USER', validation: 1, validated_at: at('10:06:00') }],
        ...['S 10:12:02', 'F 10:40:00'],
      ],
    },
    ['10:05:00 S EOTR', '10:12:02 S VALID 0', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'a finish that was typed with a wrong hour hides no other, also where the start is read',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      reads: [
        ['S 09:40:00', { status: 'VALIDATED_BY_USER', validation: 1, lap_by_hand: { lap_id: 9999 } }],
        ...['S 10:00:05', 'S 10:40:00'],
      ],
    },
    ['09:40:00 S EOTR', '10:00:05 S VALID 0', '10:40:00 S VALID 9999', 'FINISH'],
  ],
  [
    'but who left before his turn may be home before it',
    {
      participant: { individual_start_time: '10:12:00' },
      reads: [
        ['S 10:07:00', { status: 'VALIDATED_BY_USER', validation: 1 }],
        ['F 10:10:00', { status: 'VALIDATED_BY_USER', validation: 2 }],
      ],
    },
    ['10:07:00 S VALIDATED_BY_USER 0', '10:10:00 F VALIDATED_BY_USER 9999', 'FINISH'],
  ],
  [
    'a start that the operator confirmed is not replaced by a later reading there',
    {
      race: { start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' },
      reads: [['S 10:00:05', { status: 'VALIDATED_BY_USER', validation: 1 }], 'S 10:03:00', 'F 10:40:00'],
    },
    ['10:00:05 S VALIDATED_BY_USER 0', '10:03:00 S EOTR', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'a sprint of half a minute',
    { race: { checkpoints: [start, finish] }, reads: ['S 10:00:05', 'F 10:00:35'] },
    ['10:00:05 S VALID 0', '10:00:35 F VALID 9999', 'FINISH'],
  ],
  [
    'an official status outlives readings',
    { participant: { status: 'DSQ' }, reads: ['S 10:00:05', 'F 10:40:00'] },
    ['10:00:05 S VALID 0', '10:40:00 F VALID 9999', 'DSQ'],
  ],
])('classical race: %s', (_, given, expected) => {
  expect(decide(timingOf(given))).toEqual(expected);
});

const flag = (checkered_by: string, time: string, checkered_virtual_lap: number) => ({
  checkered_by,
  checkered_at_ts: at(time),
  checkered_virtual_lap,
});
const CUTOFF = {
  duration_limit_ms: 3_600_000,
  cutoff_enforced: true,
  cutoff_marks_finish: true,
  ...flag('A', '11:18:30', 4),
};
const FIXED_LAPS = { target_laps: 2, fixed_laps_checkered_on_winner: true, ...flag('A', '10:19:30', 2) };

test.each<[string, Case, string[]]>([
  [
    'nothing counts after the cutoff',
    { race: CUTOFF, reads: ['G 10:21:00', 'G 10:42:00', 'G 11:03:00', 'X 11:10:00', 'G 11:24:00'] },
    [
      '10:21:00 G VALID 1',
      '10:42:00 G VALID 2',
      '11:03:00 G VALID 3',
      '11:10:00 X VALID 4',
      '11:24:00 G AFTER_CUTOFF',
      'FINISH',
    ],
  ],
  [
    'a cutoff that does not mark the finish leaves that to the operator',
    { race: { ...CUTOFF, cutoff_marks_finish: false }, reads: ['G 10:21:00'] },
    ['10:21:00 G VALID 1', 'IN_RACE'],
  ],
  [
    'after the flag everyone ends his lap',
    { race: FIXED_LAPS, reads: ['X 10:05:00', 'G 10:12:00', 'X 10:17:00', 'G 10:25:00', 'G 10:33:00'] },
    [
      '10:05:00 X VALID 1',
      '10:12:00 G VALID 1',
      '10:17:00 X VALID 2',
      '10:25:00 G VALID 2',
      '10:33:00 G EOTR',
      'FINISH',
    ],
  ],
  [
    'and also who is a lap behind',
    { race: FIXED_LAPS, reads: ['G 10:19:50', 'G 10:39:00'] },
    ['10:19:50 G VALID 1', '10:39:00 G EOTR', 'FINISH'],
  ],
  [
    'who is lapped just before the flag goes up races on, though a reader sees him once more after it',
    { race: FIXED_LAPS, reads: ['G 10:19:29', 'G 10:19:30.400'] },
    ['10:19:29 G VALID 1', '10:19:30.400 G BOUNCED_BY_DEVICE', 'IN_RACE'],
  ],
  [
    'who crosses the line together with the winner has finished too',
    { race: FIXED_LAPS, reads: ['G 10:10:00', 'G 10:19:30', 'G 10:30:00'] },
    ['10:10:00 G VALID 1', '10:19:30 G VALID 2', '10:30:00 G EOTR', 'FINISH'],
  ],
  [
    'without the flag rule each runs his own target laps',
    { race: { target_laps: 2 }, reads: ['G 10:10:00', 'G 10:20:00', 'G 10:30:00'] },
    ['10:10:00 G VALID 1', '10:20:00 G VALID 2', '10:30:00 G EOTR', 'FINISH'],
  ],
  [
    'an initial section before the first lap',
    {
      race: { target_laps: 5, initial_finish_crossing: true },
      reads: ['G 10:01:00', 'G 10:11:00', 'G 10:20:30'],
    },
    ['10:01:00 G VALID 0 initial', '10:11:00 G VALID 1', '10:20:30 G VALID 2', 'IN_RACE'],
  ],
  [
    'an initial section that ended just before a gun that was noted late counts when the operator says so',
    {
      race: { target_laps: 5, initial_finish_crossing: true },
      reads: [['G 09:59:59', { status: 'VALIDATED_BY_USER', validation: 1 }], 'G 10:11:00', 'G 10:20:30'],
    },
    ['09:59:59 G VALIDATED_BY_USER 0 initial', '10:11:00 G VALID 1', '10:20:30 G VALID 2', 'IN_RACE'],
  ],
  [
    'but who left before his turn has closed no lap then, whoever says so',
    {
      participant: { individual_start_time: '10:12:00' },
      reads: [
        ['G 10:07:00', { status: 'VALIDATED_BY_USER', validation: 1, validated_at: at('10:30:00') }],
        'G 10:25:00',
      ],
    },
    ['10:07:00 G TIME_INVALID', '10:25:00 G VALID 1', 'IN_RACE'],
  ],
  [
    'an initial section that was not read',
    {
      race: { target_laps: 5, initial_finish_crossing: true },
      participant: { tt_initial_section_missing: true },
      reads: ['G 10:01:00', 'G 10:11:00', 'G 10:20:30'],
    },
    ['10:01:00 G VALID 1', '10:11:00 G VALID 2', '10:20:30 G VALID 3', 'IN_RACE'],
  ],
  [
    'who waits at the gate for his wave has closed no lap, nor has he when he crosses it at his start',
    { offset: -120, reads: ['G 10:00:03', 'G 10:02:04', 'G 10:08:00'] },
    ['10:00:03 G TIME_INVALID', '10:02:04 G BOUNCED_BY_CHECKPOINT', '10:08:00 G VALID 1', 'IN_RACE'],
  ],
  [
    'who rests beside the gate closes no lap until he has left it',
    {
      reads: [
        'G 10:10:00',
        ...['10:10:09', '10:10:40', '10:11:00', '10:11:20', '10:11:40'].map(stay('G')),
        ...['G 10:24:00', 'G 10:25:01'],
      ],
    },
    [
      '10:10:00 G VALID 1',
      '10:10:09 G BOUNCED_BY_DEVICE',
      '10:10:40 G BOUNCED_BY_CHECKPOINT',
      '10:11:00 G BOUNCED_BY_CHECKPOINT',
      '10:11:20 G BOUNCED_BY_CHECKPOINT',
      '10:11:40 G BOUNCED_BY_CHECKPOINT',
      '10:24:00 G VALID 2',
      '10:25:01 G VALID 3',
      'IN_RACE',
    ],
  ],
  [
    'nor does he when a second reader sees him now and then, until he comes again',
    {
      bounce: 20,
      reads: [
        ...['G 10:10:00', stay('G')('10:10:05'), stay('G')('10:10:20')],
        ['G 10:10:35', { device_token: 'second' }],
        ...[stay('G')('10:10:40'), 'G 10:11:10'],
        ['G 10:11:09.900', { device_token: 'second' }],
        stay('G')('10:11:10.500'),
      ],
    },
    [
      '10:10:00 G VALID 1',
      '10:10:05 G BOUNCED_BY_DEVICE',
      '10:10:20 G BOUNCED_BY_CHECKPOINT',
      '10:10:35 G BOUNCED_BY_CHECKPOINT',
      '10:10:40 G BOUNCED_BY_CHECKPOINT',
      '10:11:09.900 G VALID 2',
      '10:11:10 G BOUNCED_BY_CHECKPOINT',
      '10:11:10.500 G BOUNCED_BY_CHECKPOINT',
      'IN_RACE',
    ],
  ],
  [
    'a stray reading between two crossings hides none',
    { reads: ['G 10:10:00', 'G 10:10:50', 'G 10:11:15', 'G 10:12:30'] },
    [
      ...[
        '10:10:00 G VALID 1',
        '10:10:50 G BOUNCED_BY_CHECKPOINT',
        '10:11:15 G VALID 2',
        '10:12:30 G VALID 3',
      ],
      'IN_RACE',
    ],
  ],
  [
    'laps of 40 seconds, with a chip that is read once more a little after its crossing',
    { bounce: 20, reads: ['G 10:00:40', 'G 10:00:51', 'G 10:01:20', 'G 10:02:00'] },
    [
      ...[
        '10:00:40 G VALID 1',
        '10:00:51 G BOUNCED_BY_CHECKPOINT',
        '10:01:20 G VALID 2',
        '10:02:00 G VALID 3',
      ],
      'IN_RACE',
    ],
  ],
  [
    'without a bounce time a bib typed beside the chip is still the same crossing',
    {
      bounce: 0,
      reads: [
        'G 10:10:00',
        ['- 10:10:01', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
        'G 10:10:20',
      ],
    },
    ['10:10:00 G VALID 1', '10:10:01 G BOUNCED_BY_CHECKPOINT', '10:10:20 G VALID 2', 'IN_RACE'],
  ],
  [
    'who comes while the gate is closed and stays there until it opens has crossed it then',
    {
      reads: [
        'G 10:10:00',
        ['G 10:20:00', { closed_gates: ['reader-G'] }],
        ...['10:20:20', '10:20:40'].map(stay('G')),
      ],
    },
    [
      ...['10:10:00 G VALID 1', '10:20:00 G DEVICE_CLOSED', '10:20:20 G VALID 2'],
      ...['10:20:40 G BOUNCED_BY_CHECKPOINT', 'IN_RACE'],
    ],
  ],
  [
    'a reading that was processed anew, refused by a gate or taken back hides no crossing',
    {
      reads: [
        'G 10:10:00',
        ['G 10:20:00', { status: 'RE_PROCESSED', passing_token: '2001' }],
        ['G 10:20:00', { copy_of: '2001', passing_token: '2002' }],
        ['G 10:30:00', { closed_gates: ['reader-G'], passing_token: '2003' }],
        ['G 10:30:00', { device_token: 'backup', passing_token: '2004' }],
        ['G 10:39:30', { status: 'INVALIDATED_BY_USER', passing_token: '2005' }],
        ['G 10:40:00', { passing_token: '2006' }],
      ],
    },
    [
      '10:10:00 G VALID 1',
      '10:20:00 G RE_PROCESSED',
      '10:20:00 G VALID 2',
      '10:30:00 G DEVICE_CLOSED',
      '10:30:00 G VALID 3',
      '10:39:30 G INVALIDATED_BY_USER',
      '10:40:00 G VALID 4',
      'IN_RACE',
    ],
  ],
  [
    'a race without flag goes on',
    { race: { duration_limit_ms: 3_600_000 }, reads: ['G 10:15:00', 'G 10:40:00', 'G 11:12:00'] },
    ['10:15:00 G VALID 1', '10:40:00 G VALID 2', '11:12:00 G VALID 3', 'IN_RACE'],
  ],
  [
    'the winner ends with the flag, and so does the race when the operator ends it',
    {
      race: { ...flag('P', '10:40:00', 2), finished_at: at('11:00:00') },
      reads: ['G 10:15:00', 'G 10:40:00', 'G 10:50:00', 'G 11:12:00'],
    },
    ['10:15:00 G VALID 1', '10:40:00 G VALID 2', '10:50:00 G EOTR', '11:12:00 G EOTR', 'FINISH'],
  ],
  [
    'a gate added by hand renumbers the laps after it, and a late reading does not double it',
    {
      reads: [
        'G 10:10:00',
        ['G 10:20:00', { status: 'VALIDATED_BY_USER', lap_by_hand: { virtual_lap: 2, closes_lap: true } }],
        'G 10:19:58',
        'X 10:25:00',
        'G 10:30:00',
      ],
    },
    [
      '10:10:00 G VALID 1',
      '10:19:58 G EOTR',
      '10:20:00 G VALIDATED_BY_USER 2',
      '10:25:00 X VALID 3',
      '10:30:00 G VALID 3',
      'IN_RACE',
    ],
  ],
  [
    'laps added by hand are numbered by their time, whatever number they were given',
    {
      race: { target_laps: 6 },
      reads: [
        ...['G 10:05:00', 'G 10:15:00', 'G 10:25:00', 'G 10:30:00'],
        ['G 10:20:00', { status: 'VALIDATED_BY_USER', lap_by_hand: { virtual_lap: 6, closes_lap: true } }],
        ['G 10:10:00', { status: 'VALIDATED_BY_USER', lap_by_hand: { virtual_lap: 2, closes_lap: true } }],
      ],
    },
    [
      '10:05:00 G VALID 1',
      '10:10:00 G VALIDATED_BY_USER 2',
      '10:15:00 G VALID 3',
      '10:20:00 G VALIDATED_BY_USER 4',
      '10:25:00 G VALID 5',
      '10:30:00 G VALID 6',
      'FINISH',
    ],
  ],
  [
    'a bib is typed at the lap gate, however short the last sector is, and a reading of that crossing counts in its place',
    {
      reads: [
        'X 10:09:40',
        ['- 10:10:00', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
        'G 10:10:20',
        ['- 10:10:30', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
        ['- 10:20:00', { checkpoint_choice: [], type: 'FLOATING', device_token: 'MANUAL' }],
      ],
    },
    [
      '10:09:40 X VALID 1',
      '10:10:00 G BOUNCED_BY_CHECKPOINT',
      '10:10:20 G VALID 1',
      '10:10:30 G BOUNCED_BY_CHECKPOINT',
      '10:20:00 G VALID 2',
      'IN_RACE',
    ],
  ],
  [
    'of two passings by hand of one crossing the latest word holds',
    {
      reads: [
        ['G 10:10:00', { status: 'VALIDATED_BY_USER', validation: 1 }],
        ['G 10:10:20', { status: 'VALIDATED_BY_USER', validation: 2 }],
        'G 10:20:00',
      ],
    },
    ['10:10:00 G EOTR', '10:10:20 G VALIDATED_BY_USER 1', '10:20:00 G VALID 2', 'IN_RACE'],
  ],
])('laps race: %s', (_, given, expected) => {
  expect(decide(timingOf(given, LAPS))).toEqual(expected);
});

test('decides the same whatever the order of arrival, and changes nothing the second time', () => {
  const given = timingOf({ reads: ['S 10:00:05', 'M 10:20:00', 'M 10:20:30', 'F 10:40:00', 'F 10:50:00'] });
  const reversed = { ...given, passings: [...given.passings].reverse() };
  expect(decide(reversed)).toEqual(decide(given));

  const decided = { ...given, passings: classifyParticipant(given).changed };
  expect(classifyParticipant(decided).changed).toEqual([]);
});
