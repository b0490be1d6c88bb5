/*
 * Checks the rows that buildRaceResults and RaceResultsBuilder return for small races put together
 * by helper functions. The helpers turn point strings and minutes after 9:00 into segments and
 * passings, and race() wraps them in an event, so that a case states only what matters to it. The
 * first three groups of tests build once and compare times, ranks and row order. The last group
 * keeps one builder through a series of changes and compares its answers with builds from scratch.
 */
import { describe, expect, it } from 'vitest';
import type { Participant, Passing, Segment } from '../generated/records';
import { buildRaceResults, RaceResultsBuilder, type RaceResultInputs } from './classicalResults';

/**
 * Has no zone suffix, like the timestamps from passing(), so that gun and readings are compared in
 * the same form.
 */
const START = '2024-05-01T09:00:00.000';

/**
 * The extra fields are spread last, so a caller can add an order or replace a default.
 */
function segment(name: string, from: string, to: string, more: Partial<Segment> = {}): Segment {
  const [checkpoint_from, lap_from] = pointOf(from);
  const [checkpoint_to, lap_to] = pointOf(to);
  return {
    segment_token: name,
    name,
    race_token: 'r',
    checkpoint_from,
    lap_from,
    checkpoint_to,
    lap_to,
    ...more,
  };
}

/** Splits a string such as "km10@1" into the checkpoint km10 and lap 1. */
function pointOf(text: string): [string, number] {
  const [checkpoint, lap] = text.split('@');
  // A point without a lap, such as GUNSHOT or start, gets lap 0.
  return [checkpoint!, Number(lap ?? 0)];
}

/** A passing at the given number of minutes after 9:00. */
function passing(
  participant_token: string,
  point: string,
  minutes: number,
  more: Partial<Passing> = {},
): Passing {
  const [checkpoint_token, lap_id] = pointOf(point);
  // Months count from zero in Date.UTC, so 4 is May. Calculating in UTC and cutting off the
  // trailing Z gives the same text in whatever time zone the tests run: 60 minutes become
  // 2024-05-01T10:00:00.000.
  const timestamp = new Date(Date.UTC(2024, 4, 1, 9) + minutes * 60_000).toISOString().slice(0, -1);
  return { participant_token, checkpoint_token, lap_id, timestamp, status: 'VALID', ...more };
}

/**
 * The token doubles as the bib, so runners with equal times are ordered by token. A runner is a
 * finisher unless the status is overridden.
 */
function runner(participant_token: string, more: Partial<Participant> = {}): Participant {
  return {
    participant_token,
    bib: participant_token,
    status: 'FINISH',
    gender: 'M',
    age_group: 'M40',
    ...more,
  };
}

/**
 * Measured from the gun, so a finish reading is enough for a time. CHIP_TIME also needs a reading
 * at the start. Both are flagged as the race-order segment, so a test uses one or the other.
 */
const GUN_TIME = segment('gun-time', 'GUNSHOT', 'finish@9999', { order: 1, race_order_segment: true });
const CHIP_TIME = segment('chip-time', 'start', 'finish@9999', { order: 1, race_order_segment: true });

function race(
  inputs: Partial<RaceResultInputs> & { segments?: Segment[]; groups?: object[] },
): RaceResultInputs {
  // Segments and groups live inside the event, so they are separated from the other inputs here.
  // The rest is spread last and replaces the empty participants and passings.
  const { segments = [GUN_TIME], groups = [], ...rest } = inputs;
  const event = { races: [{ race_token: 'r', start_timestamp: START }], segments, groups };
  return { event, race_token: 'r', participants: [], passings: [], ...rest };
}

function finishes(...entries: [string, number][]): Passing[] {
  return entries.map(([token, minutes]) => passing(token, 'finish@9999', minutes));
}

/** Returns each row as a string: "token minutes rank". */
function summary(inputs: RaceResultInputs): string[] {
  // A dash stands for a missing time or rank, so "dsq 50 -" is a row that has a time but no
  // overall rank.
  return buildRaceResults(inputs).map((row) => {
    const minutes = row.race_time_millis === null ? '-' : row.race_time_millis / 60_000;
    return `${row.participant_token} ${minutes} ${row.rankings.global_rank ?? '-'}`;
  });
}

describe('race time', () => {
  // The finish reading is at 10:00 throughout. A start at 9:20 leaves 40 minutes, a wave
  // difference of -120 seconds turns 60 minutes into 58, and a penalty of 30 seconds gives 60.5. A
  // bonus of 3600 seconds would leave exactly zero, which counts as no time.
  it.each([
    ['is measured from the gun', {}, {}, 60],
    [
      'is measured from an individual start time on the day of the race',
      { individual_start_time: '09:20' },
      {},
      40,
    ],
    ['includes the time difference of the wave', { group_id: 'B' }, { time_difference: -120 }, 58],
    [
      'ignores the time difference of the wave if there is an individual start time',
      { group_id: 'B', individual_start_time: '09:20:00' },
      { time_difference: -120 },
      40,
    ],
    ['includes a penalty', { penalty_or_reward_time_seconds: 30 }, {}, 60.5],
    ['includes a bonus', { penalty_or_reward_time_seconds: -60 }, {}, 59],
    ['is null if subtracting the bonus leaves zero', { penalty_or_reward_time_seconds: -3600 }, {}, null],
  ])('%s', (_, participant, group, minutes) => {
    // Group B exists in each case but affects only a participant whose group_id is B.
    const [row] = buildRaceResults(
      race({
        participants: [runner('a', participant)],
        passings: finishes(['a', 60]),
        groups: [{ label: 'B', ...group }],
      }),
    );
    expect(row!.race_time_millis).toBe(minutes === null ? null : minutes * 60_000);
    // The end timestamp is the reading itself. Penalties, bonuses and start offsets change the
    // time but not this value.
    expect(row!.segments[0]!.end_timestamp).toBe('2024-05-01T10:00:00.000');
  });

  it('is the time between the earliest valid readings at the start and the finish', () => {
    // The bounced finish at 50 and the finish on lap 1 at 30 must not count, which leaves 60 as
    // the earliest finish. A start validated by a user has no priority over an earlier valid one,
    // so the start is at 2 and the time is 60 - 2 = 58.
    const passings = [
      passing('a', 'finish@9999', 62),
      passing('a', 'finish@9999', 60),
      passing('a', 'finish@9999', 50, { status: 'BOUNCED_BY_CHECKPOINT' }),
      passing('a', 'finish@1', 30),
      passing('a', 'start', 4, { status: 'VALIDATED_BY_USER' }),
      passing('a', 'start', 2),
    ];
    const inputs = race({ segments: [CHIP_TIME], participants: [runner('a')], passings });
    expect(summary(inputs)).toEqual(['a 58 1']);
    // Reversing the list must not matter: the earliest reading is chosen by its timestamp, not by
    // its position.
    expect(summary({ ...inputs, passings: passings.toReversed() })).toEqual(['a 58 1']);
  });

  it('includes the wave offset if the start was created automatically', () => {
    // Both runners are in the same wave and have the same readings; only the status of the start
    // differs. The synthetic start of a is shifted by the wave's -120 seconds, giving 58. The real
    // reading of b is used as it is, giving 60.
    const passings = [
      passing('a', 'start', 0, { status: 'SYNTHETIC_START_CREATED' }),
      passing('b', 'start', 0),
      ...finishes(['a', 60], ['b', 60]),
    ];
    const participants = [runner('a', { group_id: 'B' }), runner('b', { group_id: 'B' })];
    const groups = [{ label: 'B', time_difference: -120 }];
    expect(summary(race({ segments: [CHIP_TIME], participants, passings, groups }))).toEqual([
      'a 58 1',
      'b 60 2',
    ]);
  });

  it('is calculated even if other records are malformed', () => {
    const passings = [
      {},
      null,
      passing('a', 'finish@9999', 60),
      passing('b', 'finish@9999', 61, { timestamp: 'soon' }),
    ] as Passing[];
    const participants = [runner('a'), runner('b'), null, {}] as Participant[];
    // The null participant gets no row, while the empty object gets one without a token, time or
    // rank. The unreadable timestamp costs b the time but not the row.
    expect(summary(race({ participants, passings }))).toEqual(['a 60 1', 'b - -', 'undefined - -']);
  });
});

describe('ranks and order', () => {
  it('ranks only finishers', () => {
    // The status of waiting has spaces and lower case on purpose: it must still be recognized, and
    // the runner gets no row. The runner y is listed before x to show that a tie is ordered by bib
    // and not by list position.
    const participants = [
      runner('dsq', { status: 'DSQ' }),
      runner('waiting', { status: ' not_started ' }),
      runner('late'),
      runner('running', { status: 'IN_RACE' }),
      runner('y'),
      runner('x'),
      runner('timeless'),
    ];
    const passings = finishes(['dsq', 50], ['late', 70], ['running', 60], ['y', 60], ['x', 60]);
    // The tie at 60 shares rank 1 and the next rank is 3. The runner still in the race has a
    // faster time than late but comes after the ranked finishers, and the disqualified one comes
    // last in spite of the fastest time.
    expect(summary(race({ participants, passings }))).toEqual([
      'x 60 1',
      'y 60 1',
      'late 70 3',
      'running 60 -',
      'timeless - -',
      'dsq 50 -',
    ]);
  });

  it('leaves a group out of the rankings from which it is excluded', () => {
    const participants = [
      runner('a', { gender: 'w', club: ' Club A', group_id: 'Elite' }),
      runner('b', { gender: 'F', club: 'Club A' }),
      runner('c', { gender: ' ', club: 'club a' }),
    ];
    const inputs = race({
      participants,
      passings: finishes(['a', 50], ['b', 60], ['c', 70]),
      groups: [{ label: 'Elite', ranking_exclusions: ['gender'] }],
    });
    // Maps both w and F to W, so a and b compete in the same gender ranking.
    inputs.event!.gender_mapping = { value_for_female: 'W, F, Female' };
    const rows = buildRaceResults(inputs);
    const ranks = rows.map(({ gender, rankings }) => [gender, rankings.gender_rank, rankings.club_rank]);
    // The exclusion takes a out of the gender ranking only, so b moves up to gender rank 1 while a
    // keeps club rank 1. Spaces around a club name are ignored but case is not, which makes c the
    // only member of "club a". A blank gender gets no gender rank.
    expect(ranks).toEqual([
      ['W', null, 1],
      ['W', 1, 2],
      ['', null, 1],
    ]);
  });

  it('includes only finishers with an overall rank in segment rankings', () => {
    const segments = [
      GUN_TIME,
      segment('climb', 'km5@1', 'km10@2', {
        order: 2,
        discipline: 'RUNNING',
        distance: 5,
        units: 'KILOMETERS',
      }),
    ];
    // Everyone starts the 5 km climb at 10, so a needs 30 minutes, b 25, dsq 10 and pacer 15. The
    // end reading of c comes before its start reading, which would give -5 minutes.
    const passings = [
      ...finishes(['a', 60], ['b', 61], ['c', 62], ['dsq', 50]),
      ...['a', 'b', 'c', 'dsq'].map((token) => passing(token, 'km5@1', 10)),
      passing('a', 'km10@2', 40),
      passing('b', 'km10@2', 35),
      passing('c', 'km10@2', 5),
      passing('dsq', 'km10@2', 20),
      ...finishes(['pacer', 63]),
      passing('pacer', 'km5@1', 10),
      passing('pacer', 'km10@2', 25),
    ];
    const participants = [
      runner('a'),
      runner('b'),
      runner('c'),
      runner('dsq', { status: 'DSQ' }),
      runner('pacer', { group_id: 'Pacers' }),
    ];
    // Written in upper case here and in lower case in the test above; both forms are accepted.
    const groups = [{ label: 'Pacers', ranking_exclusions: ['OVERALL'] }];
    const climbs = buildRaceResults(race({ segments, participants, passings, groups })).map(
      (row) => row.segments[1]!,
    );
    // Rows follow the overall order, with dsq last. The pacer and dsq keep their time and pace but
    // have no rank, and they do not push b down from rank 1.
    expect(
      climbs.map((climb) => [climb.segment_time_millis, climb.segment_pace, climb.segment_rank]),
    ).toEqual([
      [1_800_000, '6:00 min/Km', 2],
      [1_500_000, '5:00 min/Km', 1],
      [null, null, null],
      [900_000, '3:00 min/Km', null],
      [600_000, '2:00 min/Km', null],
    ]);
  });
});

describe('group rankings', () => {
  // The spaces around the group are deliberate: the segment must still apply to members of Half.
  // It is not flagged as the race-order segment, so the race as a whole is still ranked by
  // GUN_TIME.
  const HALFWAY = segment('halfway', 'GUNSHOT', 'km21@1', {
    order: 2,
    race_order_override_group_ids: [' Half '],
  });

  it("rank members by the group's own segment", () => {
    const participants = [runner('a', { group_id: 'Half' }), runner('b', { group_id: 'Half' }), runner('c')];
    const passings = [
      ...finishes(['a', 120], ['b', 110], ['c', 100]),
      passing('a', 'km21@1', 50),
      passing('b', 'km21@1', 55),
    ];
    const rows = buildRaceResults(race({ segments: [GUN_TIME, HALFWAY], participants, passings }));
    // Rows are ordered by the time over the whole race, so b comes before a, although a was faster
    // to half way and leads the group. The runner without a group falls back to the race's own
    // segment and has no group rank.
    expect(
      rows.map((row) => [
        row.participant_token,
        row.race_order_override_applied,
        row.group_race_time_millis! / 60_000,
        row.group_race_order_segment_name,
        row.rankings.group_rank,
      ]),
    ).toEqual([
      ['c', false, 100, 'gun-time', null],
      ['b', true, 55, 'halfway', 2],
      ['a', true, 50, 'halfway', 1],
    ]);
  });

  it("include members as soon as they complete the group's own segment", () => {
    // Group A has no segment of its own, so only its finisher may be ranked, even though racing
    // has a faster finish reading. In Half, the token repeats the status, and nobody has a finish
    // reading.
    const participants = [
      runner('dsq', { group_id: 'A', status: 'DSQ' }),
      runner('winner', { group_id: 'A' }),
      runner('dnf', { group_id: 'A', status: 'DNF' }),
      runner('racing', { group_id: 'A', status: 'IN_RACE' }),
      ...['DNF', 'IN_RACE', 'FINISH'].map((status) => runner(status, { group_id: 'Half', status })),
      runner('before half way', { group_id: 'Half', status: 'IN_RACE' }),
    ];
    const passings = [
      ...finishes(['dsq', 50], ['winner', 51], ['dnf', 40], ['racing', 45]),
      ...['DNF', 'IN_RACE', 'FINISH'].map((token, index) => passing(token, 'km21@1', 50 + index)),
    ];
    const rows = buildRaceResults(race({ segments: [GUN_TIME, HALFWAY], participants, passings }));
    const ranks = Object.fromEntries(rows.map((row) => [row.participant_token, row.rankings.group_rank]));
    // In Half, the runner still in the race passed half way at 51 and is ranked ahead of the
    // finisher at 52. The one who did not finish passed at 50 but is left out.
    expect(ranks).toEqual({
      ...{ dsq: null, winner: 1, dnf: null, racing: null },
      ...{ DNF: null, IN_RACE: 1, FINISH: 2, 'before half way': null },
    });
  });

  it('include participants in all their groups if the event defines which groups are ranked', () => {
    const participants = [
      runner('a', { group_id: 'Half', group_ids: ['Half', 'Club'] }),
      runner('b', { group_id: 'Club' }),
      runner('c', { group_id: 'Guests' }),
    ];
    const passings = [...finishes(['a', 120], ['b', 110], ['c', 100]), passing('a', 'km21@1', 50)];
    const groups = [{ label: 'Half' }, { label: 'Club' }, { label: 'Guests', is_rankable: false }];
    const rows = buildRaceResults(race({ segments: [GUN_TIME, HALFWAY], participants, passings, groups }));
    // Rows come in the order c, b, a. Half is the main group of a and uses its own segment, where
    // a is alone. Club compares times over the whole race, so a with 120 is behind b with 110.
    // Guests is not rankable, so c gets no ranks.
    expect(rows.map((row) => [row.rankings.group_rank, row.rankings.group_ranks])).toEqual([
      [null, []],
      [1, [{ group_id: 'Club', rank: 1 }]],
      [
        1,
        [
          { group_id: 'Club', rank: 2 },
          { group_id: 'Half', rank: 1 },
        ],
      ],
    ]);
  });
});

describe('repeated builds', () => {
  it('return the same rows as a full rebuild after each change', () => {
    const participants = ['a', 'b', 'c', 'd', 'e'].map((token, index) =>
      runner(token, { group_id: index % 2 ? 'A' : 'B', gender: index % 2 ? 'F' : 'M' }),
    );
    // Only a and c finish at first, and the passings are not in order of time.
    const first = [...finishes(['c', 62], ['a', 60]), passing('b', 'start', 1), passing('a', 'start', 0)];
    const segments = [GUN_TIME, segment('chip-time', 'start', 'finish@9999', { order: 2 })];
    const { event } = race({ segments, groups: [{ label: 'B', time_difference: 90 }] });
    // Each step names only the inputs that change; the others carry over from the step before.
    // Together they insert readings at the front and at the end, remove them, change, reorder and
    // drop participants, switch to several groups and back, and finally replace the event.
    const steps: Partial<RaceResultInputs>[] = [
      { participants, passings: first },
      { passings: [passing('b', 'finish@9999', 61), ...first] },
      { passings: [passing('b', 'finish@9999', 61), ...first, passing('d', 'finish@9999', 59)] },
      { passings: [...first, passing('d', 'finish@9999', 59)] },
      { participants: [runner('a', { status: 'DSQ' }), ...participants.slice(1)] },
      { participants: participants.toReversed() },
      { participants: [runner('e', { gender: 'F' }), ...participants.toReversed().slice(1)] },
      { participants: participants.slice(2) },
      { participants: participants.map((participant) => ({ ...participant, group_ids: ['A', 'B'] })) },
      { participants },
      { participants: participants.with(2, runner('c', { group_id: 'B', gender: 'O' })) },
      { event },
      { event: { ...event, races: [{ race_token: 'r', start_timestamp: '2024-05-01T08:59:00.000' }] } },
      { passings: [] },
      { passings: first, event: race({ segments }).event },
    ];

    const builder = new RaceResultsBuilder();
    let inputs = race({ segments });
    for (const step of steps) {
      inputs = { ...inputs, ...step };
      // The long-lived builder must agree with a new one after each step, so a time or rank left
      // over from an earlier step shows up as a difference.
      expect(builder.build(inputs)).toEqual(buildRaceResults(inputs));
    }

    // After the last step only a and c have finish readings, so they are ranked 1 and 2. The new
    // finish of b at 61 falls between them.
    const before = builder.build(inputs);
    const after = builder.build({ ...inputs, passings: [passing('b', 'finish@9999', 61), ...first] });
    // Nothing about a has changed, so the very same object must come back, not just an equal one.
    expect(after[0]).toBe(before[0]);
    // This row belongs to c, now ranked 3. The row handed out earlier must still say 2, because a
    // build replaces rows and does not edit them.
    expect(before[1]!.rankings.global_rank).toBe(2);
    expect(after.map((row) => [row.participant_token, row.rankings.global_rank]).slice(0, 3)).toEqual([
      ['a', 1],
      ['b', 2],
      ['c', 3],
    ]);
  });

  it("return a participant's times and ranks even for segments that the rows do not contain", () => {
    const participants = ['a', 'b', 'c', 'd'].map((token) => runner(token));
    participants.push(runner('dsq', { status: 'DSQ' }), runner('pacer', { group_id: 'Pacers' }));
    // The tie of b and c at 20 checks that both ways of ranking treat equal times alike. The
    // faster times of dsq and pacer must not affect the ranks of the others.
    const halfway = [30, 20, 20, 40, 10, 15].map((minutes, index) =>
      passing(participants[index]!.participant_token!, 'km21@1', minutes),
    );
    const inputs = race({
      segments: [segment('halfway', 'GUNSHOT', 'km21@1'), GUN_TIME, segment('rest', 'km21@1', 'finish@9999')],
      participants,
      passings: [...halfway, ...finishes(['a', 60], ['b', 61], ['c', 62], ['dsq', 50], ['pacer', 63])],
      groups: [{ label: 'Pacers', ranking_exclusions: ['OVERALL'] }],
    });
    // Limits the rows to the race-order segment, so the halfway and rest segments can only be read
    // through segmentsOf.
    const builder = new RaceResultsBuilder((segments) => segments.filter((each) => each.race_order_segment));
    const rows = builder.build(inputs);
    expect(rows.flatMap((row) => row.segments.map(({ name }) => name))).toEqual(rows.map(() => 'gun-time'));
    // This build lists all segments and takes its ranks from the standings, while segmentsOf
    // counts faster contenders on request. The two calculations have to agree for everyone,
    // including those without a rank.
    for (const row of buildRaceResults(inputs)) {
      expect(builder.segmentsOf(row.participant_token, { hasRanks: true })).toEqual(row.segments);
    }
  });
});
