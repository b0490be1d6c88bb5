/*
 * Checks how podium rows are chosen and then turned into display rows. Most cases feed literal
 * rows to `selectPodiumRows`, which picks the candidates for a scope, or to `preparePodiumRows`,
 * which adds positions, gaps and paces. The rows carry only the fields a case needs, so fallbacks
 * for absent fields are exercised too.
 */
import { expect, it } from 'vitest';
import { preparePodiumRows, selectPodiumRows, type PodiumCandidate } from './podiumPlaces';

/**
 * `rest` is spread last, so a case can replace the default FINISH status as well as add times.
 */
const finisher = (
  token: string,
  rankings: PodiumCandidate['rankings'],
  rest: object = {},
): PodiumCandidate => ({
  participant_token: token,
  participant_status: 'FINISH',
  rankings,
  ...rest,
});
const tokens = (rows: readonly PodiumCandidate[]) => rows.map((row) => row.participant_token).join('');
const overall = { rankField: 'rankings.global_rank', limit: 3, isTimeTrial: false };

it('includes everybody who is tied for the last place on the podium', () => {
  // The letters are dealt out by index, so the input order is B, A, C, D, E with ranks 2, 1, 3, 3,
  // 5. C and D share rank 3, which lets four rows through a limit of 3. `excludeWinners` has no
  // effect outside the AGE_GROUP scope.
  const rows = [2, 1, 3, 3, 5].map((global_rank, index) => finisher('BACDE'[index]!, { global_rank }));
  const selected = selectPodiumRows({ group: { rows }, scope: 'OVERALL', limit: 3, excludeWinners: true });
  expect(tokens(selected)).toBe('ABCD');
  const places = preparePodiumRows({ ...overall, rows }).map((row) => `${row.participant_token}${row.rank}`);
  expect(places).toEqual(['A1', 'B2', 'C3', 'D3']);
});

it('shows no gap for the winner of a laps race, even if a lapped participant has a shorter time', () => {
  const rows = [
    finisher('A', { global_rank: 1 }, { total_elapsed_time_millis: 558_600 }),
    finisher('B', { global_rank: 2 }, { total_elapsed_time_millis: 520_000, tt_gap_laps: 1 }),
  ];
  // Subtracting times would give B a gap of 520,000 - 558,600 = -38,600. B has no `tt_gap_millis`,
  // so its gap in time stays null and only the lap gap is shown.
  expect(preparePodiumRows({ ...overall, isTimeTrial: true, rows })).toMatchObject([
    { gap_millis: 0, gap_display: '—', lapGapMillis: 0, lapGapLaps: null },
    { gap_millis: null, lapGapMillis: null, lapGapLaps: 1 },
  ]);
});

it('leaves participants on a gender podium out of the age-group podiums', () => {
  const winner = finisher('W', { age_group_rank: 1, gender_rank: 2 });
  const others = [finisher('A', { age_group_rank: 2, gender_rank: 4 }), finisher('B', { age_group_rank: 3 })];
  const group = { rowsByLimit: { 3: [winner] }, rowsExcludeWinnersCandidates: [winner, ...others] };
  const podium = { group, scope: 'AGE_GROUP', limit: 3, excludeWinners: true };
  expect(tokens(selectPodiumRows({ ...podium, excludeWinners: false }))).toBe('W');
  // W is dropped because gender rank 2 is within the limit of 3. A stays with gender rank 4, and B
  // stays because a missing gender rank counts as infinity.
  expect(tokens(selectPodiumRows(podium))).toBe('AB');
  // A ready list takes precedence over filtering the candidates. It holds only B, so the result
  // shows which source was used.
  const withReadyList = { ...group, rowsByLimitExcludeWinners: { 3: others.slice(1) } };
  expect(tokens(selectPodiumRows({ ...podium, group: withReadyList }))).toBe('B');
});

it('includes only ranked finishers', () => {
  // A passes despite the case and trailing space of its status. C has an explicit null in
  // `rankings`, which blocks the fallback to its `rank` of 3. D has rank 4 in the results but
  // takes position 2 here, 3,605,250 - 3,600,000 = 5,250 behind.
  const rows = [
    finisher('A', { global_rank: 1 }, { race_time_millis: 3_600_000, participant_status: 'finish ' }),
    finisher('B', { global_rank: 2 }, { race_time_millis: 1_000, participant_status: 'IN_RACE' }),
    finisher('C', { global_rank: null }, { race_time_millis: 1_000, rank: 3 }),
    finisher('D', { global_rank: 4 }, { race_time_millis: 3_605_250 }),
  ];
  expect(preparePodiumRows({ ...overall, rows, timekeeping: 'MILLISECONDS' })).toMatchObject([
    { id: 'A', rank: 1, gap_millis: 0, gap_display: '—' },
    { id: 'D', rank: 2, gap_millis: 5_250, gap_display: "05.250''" },
  ]);
});

it("shows the time over a group's own ranking segment only on the group's podium", () => {
  const laps = finisher(
    'A',
    { global_rank: 1 },
    { completed_laps_count: 10, total_elapsed_time_millis: 1_200_000 },
  );
  // Ten laps of 400 m are 4 km. Covering them in 1,200 seconds gives 300 seconds, or 5:00, per
  // kilometre.
  const race = { isTimeTrial: true, lapLengthMeters: 400, raceType: 'RUN' } as const;
  expect(preparePodiumRows({ ...overall, ...race, rows: [laps] })[0]?.tt_average_pace).toBe('5:00 min/Km');

  const rows = [
    finisher(
      'A',
      { global_rank: 1, group_rank: 1 },
      {
        race_time_millis: 900,
        group_id: 'Elite',
        group_race_time_millis: 700,
        group_race_order_segment_name: 'Gun',
        race_order_override_applied: true,
      },
    ),
  ];
  expect(preparePodiumRows({ ...overall, rows, rankField: 'rankings.group_rank' })).toMatchObject([
    { race_time_millis: 700, ranking_race_order_segment_name: 'Gun' },
  ]);
  // The same row, ranked overall, keeps its own 900, and the override is reported as not applied
  // although the row's flag is true.
  expect(preparePodiumRows({ ...overall, rows })).toMatchObject([
    { race_time_millis: 900, ranking_race_order_override_applied: false },
  ]);
});
