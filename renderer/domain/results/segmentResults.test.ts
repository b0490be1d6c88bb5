/*
 * Checks segment times, paces and ranks on one event, with a climb between two checkpoints and a
 * variant that begins at the gun. Small helpers build participants and passings from minutes after
 * 09:00, and `summary` flattens each row so that a whole table can be compared. The last case
 * sends a series of changes through one builder and compares each result with a build from
 * scratch.
 */
import { expect, it } from 'vitest';
import type { Participant, Passing, Segment } from '../generated/records';
import { buildSegmentResults, SegmentResultsBuilder, type SegmentResultInputs } from './segmentResults';

const CLIMB: Segment = {
  segment_token: 'climb',
  race_token: 'r',
  checkpoint_from: 'foot',
  lap_from: 1,
  checkpoint_to: 'top',
  lap_to: 2,
  discipline: 'CYCLING',
  distance: 10,
  units: 'KILOMETERS',
};
/**
 * Ends at the same point as the climb but has no opening passing, so its start comes from the race
 * or the participant.
 */
const FROM_GUN: Segment = { ...CLIMB, segment_token: 'from-gun', checkpoint_from: 'GUNSHOT', lap_from: 0 };

/**
 * The second race has no start time, which makes its segment return `RaceNotFound`. Guests are
 * left out of the overall ranking and have a time difference of minus one minute.
 */
const EVENT = {
  races: [{ race_token: 'r', start_timestamp: '2024-05-01T09:00:00.000' }, { race_token: 'unstarted' }],
  segments: [CLIMB, FROM_GUN, { ...CLIMB, segment_token: 'unstarted', race_token: 'unstarted' }],
  groups: [{ label: 'Guests', ranking_exclusions: ['Overall'], time_difference: -60 }],
};

function rider(participant_token: string, more: Partial<Participant> = {}): Participant {
  // Everybody has a penalty of 90 seconds, so the expected times would be wrong if penalties were
  // added to them.
  return { participant_token, status: 'FINISH', penalty_or_reward_time_seconds: 90, ...more };
}

function reading(participant_token: string, point: 'foot' | 'top', minute: number): Passing {
  const timestamp = `2024-05-01T09:${String(minute).padStart(2, '0')}:00.000`;
  // The lap must match as well as the checkpoint, so these numbers follow `lap_from` and `lap_to`
  // of the climb.
  const lap_id = point === 'foot' ? 1 : 2;
  return { participant_token, race_token: 'r', checkpoint_token: point, lap_id, timestamp, status: 'VALID' };
}

function climb(token: string, from: number, to: number): Passing[] {
  return [reading(token, 'foot', from), reading(token, 'top', to)];
}

function inputs(
  participants: Participant[],
  passings: Passing[],
  segment_token = 'climb',
): SegmentResultInputs {
  return { event: EVENT, segment_token, participants, passings };
}

/** Returns each row as a string: "token minutes pace rank". */
function summary(results: SegmentResultInputs): string[] | undefined {
  return buildSegmentResults(results).segment_passings?.map((row) => {
    const minutes = row.segment_time_millis === null ? '-' : row.segment_time_millis / 60_000;
    return [row.participant_token, minutes, row.pace ?? '-', row.rank ?? '-'].join(' ');
  });
}

it.each([
  ['SegmentNotFound', 'nowhere'],
  ['RaceNotFound', 'unstarted'],
  ['PassingsNotFound', 'climb'],
])('returns the reason if there are no results: %s', (description, segment) => {
  // The only passings belong to somebody who is not a participant, so even the valid climb has no
  // rows.
  expect(buildSegmentResults(inputs([rider('a')], climb('stranger', 0, 1), segment))).toEqual({
    description,
  });
});

it('ranks finishers by segment time', () => {
  const participants = [
    ...['a', 'b', 'c', 'level', 'backwards', 'half'].map((token) => rider(token)),
    rider('guest', { group_id: 'Guests' }),
    rider('racing', { status: 'IN_RACE' }),
  ];
  // The last two readings would cut the time of 'a' to one minute if a bounced reading or another
  // race were accepted.
  const passings = [
    ...climb('racing', 0, 5),
    reading('half', 'foot', 3),
    ...climb('backwards', 20, 10),
    ...climb('b', 10, 40),
    ...climb('a', 0, 30),
    ...climb('c', 0, 31),
    ...climb('guest', 0, 20),
    ...climb('level', 7, 7),
    { ...reading('a', 'top', 1), status: 'BOUNCED_BY_DEVICE' },
    { ...reading('a', 'top', 1), race_token: 'other' },
  ];
  // The guest is fastest but unranked, so 'b' and 'a' share rank 1 and 'c' gets rank 3. In that
  // tie, 'b' comes first because its passings are earlier in the list. Finishers without a
  // positive time follow, and the rider still racing is last despite a time of 5 minutes.
  expect(summary(inputs(participants, passings))).toEqual([
    'guest 20 30 Km/h -',
    'b 30 20 Km/h 1',
    'a 30 20 Km/h 1',
    'c 31 19.35 Km/h 3',
    'half - - -',
    'backwards -10 - -',
    'level 0 - -',
    'racing 5 - -',
  ]);
});

it('applies individual start times to segments that begin at the gun', () => {
  const participants = [
    rider('gun'),
    rider('wave', { group_id: 'Guests' }),
    rider('own', { group_id: 'Guests', individual_start_time: '09:20:00' }),
  ];
  const passings = ['gun', 'wave', 'own'].map((token) => reading(token, 'top', 30));
  const times = buildSegmentResults(inputs(participants, passings, 'from-gun')).segment_passings;
  // All reach the top at 09:30. The individual start at 09:20 gives 10 minutes without the group
  // difference, while 'wave' gets 30 minus 1.
  expect(times?.map((row) => [row.participant_token, row.segment_time_millis! / 60_000])).toEqual([
    ['own', 10],
    ['wave', 29],
    ['gun', 30],
  ]);
});

it('returns the same rows as a full rebuild after each change', () => {
  const participants = ['a', 'b', 'c'].map((token) => rider(token, { group_id: 'Guests' }));
  const first = [...climb('a', 0, 30), ...climb('b', 0, 20)];
  const races = [{ race_token: 'r', start_timestamp: '2024-05-01T08:59:00.000' }];
  const builder = new SegmentResultsBuilder();
  // The steps add a participant's passings, add an earlier closing reading, remove a participant
  // while reversing the passings, and then change the segment, the race start and the groups.
  // Anything left over from a previous step would show up as a difference.
  for (const step of [
    inputs(participants, first),
    inputs(participants, [...climb('c', 0, 25), ...first]),
    inputs(participants, [...first, reading('a', 'top', 10)]),
    inputs(participants.slice(1), first.toReversed()),
    inputs(participants, first, 'from-gun'),
    { ...inputs(participants, first, 'from-gun'), event: { ...EVENT, races } },
    { ...inputs(participants, first, 'from-gun'), event: { ...EVENT, races, groups: [] } },
  ]) {
    expect(builder.build(step)).toEqual(buildSegmentResults(step));
  }
});
