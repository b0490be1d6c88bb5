/*
 * Checks the competitiveness model through its public builder, with small lists of rows whose
 * results can be worked out by hand. The cases cover quartiles, the choice of finishers, laps
 * races, the shared time range, group times and gender spellings.
 */
import { expect, it } from 'vitest';
import { buildCompetitivenessModel } from './competitiveness';

/**
 * Returns the text unchanged, so the expected labels are the untranslated ones.
 */
const t = (text: string) => text;

/**
 * Bibs follow the argument order from 1, so '#1' means the first time given. The rows have no
 * ranks, which leaves laps and time to decide the winner.
 */
function finishers(...seconds: number[]) {
  return seconds.map((second, index) => ({
    bib: index + 1,
    participant_status: 'FINISH',
    race_time_millis: second * 1000,
  }));
}

it.each([
  ['an odd number of times', [300, 100, 200], [100, 100, 200, 300, 300]],
  ['an even number of times', [100, 200, 300, 400], [100, 150, 250, 350, 400]],
])('finds the quartiles of %s', (_, seconds, expected) => {
  // For 100, 200, 300 the halves are [100] and [300], without the middle value. For four times
  // they are [100, 200] and [300, 400], which gives 150 and 350.
  const model = buildCompetitivenessModel({ rows: finishers(...seconds), scope: 'overall', t })!;
  expect([model.min, model.q1, model.median, model.q3, model.max].map((time) => time! / 1000)).toEqual(
    expected,
  );
});

it('counts only finishers with a time', () => {
  const rows = [
    { status: 'finish', race_time_millis: 0 },
    { status: 'IN_RACE', race_time_millis: 1 },
    ...finishers(100, 100, 100),
  ];
  // The three equal times leave a range of zero, which the model widens by 1 ms. The tie goes to
  // the first finisher.
  const model = buildCompetitivenessModel({ rows, scope: null, t });
  expect(model).toMatchObject({
    finishersCount: 3,
    winnerLabel: '#1',
    domainMin: 100_000,
    domainMax: 100_001,
  });
  expect(buildCompetitivenessModel({ rows: rows.slice(0, 2), scope: 'OVERALL', t })).toBeNull();
});

it('ignores the times of lapped participants in a laps race', () => {
  const rows = [6, 6, 5, 6].map((completed_laps_count, index) => ({
    bib: index + 1,
    participant_status: 'FINISH',
    total_elapsed_time_millis: [558, 560, 520, 590][index]! * 1000,
    completed_laps_count,
  }));
  // The 520 s belong to a participant with 5 laps, so they do not count as the minimum. That
  // participant is still included in `finishersCount`.
  const model = buildCompetitivenessModel({ rows, scope: 'OVERALL', t });
  expect(model).toMatchObject({
    winnerLabel: '#1',
    winnerTime: 558_000,
    min: 558_000,
    domainMin: 558_000,
    finishersCount: 4,
  });
});

it('uses the same time range for all cohorts of a scope', () => {
  const rows = finishers(100, 200, 300, 900).map((row, index) => ({
    ...row,
    age_group: ['M30', 'M30', 'M50', ''][index],
  }));
  // The 300 s of M50 set the upper limit for M30 too. The 900 s do not, because that row has no
  // age group.
  const model = (cohortKey: string) => buildCompetitivenessModel({ rows, scope: 'AGE_GROUP', cohortKey, t });
  expect(model('M30')).toMatchObject({
    filterLabel: 'Age group: M30',
    finishersCount: 2,
    hasEnoughData: false,
    domainMax: 300_000,
    median: null,
  });
  expect(model('M40')).toMatchObject({ finishersCount: 0, domainMin: 100_000 });
});

it("uses a group's own race time only for participants whose primary group it is", () => {
  const groups = [
    { group_id: 'Half', group_race_time_millis: 50_000 },
    { group_id: 'Club', group_race_time_millis: 20_000, group_ids: ['Club', 'Half'] },
    { group_ids: ['Half'] },
  ];
  const rows = finishers(400, 200, 300, 100).map((row, index) => ({ ...row, ...groups[index] }));
  const model = (cohortKey: string | null) =>
    buildCompetitivenessModel({ rows, scope: 'GROUP', cohortKey, t });
  // The second row is in Half, but its primary group is Club, so it counts with 200 s and not with
  // its group time of 20 s.
  expect(model('Half')).toMatchObject({ finishersCount: 3, winnerLabel: '#1', min: 50_000, max: 300_000 });
  expect(model(null)).toMatchObject({ finishersCount: 1, domainMin: 100_000 });
});

it('treats all spellings of a gender as one cohort', () => {
  const rows = finishers(1, 2, 3, 4, 5).map((row, index) => ({
    ...row,
    gender: ['F', 'female', 'woman', 'M', ''][index],
  }));
  const model = (cohortKey: string) => buildCompetitivenessModel({ rows, scope: 'GENDER', cohortKey, t });
  expect(model('W')).toMatchObject({ cohortLabel: 'Female', finishersCount: 3 });
  // A blank key selects the row with the empty gender.
  expect(model(' ')).toMatchObject({ cohortLabel: 'Unknown', finishersCount: 1 });
});
