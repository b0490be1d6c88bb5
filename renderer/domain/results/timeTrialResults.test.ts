/*
 * Checks time trial results from raw passings to finished rows, mostly through
 * `buildTTRaceResults`. Small helpers build the passings, participants and race, so that a plain
 * number in a test is a count of seconds after the 9:00 start, while expected times are in
 * milliseconds. The tests cover lap timing first, then order, ranks and gaps. The last one feeds a
 * single builder a series of changes and compares it with a full rebuild after each.
 */
import { describe, expect, it } from 'vitest';
import type { Participant, Passing, Race } from '../generated/records';
import type { RaceResultInputs } from './classicalResults';
import { computeTimeTrialGaps } from './timeTrialGaps';
import { buildTTRaceResults, TimeTrialResultsBuilder, type TimeTrialResultRow } from './timeTrialResults';

const GATE = 'gate';

/** The time of day at the given number of seconds after the start at 9:00. */
function at(seconds: number): string {
  // Months count from zero, so 4 is May, and seconds above 59 carry over: `at(100)` is
  // 2024-05-01T09:01:40.000. The slice removes the "Z", which leaves a time of day without a zone.
  return new Date(Date.UTC(2024, 4, 1, 9, 0, seconds)).toISOString().slice(0, -1);
}

function crossing(
  participant_token: string,
  virtual_lap: number,
  seconds: number,
  more: Partial<Passing> = {},
): Passing {
  const closes = { closes_lap: true, checkpoint_token: GATE };
  // `more` is spread last so that a test can replace any default, including `closes_lap`, which
  // `sector` sets to false.
  return { participant_token, virtual_lap, timestamp: at(seconds), status: 'VALID', ...closes, ...more };
}

function sector(participant_token: string, lap: number, sector_seq: number, seconds: number): Passing {
  return crossing(participant_token, lap, seconds, {
    closes_lap: false,
    sector_seq,
    checkpoint_token: `s${sector_seq}`,
  });
}

/** Returns passings that end laps 1, 2, 3 and so on at the given seconds. */
function laps(token: string, ...seconds: number[]): Passing[] {
  return seconds.map((second, index) => crossing(token, index + 1, second));
}

function rider(participant_token: string, more: Partial<Participant> = {}): Participant {
  // The default status is FINISH because `global_rank` is given to finishers only. Tests about
  // riders on the course must set IN_RACE.
  return { participant_token, race_token: 'r', status: 'FINISH', ...more };
}

function timeTrial(
  participants: Participant[],
  passings: Passing[],
  race: Partial<Race> = {},
  event: object = {},
): RaceResultInputs {
  // `race` comes last, so a test can remove the start time or change the timing format.
  const entry = { race_token: 'r', timing_format: 'TIME_TRIAL', start_timestamp: at(0), ...race };
  return { event: { races: [entry], ...event }, race_token: 'r', participants, passings };
}

function rowsOf(inputs: RaceResultInputs): TimeTrialResultRow[] {
  return buildTTRaceResults(inputs).time_visualization ?? [];
}

/** Returns each row as a string: "token laps rank gapLaps gapSeconds". */
function summary(inputs: RaceResultInputs): string[] {
  // The lap shown is `progress_lap`, which includes an open lap. A dash means that there is no
  // rank or no time gap, as for a rider who is a lap behind.
  return rowsOf(inputs).map((row) => {
    const gap = row.tt_gap_millis === null ? '-' : row.tt_gap_millis / 1000;
    return `${row.participant_token} ${row.progress_lap} ${row.rankings.global_rank ?? '-'} ${row.tt_gap_laps} ${gap}`;
  });
}

it.each([
  ['RaceNotFound', {}, 'other'],
  ['RaceNotFound', { start_timestamp: null }, 'r'],
  ['RaceIsNotTimeTrial', { timing_format: 'CLASSICAL' }, 'r'],
  ['PassingsNotFound', {}, 'r'],
])('returns the reason if there are no results: %s', (description, race, race_token) => {
  // Neither rider can produce a row: a has only a bounced passing and b belongs to race x. The
  // last case therefore gets past the race checks and ends with PassingsNotFound.
  const invalid = crossing('a', 1, 60, { status: 'BOUNCED_BY_DEVICE' });
  const inputs = timeTrial([rider('a'), rider('b', { race_token: 'x' })], [invalid, ...laps('b', 60)], race);
  expect(buildTTRaceResults({ ...inputs, race_token })).toEqual({ description });
});

describe('laps', () => {
  it('times each lap from the end of the previous lap', () => {
    // The group difference of -10 moves the start to 10 s, so lap 1 takes 100 - 10 = 90 s. The 30
    // s penalty is added to the race time, 90 + 30 = 120 s, but not to the lap time. 1000 m in 90
    // s is 40 km/h.
    const inputs = timeTrial(
      [rider('a', { group_id: 'B', penalty_or_reward_time_seconds: 30 })],
      [...laps('a', 100, 190, 280), sector('a', 4, 1, 320)],
      { type: 'BIKE', lap_length_meters: 1000 },
      { groups: [{ label: 'B', time_difference: -10 }] },
    );
    const [row] = rowsOf(inputs);
    expect(row!.laps.map((lap) => [lap.lap_time_millis, lap.accumulated_time_millis, lap.lap_pace])).toEqual([
      [90_000, 120_000, '40 Km/h'],
      [90_000, 210_000, '40 Km/h'],
      [90_000, 300_000, '40 Km/h'],
      [null, null, null],
    ]);
    // Lap 4 is open and has no lap time, yet its sector is timed from the end of lap 3: 320 - 280
    // = 40 s.
    expect(row!.laps[3]!.sectors[0]!.sector_time_millis).toBe(40_000);
    // All three laps take 90 s, and the first one stays the fastest. The total includes the open
    // lap: 320 - 10 + 30 = 340 s.
    expect(row).toMatchObject({
      completed_laps_count: 3,
      progress_lap: 4,
      fastest_lap_no: 1,
      fastest_lap_millis: 90_000,
      total_elapsed_time_millis: 340_000,
    });
  });

  it('subtracts pauses from lap times', () => {
    const race = { pauses: [{ start_ts: at(120), end_ts: at(150) }] };
    const event = { checkpoints: [{ checkpoint_token: GATE, name: 'Gate', time_correction_seconds: 2 }] };
    const [row] = rowsOf(timeTrial([rider('a')], laps('a', 100, 200), race, event));
    // The 2 s correction applies to the gate but not to the start, so lap 1 is 100 + 2 = 102 s. In
    // lap 2 it cancels out at both ends, which leaves 200 - 100 - 30 = 70 s.
    expect(row!.laps.map((lap) => lap.lap_time_millis)).toEqual([102_000, 70_000]);
    // The flag is left out instead of being false, so a sector without a pause gives undefined.
    expect(row!.laps.map((lap) => lap.sectors[0]!.had_pause)).toEqual([undefined, true]);
    expect(row!.laps[0]!.close_checkpoint_name).toBe('Gate');
    // 200 s plus the 2 s correction, minus the 30 s pause.
    expect(row!.total_elapsed_time_millis).toBe(172_000);
  });

  it('starts the first lap at the end of the initial section', () => {
    const passings = [crossing('a', 0, 25, { tt_initial_section: true }), ...laps('a', 100)];
    const race = { initial_finish_crossing: true, initial_section_distance_meters: 300 };
    const penalized = rider('a', { penalty_or_reward_time_seconds: 30 });
    const [row] = rowsOf(timeTrial([penalized], passings, race));
    // Neither the section time nor the lap time contains the 30 s penalty. Lap 1 runs from 25 s to
    // 100 s, and lap 0 does not appear among the laps.
    expect(row!.initial_section).toEqual({ timestamp: at(25), time_millis: 25_000, distance_meters: 300 });
    expect(row!.laps.map((lap) => [lap.lap_no, lap.lap_time_millis])).toEqual([[1, 75_000]]);
  });

  it('uses individual start times only in races with individual starts', () => {
    const participants = [rider('a', { individual_start_time: '09:01:00' })];
    // The individual start is 60 s after the race start, which leaves 40 of the 100 s.
    expect(
      rowsOf(timeTrial(participants, laps('a', 100), { start_mode: 'INDIVIDUAL' }))[0]!.laps[0],
    ).toMatchObject({
      lap_time_millis: 40_000,
    });
    expect(rowsOf(timeTrial(participants, laps('a', 100)))[0]!.laps[0]).toMatchObject({
      lap_time_millis: 100_000,
    });
  });

  it('ranks the participants on each lap', () => {
    const passings = [...laps('a', 100, 230), ...laps('b', 110, 210), ...laps('c', 110, 240)];
    const rows = rowsOf(timeTrial([rider('a'), rider('b'), rider('c')], passings));
    const ranks = rows.map((row) => [
      row.participant_token,
      ...row.laps.map((lap) => [lap.lap_rank, lap.interval_millis, lap.gap_millis, lap.position_change]),
    ]);
    // After lap 1, b and c share rank 2 at 110 s, so c's interval is 0 while its gap to a is 10 s.
    // After lap 2 the race times are 210, 230 and 240 s, so b gains a place and the other two lose
    // one each.
    expect(ranks).toEqual([
      ['b', [2, 10_000, 10_000, '='], [1, null, null, '+1']],
      ['a', [1, null, null, '='], [2, 20_000, 20_000, '-1']],
      ['c', [2, 0, 10_000, '='], [3, 10_000, 30_000, '-1']],
    ]);
  });
});

describe('order, ranks and gaps', () => {
  it('ranks finishers by laps, then by time', () => {
    const participants = ['a', 'b', 'c', 'd'].map((token) => rider(token, { bib: token }));
    const passings = [
      ...laps('a', 100),
      ...laps('b', 100, 200),
      ...laps('c', 120, 200),
      ...laps('d', 100, 210),
    ];
    // b and c both finish two laps at 200 s and share rank 1, although their first laps differ.
    // The next rank is 3, and a, who is a lap behind, gets no time gap.
    expect(summary(timeTrial(participants, passings))).toEqual([
      'b 2 1 0 0',
      'c 2 1 0 0',
      'd 2 3 0 10',
      'a 1 4 1 -',
    ]);
  });

  it('gives a position to participants who are still racing', () => {
    const participants = [
      rider('guest', { group_id: 'Guests' }),
      rider('a'),
      ...['b', 'c'].map((token) => rider(token, { status: 'IN_RACE' })),
      rider('lapped'),
      rider('out', { status: 'DNF' }),
    ];
    const passings = [
      ...laps('guest', 80, 160, 240),
      ...laps('a', 100, 200),
      ...['b', 'c'].flatMap((token) => laps(token, 110, 210)),
      ...laps('lapped', 150),
      ...laps('out', 90, 180),
    ];
    const groups = [{ label: 'Guests', ranking_exclusions: ['OVERALL'] }];
    const rows = rowsOf(timeTrial(participants, passings, {}, { groups }));
    const places = rows.map((row) => [
      row.participant_token,
      row.position,
      row.rankings.global_rank,
      row.tt_gap_laps,
      row.laps[0]!.lap_rank,
    ]);
    // The guest has the most laps but takes no position, and the leading lap count comes from a
    // instead. Riders b and c share position 2 without a `global_rank`, so the lapped finisher is
    // fourth on the road but second among finishers.
    expect(places).toEqual([
      ['guest', null, null, 0, null],
      ['a', 1, 1, 0, 1],
      ['b', 2, null, 0, 2],
      ['c', 2, null, 0, 2],
      ['lapped', 4, 2, 1, 4],
      ['out', null, null, 0, null],
    ]);
  });

  it('uses the time of day to separate riders who finish a lap during the same pause', () => {
    const riders = ['a', 'b', 'c', 'd'];
    // The clock is paused from 130 to 600 s. Riders b and c cross at the same moment during the pause, and rider d
    // crosses after it.
    const inputs = timeTrial(
      riders.map((token) => rider(token)),
      [
        ...laps('a', 50, 100, 137),
        ...laps('b', 51, 105, 135),
        ...laps('c', 52, 104, 135),
        ...laps('d', 53, 99, 602),
      ],
      { pauses: [{ start_ts: at(130), end_ts: at(600) }] },
    );
    const rows = rowsOf(inputs).map((row) => [
      row.participant_token,
      row.total_elapsed_time_millis,
      row.rankings.global_rank,
      row.position,
      row.laps[2]!.lap_rank,
      row.fastest_lap_millis,
    ]);
    // The clock stands at 130 s for a, b and c. Riders b and c were 5 s into the pause and a was 7
    // s into it, so a comes third. Rider d raced 2 s more after the pause. Third laps contain the
    // pause and cannot be fastest: b's would be 130 - 105 = 25 s.
    expect(rows).toEqual([
      ['b', 130_000, 1, 1, 1, 51_000],
      ['c', 130_000, 1, 1, 1, 52_000],
      ['a', 130_000, 3, 3, 3, 50_000],
      ['d', 132_000, 4, 4, 4, 46_000],
    ]);
  });

  it('sorts participants by their sector in the open lap', () => {
    const passings = [
      ...laps('b', 100, 200, 310),
      sector('b', 4, 1, 350),
      ...laps('a', 100, 200, 300),
      sector('a', 4, 1, 340),
      sector('a', 4, 2, 380),
    ];
    for (const status of ['IN_RACE', 'FINISH']) {
      const rows = rowsOf(timeTrial([rider('a', { status }), rider('b', { status })], passings));
      // Rider a is ahead for reaching sector 2, even though its last reading, at 380 s, is later
      // than b's at 350 s. The gap is 10 s because they are compared at a point both have passed:
      // 350 - 340 at sector 1, or 310 - 300 at the end of lap 3.
      expect(rows.map((row) => [row.participant_token, row.tt_gap_millis, row.tt_interval_millis])).toEqual([
        ['a', 0, null],
        ['b', 10_000, 10_000],
      ]);
      expect(rows[0]!.rankings.global_rank).toBe(status === 'FINISH' ? 1 : null);
    }
  });

  it.each([
    ['COUNT_LAST_TOUCHED_CHECKPOINT', ['b 3 1 0 0', 'a 2 2 1 -']],
    ['COUNT_LAST_COMPLETED_LAP', ['a 2 1 0 0', 'b 2 2 0 10']],
  ])(
    'applies the cutoff policy to laps that are still open at the end of the race: %s',
    (cutoff_policy, expected) => {
      // The policy has an effect only if the cutoff is enforced and the race has a checkered flag,
      // so both are set.
      const flag = { checkered_by: 'a', checkered_at_ts: at(200), checkered_virtual_lap: 2 };
      const race = { cutoff_enforced: true, cutoff_policy, ...flag };
      // Rider b's open third lap decides the winner. If it counts, b leads by a lap; if it is left
      // out, a wins with 200 s against 210 s.
      const passings = [...laps('a', 100, 200), ...laps('b', 100, 210), sector('b', 3, 1, 250)];
      expect(summary(timeTrial([rider('a'), rider('b')], passings, race))).toEqual(expected);
    },
  );

  it.each([
    ['has completed one lap fewer than the leader', laps('b', 110)],
    ["has begun, but not completed, the leader's last lap", [...laps('b', 110), sector('b', 2, 1, 150)]],
  ])('shows a gap of one lap for a rider who %s', (_, passings) => {
    const rows = rowsOf(timeTrial([rider('a'), rider('b')], [...laps('a', 100, 200), ...passings]));
    // `computeTimeTrialGaps` calculates gaps separately from the builder, so both must agree on
    // the lap count.
    const podium = computeTimeTrialGaps(rows, { keepOrder: true });
    expect(rows[1]).toMatchObject({ participant_token: 'b', tt_gap_laps: 1, tt_interval_laps: 1 });
    expect(podium.get(rows[1]!)).toMatchObject({ gapLaps: 1, intervalLaps: 1 });
  });

  it('ignores participants who left the race when calculating gaps', () => {
    const participants = [rider('out', { status: 'DSQ' }), rider('a', { status: 'IN_RACE' }), rider('b')];
    const passings = [...laps('out', 10, 20, 30), ...laps('a', 100, 200), ...laps('b', 110)];
    const inputs = timeTrial(participants, passings);
    // The disqualified rider has three laps but does not set the leading lap count. Its lap gap is
    // held at 0 instead of going negative, and it has no time gap.
    expect(summary(inputs)).toEqual(['a 2 - 0 0', 'b 1 1 1 -', 'out 3 - 0 -']);
    const onFirstLap = rowsOf(inputs).map(({ laps: [lap] }) => [lap!.lap_rank, lap!.interval_millis]);
    expect(onFirstLap).toEqual([
      [1, null],
      [2, 10_000],
      [null, null],
    ]);
  });

  it('separates times that differ by only two milliseconds', () => {
    const leader = Array.from({ length: 41 }, (_, index) => (index + 1) * 80);
    const late = [crossing('b', 1, 0, { timestamp: '2024-05-01T10:00:00.001' })];
    const later = [crossing('c', 1, 0, { timestamp: '2024-05-01T10:00:00.003' })];
    // c's passing is given before b's, so input order alone cannot produce the expected result.
    // Rider a's last lap ends at 41 × 80 = 3280 s.
    const inputs = timeTrial(
      [rider('a'), rider('b'), rider('c')],
      [...laps('a', ...leader), ...later, ...late],
    );
    expect(summary(inputs)).toEqual(['a 41 1 0 0', 'b 1 2 40 -', 'c 1 3 40 -']);
  });
});

it('returns the same rows as a full rebuild after each change', () => {
  const participants = ['a', 'b', 'c', 'd'].map((token) =>
    rider(token, { gender: token < 'c' ? 'M' : 'F', group_id: token }),
  );
  const groups = [{ label: 'a', time_difference: 30 }];
  const checkpoints = [{ checkpoint_token: GATE, time_correction_seconds: 9 }];
  const first = [...laps('a', 100, 200), ...laps('b', 110, 190), ...laps('c', 110)];
  // Each step changes one thing, such as an added, removed or reordered passing, a changed record,
  // or the event settings.
  const steps: Partial<RaceResultInputs>[] = [
    { participants, passings: first },
    { passings: [...laps('d', 110), ...first] },
    { passings: [...laps('d', 110), ...first, crossing('c', 2, 190)] },
    { passings: first.toReversed() },
    { participants: [rider('a', { status: 'DNF' }), ...participants.slice(1)] },
    { passings: first.slice(1) },
    { participants: participants.slice(1) },
    { participants, passings: first },
    { participants: participants.with(1, rider('b', { penalty_or_reward_time_seconds: 30 })) },
    { event: timeTrial([], [], {}, { groups }).event },
    { event: timeTrial([], [], {}, { groups, checkpoints }).event },
  ];
  const builder = new TimeTrialResultsBuilder();
  let inputs = timeTrial([], []);
  for (const step of steps) {
    // Steps build on each other: one that sets only `event` keeps the participants and passings of
    // the step before.
    inputs = { ...inputs, ...step };
    expect(builder.build(inputs)).toEqual(buildTTRaceResults(inputs));
  }

  const distinct = [...laps('a', 100, 200), ...laps('b', 110, 190), ...laps('c', 120)];
  const before = builder.build(timeTrial(participants, distinct)).time_visualization!;
  // The event is a new object with equal content, so the builder keeps its standings and retimes c
  // alone.
  const after = builder.build(
    timeTrial(participants, [crossing('c', 2, 300), ...distinct]),
  ).time_visualization!;
  // Rows b and a must be the same objects as before, because nothing in them changed.
  expect(after.slice(0, 2).map((row, index) => row === before[index])).toEqual([true, true]);
  // The earlier result must still show c with one lap. It would have two if the builder had
  // modified a row it had already returned.
  expect(before[2]!.laps).toHaveLength(1);
});
