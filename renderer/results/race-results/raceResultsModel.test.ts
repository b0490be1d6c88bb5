/*
 * Pins down how backend items become grid rows: who is listed, which times are shown, how missing
 * gaps and paces are computed, and when a column counts as empty. Items are deliberately
 * incomplete, as the functions have to cope with missing fields. Each test compares just the
 * fields it is about.
 */
import { expect, it } from 'vitest';
import { buildResultsGridRows, columnHasValues, type ResultRow } from './raceResultsModel';

/**
 * Laps of 400 m make the distances easy to check: ten laps are 4 km.
 */
const LAPS_RACE = { timing_format: 'TIME_TRIAL', lap_length_meters: 400 };
const finisher = (total_elapsed_time_millis: number, rest: ResultRow = {}): ResultRow => ({
  participant_status: 'FINISH',
  total_elapsed_time_millis,
  ...rest,
});

it('omits participants who are still racing or have not started', () => {
  // The status ` in_race` shows that case and spaces do not matter. The last participant in the
  // race stays because a group rank already exists. The null item disappears, while the empty
  // object is kept.
  const items = [
    { participant_token: 'A', participant_status: 'DNF' },
    { bib: '7', participant_status: ' in_race' },
    { bib: '8', participant_status: 'NOT_STARTED' },
    { bib: '12', participant_status: 'FINISH' },
    { bib: '13', participant_status: 'IN_RACE', group_id: 'Aquabike', rankings: { group_rank: 1 } },
    null,
    {},
  ];
  const rows = buildResultsGridRows(items, { timing_format: 'CLASSICAL' });
  // The id comes from the token, then the bib, then the position among the remaining rows. The
  // empty object is the fourth row, hence `row-3`.
  expect(rows.map(({ id, participant_token }) => [id, participant_token])).toEqual([
    ['A', 'A'],
    ['bib-12', undefined],
    ['bib-13', undefined],
    ['row-3', undefined],
  ]);
});

it('shows no time for DNF and DSQ, even if the participant was detected at the finish', () => {
  const times = { race_time_millis: 3_600_000, pace: '6:00 min/Km', group_race_time_millis: 3_600_000 };
  const noTimes = { race_time_millis: null, pace: null, group_race_time_millis: null };
  // All three get identical times, so only the status can cause the difference in the result.
  const items = ['FINISH', 'DNF', 'DSQ'].map((participant_status) => ({ participant_status, ...times }));
  expect(buildResultsGridRows(items, { timing_format: 'CLASSICAL' })).toMatchObject([
    times,
    noTimes,
    noTimes,
  ]);
});

it('computes the gaps that the backend did not send for a laps race', () => {
  // The DNF comes first in the input and must not be taken as the leader. The last finisher has a
  // lap gap of 0, which counts as a value that was sent, so nothing is computed for that row.
  const items = [
    { participant_status: 'DNF' },
    finisher(3_600_000),
    finisher(3_660_000),
    finisher(3_700_000),
    finisher(3_800_000, { tt_gap_laps: 0 }),
  ];
  const gaps = buildResultsGridRows(items, LAPS_RACE).map((row) => [row.lapGapMillis, row.lapIntervalMillis]);
  // Each pair is the gap to the leader and the interval to the row before. For 3,700,000 ms these
  // are 100,000 and 40,000; the leader has gap 0 and no interval.
  expect(gaps).toEqual([
    [0, null],
    [60_000, 60_000],
    [100_000, 40_000],
    [null, null],
    [null, null],
  ]);
});

// Ten laps of 400 m in 20 minutes are 4 km, thus 5:00 per kilometre or 12 km/h. Lap 11 is not
// completed and must not count. A pace that was sent is kept, and without any laps a dash is
// shown.
it.each<[ResultRow, string | undefined, string]>([
  [{ completed_laps_count: 10 }, 'BIKE', '12 Km/h'],
  [{ completed_laps_count: 10 }, undefined, '5:00 min/Km'],
  [{ laps: [{ lap_no: 10 }, { lap_no: 11, lap_completed: false }] }, 'RUN', '5:00 min/Km'],
  [{ pace: '4:10 min/Km' }, 'RUN', '4:10 min/Km'],
  [{}, 'RUN', '—'],
])('shows the average pace in km/h for cycling, and otherwise in min/km: %o, %s', (row, type, pace) => {
  expect(buildResultsGridRows([finisher(1_200_000, row)], { ...LAPS_RACE, type })[0]?.tt_average_pace).toBe(
    pace,
  );
});

it('hides columns without values, except the name column', () => {
  // The dashes and the single space are placeholders for no value, so both columns count as empty.
  const rows = [{ pace: '--:--', club: ' ' }, { city: 'Porto' }];
  const fields = ['pace', 'club', 'city'] as const;
  expect(fields.filter((field) => columnHasValues({ field }, rows))).toEqual(['city']);
  expect(columnHasValues({ field: 'full_name', valueGetter: () => ' ' }, rows)).toBe(true);
  expect(columnHasValues({ field: 'club' }, [])).toBe(true);
});
