import { expect, test } from 'vitest';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { classifyParticipant } from './classifyParticipant';

const DAY = '2025-06-01T';
/** Accepts times such as "10:00:05" and "10:00:05.250". */
const at = (time: string) => `${DAY}${time}${time.includes('.') ? '' : '.000'}`;

const start = { checkpoint_token: 'S', checkpoint_type: 'START', lap_id: 0 };
const intermediate = (checkpoint_token: string, lap_id: number) => ({
  checkpoint_token,
  checkpoint_type: 'INTERMEDIATE',
  lap_id,
});
const finish = { checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999 };

/** Participants pass the mat C after the swim, and again before and after the second transition. */
const TRIATHLON = [
  ...[start, intermediate('C', 1), intermediate('M', 2)],
  ...[intermediate('C', 3), intermediate('C', 4), finish],
];

/** Four rounds with a single mat, which is also the start and the finish. */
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
  /** In seconds, for every checkpoint. */
  bounce?: number;
  /** Readings such as "F 10:40:00". The second element of a pair contains other fields of the passing. */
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

/** Returns passings such as "F 10:40:00 VALID 9999", followed by the participant's status. */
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
    'ignores a reading before the individual start time, and counts the start after it',
    {
      participant: { individual_start_time: '10:05:00' },
      offset: -600,
      reads: ['S 10:04:58', 'S 10:05:01', 'F 10:45:00'],
    },
    ['10:04:58 S TIME_INVALID', '10:05:01 S VALID 0', '10:45:00 F VALID 9999', 'FINISH'],
  ],
  [
    'creates a synthetic start if no start was read',
    { reads: ['F 10:41:00'] },
    ['10:00:00 S SYNTHETIC_START_CREATED 0 new', '10:41:00 F VALID 9999', 'FINISH'],
  ],
  [
    'compensates for the group offset in a synthetic start at an individual start time',
    { participant: { individual_start_time: '10:05:00' }, offset: 120, reads: ['F 10:41:00'] },
    ['10:07:00 S SYNTHETIC_START_CREATED 0 new', '10:41:00 F VALID 9999', 'FINISH'],
  ],
  [
    'replaces a synthetic start when the real start arrives',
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
    'does not create a synthetic start again after the operator invalidated it',
    {
      race: { allow_finish_without_start: false },
      reads: ['F 10:41:00', ['S 10:00:00', { type: 'SYSTEM', status: 'INVALIDATED_BY_USER' }]],
    },
    ['10:00:00 S INVALIDATED_BY_USER', '10:41:00 F BLOCKED_MISSING_START', 'NOT_STARTED'],
  ],
  [
    'counts a finish without a start if the race allows it',
    { race: { auto_create_missing_start: false }, reads: ['F 10:41:00'] },
    ['10:41:00 F VALID 9999', 'FINISH'],
  ],
  [
    'counts the first of several readings of one crossing',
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
    'counts the second reading of a crossing after the operator invalidated the first one',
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
    'counts the last reading at the start if the race is set to do so',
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
    'counts both passings of a checkpoint that is passed twice, even if the earlier reading arrives last',
    {
      race: { checkpoints: [start, intermediate('C', 1), intermediate('C', 2), finish] },
      reads: ['S 10:00:05', 'C 10:40:00', 'F 11:00:00', 'C 10:20:00'],
    },
    ['10:00:05 S VALID 0', '10:20:00 C VALID 1', '10:40:00 C VALID 2', '11:00:00 F VALID 9999', 'FINISH'],
  ],
  [
    'counts no split when finishers pass a missed checkpoint on their way back',
    { reads: ['S 10:00:05', 'F 10:40:00', 'M 10:50:00', 'M 10:55:00'] },
    ['10:00:05 S VALID 0', '10:40:00 F VALID 9999', '10:50:00 M EOTR', '10:55:00 M EOTR', 'FINISH'],
  ],
  [
    'does not count a single reading on a shared start and finish mat as a finish',
    { race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] }, reads: ['S 10:40:00'] },
    ['10:40:00 S VALID 0', 'IN_RACE'],
  ],
  [
    'turns a single reading on a shared start and finish mat into the finish when a start is added',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:40:00', ['S 10:00:03', { status: 'VALIDATED_BY_USER', lap_by_hand: { lap_id: 0 } }]],
    },
    ['10:00:03 S VALIDATED_BY_USER 0', '10:40:00 S VALID 9999', 'FINISH'],
  ],
  [
    'keeps a finish added by hand when an earlier reading arrives',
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
    'keeps the start and the splits when a later reading at the finish is validated',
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
    'counts the finish that the operator validated last',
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
    'counts a lap added by hand instead of the reading just before it',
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
    'renumbers a lap added by hand when a missed lap is added before it',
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
    'renumbers a lap added by hand when a false lap before it is invalidated',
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
    'keeps the lap number of a passing added by hand when an earlier lap was missed',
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
    'replaces the last lap at a checkpoint if the operator validates one reading too many there',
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
    'moves the lap of a crossing to a repeated reading that the operator validates',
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
    'does not skip a checkpoint when the mat before it reads a participant twice',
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
    'skips a missed checkpoint between two passings of one mat',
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
    'does not count a reading at the finish a few seconds after the start',
    {
      race: { checkpoints: [start, finish] },
      reads: ['S 10:00:05', 'F 10:00:15', 'F 10:40:00'],
    },
    ['10:00:05 S VALID 0', '10:00:15 F EOTR', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'does not count staying near a shared start and finish line as a finish',
    {
      race: { checkpoints: [start, intermediate('M', 1), { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:00:05', 'S 10:01:10', 'M 10:20:00', 'S 10:40:00'],
    },
    ['10:00:05 S VALID 0', '10:01:10 S EOTR', '10:20:00 M VALID 1', '10:40:00 S VALID 9999', 'FINISH'],
  ],
  [
    'does not count staying near the line after a round as another round',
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
    'keeps the finish of participants who walk back along the course',
    {
      race: { checkpoints: [start, intermediate('M', 1), { ...finish, checkpoint_token: 'S' }] },
      reads: ['S 10:00:05', 'S 10:40:00', 'M 10:50:00', 'S 11:00:00'],
    },
    ['10:00:05 S VALID 0', '10:40:00 S VALID 9999', '10:50:00 M EOTR', '11:00:00 S EOTR', 'FINISH'],
  ],
  [
    'counts the first crossing after the start of the wave, not the readings while waiting',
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
    'starts a waiting participant with their last reading just before the start of the wave',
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
    'finds the start and the finish of a later wave if both have the same reader',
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
    'does not count staying beside a shared start and finish reader as a finish',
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
    'does not count a long stay on a shared start and finish line as a finish',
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
    'counts the next crossing of a shared line as the finish if the start was just before the gun',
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
    'finishes a participant who ran with an earlier wave',
    {
      race: { checkpoints: [start, { ...finish, checkpoint_token: 'S' }] },
      offset: -600,
      reads: ['S 10:00:05', 'S 10:00:07', 'S 10:25:00'],
    },
    ['10:00:05 S VALID 0', '10:00:07 S BOUNCED_BY_DEVICE', '10:25:00 S VALID 9999', 'FINISH'],
  ],
  [
    'keeps the finish of a participant without a start who walks back over the shared line',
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
    'ignores a finish beside the start that is crossed on the way out',
    { reads: ['S 10:00:05', 'F 10:00:10', 'M 10:20:00', 'F 10:40:00'] },
    ['10:00:05 S VALID 0', '10:00:10 F EOTR', '10:20:00 M VALID 1', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'keeps participants in the race who have only crossed a finish beside the start',
    { reads: ['S 10:00:05', 'F 10:00:10'] },
    ['10:00:05 S VALID 0', '10:00:10 F EOTR', 'IN_RACE'],
  ],
  [
    'ignores a finish that is crossed on the way to the start',
    { reads: ['F 10:03:02', 'S 10:03:07'] },
    ['10:03:02 F EOTR', '10:03:07 S VALID 0', 'IN_RACE'],
  ],
  [
    'keeps the finish of a participant without a start who then walks over the start',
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
    'keeps the finish of a three-minute race when the participant then walks over the start',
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
    'keeps the finish of a one-minute race when the participant then walks over the start',
    { reads: ['F 10:01:20', 'S 10:03:10'] },
    ['10:00:00 S SYNTHETIC_START_CREATED 0 new', '10:01:20 F VALID 9999', '10:03:10 S EOTR', 'FINISH'],
  ],
  [
    'keeps the finish of a short race when the participant crosses the shared line again',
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
    'starts a late participant who passed a finish and a split on the way to the start',
    { reads: ['F 10:01:20', 'M 10:01:50', 'S 10:03:10', 'M 10:20:00', 'F 10:40:00'] },
    [
      ...['10:01:20 F EOTR', '10:01:50 M EOTR', '10:03:10 S VALID 0', '10:20:00 M VALID 1'],
      ...['10:40:00 F VALID 9999', 'FINISH'],
    ],
  ],
  [
    'ignores readings near the start from a mat that belongs to the second half',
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
    'treats a bib typed just after its chip was read as the same crossing',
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
    'counts the chip reading instead of a bib typed just before it',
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
    'counts the chip reading instead of the typed bib, even if a former race refused the reading',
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
    'does not count a bib typed just before a passing that is added by hand',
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
    'finds the start, the split and the finish with one reader and a typed bib',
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
    'ignores a finish reading during the rounds if another split and another finish follow',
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
    'ignores a split reading soon after the start if the participant is read there again',
    { reads: ['S 10:00:05', 'M 10:02:00', 'M 10:20:00', 'F 10:40:00'] },
    ['10:00:05 S VALID 0', '10:02:00 M EOTR', '10:20:00 M VALID 1', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'does not finish a participant who waits on a shared line until their wave starts',
    {
      race: { checkpoints: [{ ...start, checkpoint_token: 'F' }, finish] },
      offset: -600,
      reads: ['F 09:59:55', 'F 10:10:05', 'F 10:50:00'],
    },
    ['09:59:55 F TIME_INVALID', '10:10:05 F VALID 0', '10:50:00 F VALID 9999', 'FINISH'],
  ],
  [
    'finishes a participant who crossed a shared line just before the gun, even if they walk back',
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
    'starts a participant who was read at the start just before the gun',
    { reads: ['S 09:59:59'] },
    ['09:59:59 S TIME_INVALID', 'IN_RACE'],
  ],
  [
    'does not start a participant who waits for their individual start time',
    { participant: { individual_start_time: '10:05:00' }, reads: ['S 10:04:58'] },
    ['10:04:58 S TIME_INVALID', 'NOT_STARTED'],
  ],
  [
    'accepts a reading just before the gun as the start, even if a start reading is required',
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
    'starts a participant with the first wave if they left just before the gun',
    { offset: -600, reads: ['S 09:59:57', 'F 10:40:58'] },
    [
      '09:50:00 S SYNTHETIC_START_CREATED 0 new',
      '09:59:57 S TIME_INVALID',
      '10:40:58 F VALID 9999',
      'FINISH',
    ],
  ],
  [
    'counts a start shortly before the start of the wave',
    {
      race: { checkpoints: [{ ...start, checkpoint_token: 'F' }, finish] },
      offset: -600,
      reads: ['F 10:09:40', 'F 10:30:00', 'F 10:35:00'],
    },
    ['10:09:40 F VALID 0', '10:30:00 F VALID 9999', '10:35:00 F EOTR', 'FINISH'],
  ],
  [
    'ignores a finish that is crossed while waiting for the wave',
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
    'keeps participants in the race who crossed start and finish while waiting',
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
    'ignores a finish crossed while waiting if the wave leaves a few seconds early',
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
    'ignores a finish crossed while waiting if the participant starts late',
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
    'keeps the finish of a participant of the first wave who walks over both mats again',
    {
      race: { checkpoints: [start, finish] },
      offset: -600,
      reads: ['S 10:00:05', 'F 10:09:00', 'S 10:25:00', 'F 10:26:00'],
    },
    ['10:00:05 S VALID 0', '10:09:00 F VALID 9999', '10:25:00 S EOTR', '10:26:00 F EOTR', 'FINISH'],
  ],
  [
    'keeps the finish of a participant of the first wave who crosses the start several times afterwards',
    {
      race: { checkpoints: [start, finish] },
      offset: -3000,
      reads: ['S 10:00:05', 'F 10:40:00', 'S 10:45:00', 'S 10:55:00'],
    },
    ['10:00:05 S VALID 0', '10:40:00 F VALID 9999', '10:45:00 S EOTR', '10:55:00 S EOTR', 'FINISH'],
  ],
  [
    'keeps the finish of participants who started minutes after the gun and were read at a split',
    { offset: -3000, reads: ['S 10:02:00', 'M 10:20:00', 'F 10:40:00', 'S 10:55:00'] },
    ['10:02:00 S VALID 0', '10:20:00 M VALID 1', '10:40:00 F VALID 9999', '10:55:00 S EOTR', 'FINISH'],
  ],
  [
    'does not start participants again when they walk back over start and finish',
    {
      race: { ...START_REQUIRED, checkpoints: [start, finish] },
      offset: -600,
      reads: ['S 10:08:00', 'F 10:40:00', 'S 10:50:00', 'F 10:51:00'],
    },
    ['10:08:00 S VALID 0', '10:40:00 F VALID 9999', '10:50:00 S EOTR', '10:51:00 F EOTR', 'FINISH'],
  ],
  [
    'counts nothing if a required start is only read when the participant walks back',
    { race: START_REQUIRED, reads: ['M 10:20:00', 'F 10:40:00', 'S 10:50:00', 'F 10:51:00'] },
    [
      ...['10:20:00 M BLOCKED_MISSING_START', '10:40:00 F BLOCKED_MISSING_START'],
      ...['10:50:00 S BLOCKED_MISSING_START', '10:51:00 F BLOCKED_MISSING_START', 'NOT_STARTED'],
    ],
  ],
  [
    'starts a participant who passes a split on the way to a required start',
    { race: START_REQUIRED, reads: ['M 10:02:00', 'S 10:04:00', 'F 10:50:00'] },
    ['10:02:00 M EOTR', '10:04:00 S VALID 0', '10:50:00 F VALID 9999', 'FINISH'],
  ],
  [
    'starts a participant who passes the finish on the way to a required start',
    { race: START_REQUIRED, reads: ['F 10:10:00', 'S 10:20:00'] },
    ['10:10:00 F EOTR', '10:20:00 S VALID 0', 'IN_RACE'],
  ],
  [
    'reports the first closed gate that refuses a reading: reader, checkpoint, then race',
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
    'counts a finish after readings that were refused while the finish was closed',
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
    'keeps the status "not started" if the only new passing is a synthetic start',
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
    'ignores a finish that the course passes on the way',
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
    'ignores readings in the first part of the course from a mat that belongs to the last part',
    {
      race: { checkpoints: [start, intermediate('M', 1), intermediate('C', 2), finish] },
      reads: ['S 10:00:05', 'C 10:10:00', 'M 10:20:00'],
    },
    ['10:00:05 S VALID 0', '10:10:00 C EOTR', '10:20:00 M VALID 1', 'IN_RACE'],
  ],
  [
    'keeps the round that the operator named when the first round was missed',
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
    'accepts a validated start just before the gun, but not one from a rehearsal',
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
    'accepts a validated start before the individual start time',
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
    'accepts an early start that was validated with an older version',
    { reads: [['S 09:30:00', { status: 'VALIDATED_BY_USER', validation: 1 }], 'F 10:40:00'] },
    ['09:30:00 S VALIDATED_BY_USER 0', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'starts a participant with the gun, even if readings from before the gun are also validated',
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
    'does not finish a waiting participant on a shared line if readings from before the gun are validated',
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
    'does not finish a participant of a later wave if a reading from before their start is validated',
    {
      race: { checkpoints: ONE_LINE },
      offset: -600,
      reads: [['F 10:04:00', { status: 'VALIDATED_BY_USER', validation: 1 }], 'F 10:10:05'],
    },
    ['10:04:00 F EOTR', '10:10:05 F VALID 0', 'IN_RACE'],
  ],
  [
    'counts a separately validated finish on a shared line, however soon after the gun',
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
    'counts the second start of a participant who starts again at a new time',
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
    'ignores a finish that was typed with a wrong hour',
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
    'counts a validated finish before the individual start time if an early start is validated',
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
    'does not replace a validated start with a later reading',
    {
      race: { start_creation_mode: 'AUTO_SELECT_LAST_START_TIME' },
      reads: [['S 10:00:05', { status: 'VALIDATED_BY_USER', validation: 1 }], 'S 10:03:00', 'F 10:40:00'],
    },
    ['10:00:05 S VALIDATED_BY_USER 0', '10:03:00 S EOTR', '10:40:00 F VALID 9999', 'FINISH'],
  ],
  [
    'counts the finish of a sprint of half a minute',
    { race: { checkpoints: [start, finish] }, reads: ['S 10:00:05', 'F 10:00:35'] },
    ['10:00:05 S VALID 0', '10:00:35 F VALID 9999', 'FINISH'],
  ],
  [
    'keeps an official status when readings arrive',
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
    'counts nothing after the cutoff',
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
    'keeps participants in the race after a cutoff that does not mark the finish',
    { race: { ...CUTOFF, cutoff_marks_finish: false }, reads: ['G 10:21:00'] },
    ['10:21:00 G VALID 1', 'IN_RACE'],
  ],
  [
    'lets everyone complete their lap after the flag',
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
    'finishes lapped participants with their first crossing after the flag',
    { race: FIXED_LAPS, reads: ['G 10:19:50', 'G 10:39:00'] },
    ['10:19:50 G VALID 1', '10:39:00 G EOTR', 'FINISH'],
  ],
  [
    'keeps a participant in the race who crosses just before the flag and is read again after it',
    { race: FIXED_LAPS, reads: ['G 10:19:29', 'G 10:19:30.400'] },
    ['10:19:29 G VALID 1', '10:19:30.400 G BOUNCED_BY_DEVICE', 'IN_RACE'],
  ],
  [
    'finishes a participant who crosses the line together with the winner',
    { race: FIXED_LAPS, reads: ['G 10:10:00', 'G 10:19:30', 'G 10:30:00'] },
    ['10:10:00 G VALID 1', '10:19:30 G VALID 2', '10:30:00 G EOTR', 'FINISH'],
  ],
  [
    'ends the race of each participant at the target laps if the winner raises no flag',
    { race: { target_laps: 2 }, reads: ['G 10:10:00', 'G 10:20:00', 'G 10:30:00'] },
    ['10:10:00 G VALID 1', '10:20:00 G VALID 2', '10:30:00 G EOTR', 'FINISH'],
  ],
  [
    'counts an initial section before the first lap',
    {
      race: { target_laps: 5, initial_finish_crossing: true },
      reads: ['G 10:01:00', 'G 10:11:00', 'G 10:20:30'],
    },
    ['10:01:00 G VALID 0 initial', '10:11:00 G VALID 1', '10:20:30 G VALID 2', 'IN_RACE'],
  ],
  [
    'counts an initial section that ended just before the gun if the operator validates it',
    {
      race: { target_laps: 5, initial_finish_crossing: true },
      reads: [['G 09:59:59', { status: 'VALIDATED_BY_USER', validation: 1 }], 'G 10:11:00', 'G 10:20:30'],
    },
    ['09:59:59 G VALIDATED_BY_USER 0 initial', '10:11:00 G VALID 1', '10:20:30 G VALID 2', 'IN_RACE'],
  ],
  [
    'refuses a lap before the individual start time, even if it is validated',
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
    'counts the first crossing as a lap if the initial section is missing',
    {
      race: { target_laps: 5, initial_finish_crossing: true },
      participant: { tt_initial_section_missing: true },
      reads: ['G 10:01:00', 'G 10:11:00', 'G 10:20:30'],
    },
    ['10:01:00 G VALID 1', '10:11:00 G VALID 2', '10:20:30 G VALID 3', 'IN_RACE'],
  ],
  [
    'counts no lap for waiting at the gate or for crossing it at the start',
    { offset: -120, reads: ['G 10:00:03', 'G 10:02:04', 'G 10:08:00'] },
    ['10:00:03 G TIME_INVALID', '10:02:04 G BOUNCED_BY_CHECKPOINT', '10:08:00 G VALID 1', 'IN_RACE'],
  ],
  [
    'counts no lap while a participant rests beside the gate',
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
    'counts no lap when a second reader occasionally detects a resting participant',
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
    'counts the crossings before and after a stray reading',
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
    'counts laps of 40 seconds when a chip is read again shortly after its crossing',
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
    'treats a bib typed beside its chip as the same crossing even without a bounce time',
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
    'counts a lap when a closed reader is opened while a participant stays at its mat',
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
    'counts a crossing despite reprocessed, refused or invalidated readings of it',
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
    'keeps participants in the race until the flag is shown',
    { race: { duration_limit_ms: 3_600_000 }, reads: ['G 10:15:00', 'G 10:40:00', 'G 11:12:00'] },
    ['10:15:00 G VALID 1', '10:40:00 G VALID 2', '11:12:00 G VALID 3', 'IN_RACE'],
  ],
  [
    'refuses further laps of the winner after the flag',
    {
      race: { ...flag('P', '10:40:00', 2), finished_at: at('11:00:00') },
      reads: ['G 10:15:00', 'G 10:40:00', 'G 10:50:00', 'G 11:12:00'],
    },
    ['10:15:00 G VALID 1', '10:40:00 G VALID 2', '10:50:00 G EOTR', '11:12:00 G EOTR', 'FINISH'],
  ],
  [
    'renumbers the laps that follow a lap added by hand',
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
    'numbers laps added by hand by time, not by the number that the operator entered',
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
    'counts a typed bib at the lap gate, unless its chip is read at the same crossing',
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
    'counts the latest of two decisions about one crossing',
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

test('gives the same result in whatever order the passings are stored', () => {
  const given = timingOf({ reads: ['S 10:00:05', 'M 10:20:00', 'M 10:20:30', 'F 10:40:00', 'F 10:50:00'] });
  const reversed = { ...given, passings: [...given.passings].reverse() };
  expect(decide(reversed)).toEqual(decide(given));

  const decided = { ...given, passings: classifyParticipant(given).changed };
  expect(classifyParticipant(decided).changed).toEqual([]);
});
