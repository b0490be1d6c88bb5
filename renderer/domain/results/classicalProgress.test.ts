/*
 * Tests the live standings of a classical race, through single full builds and through one builder
 * fed with successive changes. The helpers turn minutes after the start into passings and put them
 * into a race with four checkpoints, so expected times can be read off the numbers in each case.
 * The cases cover order, gaps, checkpoint ranks, adjusted start times and group segments. The last
 * case compares incremental builds with full ones and checks that unaffected rows stay the same
 * objects.
 */
import { describe, expect, it } from 'vitest';
import type { Participant, Passing, Segment } from '../generated/records';
import { buildClassicalRaceProgress, RaceProgressBuilder } from './classicalProgress';
import type { RaceResultInputs } from './classicalResults';

/**
 * The order of the keys matters, because `run` assigns its minutes to checkpoints in this order.
 */
const LAPS: Record<string, number | null> = { start: 0, km10: 1, km20: 2, finish: 9999 };

/** A passing at the given number of minutes after 9:00. */
function passing(
  participant_token: string,
  checkpoint_token: string,
  minutes: number,
  more: Partial<Passing> = {},
) {
  // Minutes above 59 roll over, so 90 gives 10:30. Cutting off the final `Z` leaves a timestamp
  // without a zone, in the same form as the race's `start_timestamp`.
  const timestamp = new Date(Date.UTC(2024, 4, 1, 9, minutes)).toISOString().slice(0, -1);
  return {
    participant_token,
    checkpoint_token,
    lap_id: LAPS[checkpoint_token],
    timestamp,
    status: 'VALID',
    ...more,
  };
}

/**
 * Takes at most four times, one per checkpoint from the start on. `run('a', 0, 50)` reaches `km10`
 * and no further.
 */
function run(token: string, ...minutes: number[]): Passing[] {
  return minutes.map((minute, index) => passing(token, Object.keys(LAPS)[index]!, minute));
}

function runner(participant_token: string, more: Partial<Participant> = {}): Participant {
  return { participant_token, status: 'IN_RACE', ...more };
}

/**
 * Starts at the reading on the start line rather than at the gun, so a late start does not count
 * against the participant.
 */
const CHIP_TIME: Segment = {
  segment_token: 'chip-time',
  name: 'chip-time',
  race_token: 'r',
  checkpoint_from: 'start',
  lap_from: 0,
  checkpoint_to: 'finish',
  lap_to: 9999,
  race_order_segment: true,
};

function race(
  participants: Participant[],
  passings: Passing[],
  segments: Segment[] = [],
  groups: object[] = [],
) {
  const checkpoints = Object.entries(LAPS).map(([checkpoint_token, lap_id]) => ({
    checkpoint_token,
    lap_id,
  }));
  // Only `km10` has a name of its own. The other splits are named after their tokens.
  const event = {
    races: [{ race_token: 'r', start_timestamp: '2024-05-01T09:00:00.000', checkpoints }],
    checkpoints: [{ checkpoint_token: 'km10', name: 'Bridge' }],
    segments,
    groups,
  };
  return { event, race_token: 'r', participants, passings } satisfies RaceResultInputs;
}

/** Returns each row as a string: "token minutes gap". */
function summary(inputs: RaceResultInputs): string[] {
  const minutes = (millis: number | null) => (millis === null ? '-' : millis / 60_000);
  return buildClassicalRaceProgress(inputs).map((row, index) => {
    // Holds only while no two rows tie, because tied participants share a position.
    expect(row.position).toBe(index + 1);
    return `${row.participant_token} ${minutes(row.current_race_time_millis)} ${minutes(row.gap_millis)}`;
  });
}

describe('order of the live standings', () => {
  it('sorts participants by distance, then by time', () => {
    const participants = [
      runner('dnf', { status: 'DNF' }),
      ...['a', 'b', 'c', 'd'].map((token) => runner(token)),
    ];
    const passings = [
      ...run('dnf', 0, 30, 60, 90),
      ...run('a', 0, 50),
      ...run('b', 0, 40, 95),
      ...run('c', 0, 45, 90),
    ];
    // `c` and `b` both reached `km20`, hence the gap of 5 minutes. `a` is a checkpoint behind and
    // gets no gap. `dnf` comes last despite having reached the finish, even behind `d`, who has no
    // reading at all.
    expect(summary(race(participants, passings))).toEqual([
      'c 90 -',
      'b 95 5',
      'a 50 -',
      'd - -',
      'dnf 90 -',
    ]);
  });

  it('sorts finishers by official time instead of gun time', () => {
    const participants = [runner('late'), runner('early', { penalty_or_reward_time_seconds: 60 })];
    const passings = [...run('late', 10, 50, 90, 130), ...run('early', 0, 45, 85, 125)];
    const rows = buildClassicalRaceProgress(race(participants, passings, [CHIP_TIME]));
    expect(
      rows.map((row) => [row.participant_token, row.official_time_millis! / 60_000, row.gap_millis]),
    ).toEqual([
      ['late', 120, null],
      ['early', 126, 360_000],
    ]);
  });
});

describe('checkpoint splits', () => {
  it('uses the earliest reading at each checkpoint', () => {
    // The second `km10` reading of `b`, at minute 45, must not replace the one at 41.
    const passings = [
      ...run('a', 0, 40, 85),
      ...run('b', 0, 41, 80),
      passing('b', 'km10', 45),
      ...run('c', 0, 40),
    ];
    const rows = buildClassicalRaceProgress(
      race(
        ['a', 'b', 'c'].map((token) => runner(token)),
        passings,
      ),
    );
    const splits = rows.map((row) => row.checkpoints.map((split) => split.checkpoint_rank));
    // The rows are `b`, `a`, `c`. At `km10`, `a` and `c` tie at 40 minutes and share rank 1, so
    // `b` gets rank 3 rather than 2.
    expect(splits).toEqual([
      [1, 3, 1, null],
      [1, 1, 2, null],
      [1, 1, null, null],
    ]);
    // `b` goes from rank 3 to 1 and gains two places, `a` drops from 1 to 2, and `c` stays at 1.
    expect(rows.map((row) => row.position_change)).toEqual([2, -1, 0]);
    expect(rows[0]!.checkpoints[1]).toEqual({
      checkpoint_token: 'km10',
      checkpoint_name: 'Bridge',
      lap_id: 1,
      checkpoint_time_millis: 2_460_000,
      checkpoint_rank: 3,
      timestamp: '2024-05-01T09:41:00.000',
    });
  });

  it('does not rank automatically created starts', () => {
    const made = { status: 'SYNTHETIC_START_CREATED' };
    const groups = [{ label: 'Wave', time_difference: -30 }];
    const participants = [runner('dsq', { status: 'DSQ' }), runner('a'), runner('b', { group_id: 'Wave' })];
    const passings = participants.flatMap(({ participant_token }, index) => [
      passing(participant_token!, 'start', 0, made),
      passing(participant_token!, 'km10', 40 + index),
    ]);
    passings.push(passing('b', 'km20', 80));
    const rows = buildClassicalRaceProgress(race(participants, passings, [], groups));
    // The wave's difference of -30 seconds would put the start of `b` at -30 seconds, but a
    // created start does not go below 0.
    expect(rows.map((row) => row.checkpoints[0]!.checkpoint_time_millis)).toEqual([0, 0, 0]);
    const places = rows.map(({ checkpoints, position_change }) => [
      checkpoints.map((split) => split.checkpoint_rank),
      position_change,
    ]);
    // `b` is second at `km10` with 41.5 minutes against 41 for `a`, then first at `km20`. The
    // disqualified participant was faster there but takes no rank.
    expect(places).toEqual([
      [[null, 2, 1, null], 1],
      [[null, 1, null, null], null],
      [[null, null, null, null], null],
    ]);
  });

  it('accepts readings without a lap or without a valid timestamp', () => {
    // The first reading matches `km10` although it names no lap. The second has no usable
    // timestamp, so its stored race time of 80 minutes counts.
    const passings = [
      passing('a', 'km10', 40, { lap_id: null }),
      passing('a', 'km20', 0, { timestamp: '?', race_time_millis: 80 * 60_000 }),
    ];
    expect(summary(race([runner('a')], passings))).toEqual(['a 80 -']);
  });

  it.each([
    ['the time difference of a wave', { group_id: 'B' }, 38],
    ['an individual start time', { group_id: 'B', individual_start_time: '09:10' }, 30],
    ['a penalty', { penalty_or_reward_time_seconds: 60 }, 41],
  ])('adjusts the race time for %s', (_, participant, minutes) => {
    // The difference of -120 seconds turns 40 minutes into 38. With an individual start at 09:10
    // the result is 30 and not 28, so the group's difference is not applied on top.
    const groups = [{ label: 'B', time_difference: -120 }];
    expect(summary(race([runner('a', participant)], [passing('a', 'km10', 40)], [], groups))).toEqual([
      `a ${minutes} -`,
    ]);
  });
});

it("times the members of a group over the group's own ranking segment", () => {
  const half = { ...CHIP_TIME, segment_token: 'half', name: 'half', checkpoint_to: 'km20', lap_to: 2 };
  const segments = [
    CHIP_TIME,
    { ...half, race_order_segment: false, race_order_override_group_ids: ['Half'] },
  ];
  // Both have the same readings, so the differing group fields come from the group alone. For `a`,
  // start to `km20` takes 80 minutes.
  const participants = [runner('a', { group_id: 'Half' }), runner('b')];
  const rows = buildClassicalRaceProgress(
    race(participants, [...run('a', 0, 40, 80), ...run('b', 0, 40, 80)], segments),
  );
  expect(rows.map((row) => [row.group_race_time_millis, row.group_race_order_segment_name])).toEqual([
    [4_800_000, 'half'],
    [null, null],
  ]);
});

it('returns the same rows as a full rebuild after each change', () => {
  const participants = ['a', 'b', 'c'].map((token) => runner(token));
  const first = [...run('a', 0, 40, 80), ...run('b', 0, 45)];
  // The steps add a participant's passings ahead of the others, remove them again while a finish
  // is read twice, replace a participant's record, and finally drop a participant together with
  // the segment.
  const steps = [
    race(participants, first, [CHIP_TIME]),
    race(participants, [...run('c', 0, 41), ...first], [CHIP_TIME]),
    race(participants, [...first, passing('b', 'finish', 120), passing('b', 'finish', 121)], [CHIP_TIME]),
    race([runner('a', { status: 'DSQ' }), ...participants.slice(1)], first, [CHIP_TIME]),
    race(participants.slice(1), first),
  ];
  const builder = new RaceProgressBuilder();
  // The builder carries its state from step to step, while the expected rows come from a new one
  // each time.
  for (const step of steps) expect(builder.build(step)).toEqual(buildClassicalRaceProgress(step));

  const before = builder.build(race(participants, first));
  const after = builder.build(race(participants, [...run('c', 0, 50), ...first]));
  // `c` reaches `km10` at minute 50, behind `a` at 40 and `b` at 45, so no rank of theirs moves.
  // At minute 41 it would push `b` to rank 3 and replace that row too.
  expect(after.map((row, index) => row === before[index])).toEqual([true, true, false]);
});
