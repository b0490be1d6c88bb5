import { describe, expect, it } from 'vitest';
import { formatGapCompact, formatTimeTrialGap } from '../formats/gaps';
import { pointsForPosition } from './competitionRanking';
import type { PodiumSourceRow } from './podiums';
import { createRankingEngine } from './rankingEngine';

interface Row extends PodiumSourceRow {
  name?: string;
  group_pace?: string;
}

function row(participant_token: string, seconds: number, more: Row = {}): Row {
  return { participant_token, participant_status: 'FINISH', race_time_millis: seconds * 1000, ...more };
}

/** The rows must be sorted by time. */
function ranked(...rows: Row[]): Row[] {
  const taken = new Map<unknown, number>();
  const next = (key: unknown) => taken.set(key, (taken.get(key) ?? 0) + 1).get(key)!;
  return rows.map((entry) => ({
    ...entry,
    rankings: {
      global_rank: next('all'),
      gender_rank: next(entry.gender),
      age_group_rank: next(entry.age_group),
      group_rank: null,
      ...entry.rankings,
    },
  }));
}

function tokens(rows: readonly Row[] | undefined): string {
  return (rows ?? []).map((entry) => entry.participant_token).join(' ');
}

describe('podiums', () => {
  const RACE = ranked(
    row('a', 60, { gender: 'M', age_group: 'M40' }),
    row('b', 61, { gender: 'F', age_group: 'F40' }),
    row('c', 62, { gender: 'M', age_group: 'M40' }),
    row('d', 63, { gender: 'M', age_group: 'M30' }),
    row('e', 64, { gender: 'M', age_group: 'M40' }),
    row('f', 65, { gender: 'M', age_group: 'M40' }),
    row('timeless', 0, { gender: 'F', age_group: 'F40' }),
    row('racing', 50, { gender: 'F', age_group: 'F40', participant_status: 'IN_RACE' }),
  );

  it('excludes participants on gender podiums from age-group podiums by default', () => {
    const engine = createRankingEngine(RACE);
    expect(tokens(engine.buildPodiumRows({ scope: 'GENDER' }))).toBe('a c d b');
    expect(tokens(engine.buildPodiumRows({ scope: 'AGE_GROUP' }))).toBe('e f');
    expect(tokens(engine.buildPodiumRows({ scope: 'AGE_GROUP', exclusionRules: false }))).toBe('a c e b d');
    // `winners` is the size of the gender podiums. Only participants on these podiums are excluded, even if the
    // age-group podium is larger.
    expect(tokens(engine.buildPodiumRows({ scope: 'AGE_GROUP', topN: 10, winners: 1 }))).toBe('c e f d');
    expect(
      tokens(engine.buildPodiumRows({ scope: 'AGE_GROUP', groupKey: 'M40', applyExclusionRules: false })),
    ).toBe('a c e');
    expect(engine.buildPodiumRows({ scope: 'GENDER' })).toBe(
      engine.buildPodiumRows({ scope: 'GENDER', topN: 3 }),
    );

    const sets = engine.buildScopeSets({ scope: 'AGE_GROUP' });
    expect([...sets.keys()]).toEqual(['M40', 'F40', 'M30']);
    expect(
      sets.get('M40')!.map((entry) => [entry.rank, entry.rankings.age_group_rank, entry.gap_display]),
    ).toEqual([
      [1, 3, "0''"],
      [2, 4, "1.0''"],
    ]);
    expect([...engine.buildScopeSets({ scope: 'GENDER', onlyCompleted: true }).keys()]).toEqual(['M']);
  });

  it('finds out whether anybody is both on a gender podium and on an age-group podium', () => {
    const noGender = { rankings: { gender_rank: null } };
    const mixed = ranked(
      row('a', 60, { age_group: 'U12', ...noGender }),
      row('b', 61, { age_group: 'U12', gender: 'F' }),
    );
    const isAnybody = (rows: Row[], topN: number) => createRankingEngine(rows).hasWinnersToExclude(topN);
    expect([isAnybody(RACE, 1), isAnybody(mixed, 1), isAnybody(mixed, 2)]).toEqual([true, false, true]);
    expect(isAnybody(ranked(row('a', 60, { age_group: 'U12', ...noGender })), 3)).toBe(false);
  });

  it('includes everybody who is tied for the last place on the podium', () => {
    const rows = [1, 2, 3, 3, 5].map((global_rank, index) =>
      row(String(index), 60 + global_rank, { rankings: { global_rank } }),
    );
    const overall = createRankingEngine(rows).buildScopeSets().get('OVERALL')!;
    expect(overall.map((entry) => [entry.lapGapMillis, entry.lapIntervalMillis])).toEqual([
      [0, null],
      [1000, 1000],
      [2000, 1000],
      [2000, 0],
    ]);
  });

  it('ranks the participants of a city by overall rank if they have no city rank', () => {
    const rows = [row('a', 3, { city: 'X' }), row('b', 2, { city: 'X' }), row('c', 1, { city: 'X' })];
    const known = rows.map((entry, index) => ({ ...entry, rankings: { global_rank: 3 - index } }));
    expect(tokens(createRankingEngine(known).buildPodiumRows({ scope: 'CITY', topN: 2 }))).toBe('c b');
  });

  it('sorts the podium of a time trial by rank', () => {
    const lap = (sector_seq: number) => ({
      lap_completed: false,
      sectors: [{ sector_seq, sector_time_millis: 40_000 }],
    });
    const closed = (seconds: number) => ({ lap_completed: true, accumulated_time_millis: seconds * 1000 });
    const rider = (token: string, global_rank: number, total: number, laps: PodiumSourceRow['laps']) =>
      row(token, 0, {
        rankings: { global_rank },
        completed_laps_count: 3,
        total_elapsed_time_millis: total * 1000,
        laps,
      });
    const rows = [
      rider('b', 2, 350, [closed(310), lap(1)]),
      rider('c', 3, 390, [closed(320)]),
      rider('d', 3, 390, [closed(320)]),
      rider('a', 1, 380, [closed(300), lap(2)]),
    ];
    const podium = createRankingEngine(rows, true).buildScopeSets().get('OVERALL')!;
    expect(podium.map((entry) => [entry.participant_token, entry.lapGapMillis, entry.gap_display])).toEqual([
      ['a', null, '—'],
      ['b', 10_000, "10.0''"],
      ['c', 20_000, "20.0''"],
      ['d', 20_000, "20.0''"],
    ]);
  });
});

describe('group rankings', () => {
  const rows = [
    row('a', 100, {
      group_id: '10',
      group_pace: '4:00 min/Km',
      rankings: {
        global_rank: 2,
        group_ranks: [
          { group_id: '10', rank: 2 },
          { group_id: '2', rank: 1 },
        ],
      },
    }),
    row('b', 90, {
      group_id: '10',
      rankings: { global_rank: 1, group_ranks: [{ group_id: '10', rank: 1 }] },
    }),
    row('c', 95, { city: 'X', rankings: { global_rank: null, group_ranks: [], city_rank: 1 } }),
  ];
  const engine = createRankingEngine(rows);

  it('creates a podium for each group', () => {
    expect(engine.getAvailableScopes()).toEqual(['OVERALL', 'CITY', 'GROUP']);
    expect(engine.getSubgroupKeys('GROUP')).toEqual(['2', '10']);
    expect([...engine.getSubgroupCounts('GROUP')]).toEqual([
      ['10', 2],
      ['2', 1],
    ]);
    expect(tokens(engine.buildPodiumRows({ scope: 'GROUP', groupKey: '10' }))).toBe('b a');

    const card = engine.buildParticipantRankingRows('a')!;
    const lines = [...card.rankings].map(([key, { label, place, total }]) => [key, label, place, total]);
    expect(lines).toEqual([
      ['OVERALL', 'Overall', 2, 2],
      ['GROUP:10', 'Group', 2, 2],
      ['GROUP:2', 'Group', 1, 1],
    ]);
    expect(engine.buildParticipantRankingRows('nobody')).toBeNull();
  });
});

it.each<[number | null, string, string?]>([
  [0, "0''"],
  [250, '250ms'],
  [12_345, "12.3''", "12.345''"],
  [12_350, "12.4''"],
  [-1500, "1.5''"],
  [125_000, "2m 5''"],
  [119_600, "2m 0''"],
  [null, '—'],
])('formats a gap of %s ms as %s', (millis, text, exact) => {
  expect(formatGapCompact(millis)).toBe(text);
  if (exact) expect(formatGapCompact(millis, 'MILLISECONDS')).toBe(exact);
});

it.each([
  [500, 2, '2 L'],
  [5000, 0, "5.0''"],
  [-1, null, '—'],
  [null, undefined, '—'],
])('formats a time-trial gap of %s ms and %s laps as %s', (millis, laps, text) => {
  expect(formatTimeTrialGap(millis, laps)).toBe(text);
});

it.each([
  [1, 10],
  [3, 0],
  [5, 2],
  [2.5, 0],
  [0, 0],
])('finds the points for a position in the points table: position %s, %s points', (position, points) => {
  const table = [
    { position: 1, points: 10 },
    { position: 3, endPosition: 2, points: 7 },
    { position: 4, endPosition: 0, points: 2 },
  ];
  expect(pointsForPosition(position, table)).toBe(points);
});
