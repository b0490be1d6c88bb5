/*
 * Checks the podium export and the sorting of age groups with small hand-made podiums. The helpers
 * build groups with a chosen number of places and pass them through `podiumReport` with fixed
 * rules, so each test varies just the action, the scope and the groups. Expected titles are in
 * English because the translation helper returns the key itself.
 */
import { expect, it } from 'vitest';
import type { PodiumCandidate, PodiumGroup } from '../../domain/results/podiumPlaces';
import type { RankingScope } from '../../domain/results/rankingScopes';
import { podiumReport, type PodiumExportAction } from './podiumReport';
import { sortByAgeGroup, keyOf } from './podiumsModel';

/**
 * Fills placeholders in the key: `by {{segment}}` with segment `Gun` becomes `by Gun`. The cast to
 * `never` lets it pass as the full translation function.
 */
const t = ((key: string, values: Record<string, unknown> = {}) =>
  key.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]))) as never;

/**
 * Places finish one minute apart, at 60,000 ms, 120,000 ms and so on. `details` comes last in each
 * row and can therefore override the defaults.
 */
function podium(key: string, places: number, details: object = {}): PodiumGroup {
  const rows = Array.from({ length: places }, (_, index): PodiumCandidate => ({
    bib: `${key}${index}`,
    rank: index + 1,
    participant_status: 'FINISH',
    race_time_millis: 60_000 * (index + 1),
    ...details,
  }));
  // The key 2 has to equal `top_n` in `report`, because rows are stored per podium limit.
  return { key, rowsByLimit: { 2: rows } };
}

/**
 * The first group is always the selected one, as if the operator had opened it.
 */
function report(action: PodiumExportAction, scope: RankingScope, groups: PodiumGroup[]) {
  const settings = { top_n: 2, exclude_winners: true };
  return podiumReport(
    action,
    {
      ...{ race: { name: '10K' }, scope, settings, timekeeping: 'SECONDS' },
      ...{ groups, selected: groups[0], excludesWinners: true },
    },
    t,
  );
}

it('sorts age groups by age, then by gender', () => {
  // The second definition matches the group `M40` through its label alone, which also shows that
  // case and outer spaces are ignored.
  const definitions = [
    { code: 'F40', min_age: 40, max_age: 49, gender: 'f' },
    { code: 'x', label: 'm40 ', min_age: 40, max_age: 49, gender: 'M' },
    { code: 'M30', min_age: 30, max_age: 39, gender: 'M' },
  ];
  // `Open` and `élite` have no definition, so they follow the defined groups in alphabetical
  // order, with é sorted like e.
  const groups = ['Open', 'F40', 'élite', 'M40', 'M30'].map((key) => ({ key }));
  expect(sortByAgeGroup(groups, definitions).map(keyOf)).toEqual(['M30', 'M40', 'F40', 'élite', 'Open']);
});

it.each<[PodiumExportAction, RankingScope, string, string, number]>([
  ['current-podium', 'OVERALL', '10K Podiums — Overall', '10K_Podiums_OVERALL_Top2', 1],
  ['current-podium', 'AGE_GROUP', '10K Podiums — Age group — A', '10K_Podiums_AGE_GROUP_A_Top2', 1],
  ['current-scope-all', 'CLUB', '10K Podiums — Club', '10K_Podiums_CLUB_ALL_Top2', 3],
  [
    'current-scope-completed',
    'GENDER',
    '10K Podiums — Gender (Filled)',
    '10K_Podiums_GENDER_COMPLETED_Top2',
    2,
  ],
])('exports the podiums selected by "%s" for the scope %s', (action, scope, title, fileName, tables) => {
  // With two places required, A and C are filled, B has one finisher and D has none. All podiums
  // therefore give three sections, the completed ones two, and the current one is A.
  const made = report(action, scope, [podium('A', 2), podium('B', 1), podium('C', 3), podium('D', 0)]);
  expect(made).toMatchObject({ title, fileName, sections: { length: tables } });
  expect(Boolean(made.subtitle?.includes('Gender winners excluded'))).toBe(
    ['GENDER', 'AGE_GROUP'].includes(scope),
  );
});

it("names the segment that determines a group's ranking on the group's podium", () => {
  // The group time of 65,000 ms differs from the race time of 60,000 ms, so the printed time
  // reveals which ranking was used: 1:05 for the group and 1:00 overall.
  const details = {
    club: 'Harriers',
    group_id: 'Elite',
    race_order_override_applied: true,
    group_race_order_segment_name: 'Gun',
    group_race_time_millis: 65_000,
  };
  const ofGroup = report('current-scope-all', 'GROUP', [podium('Elite', 1, details)]);
  expect(ofGroup.sections).toMatchObject([
    { title: 'Group: Elite · by Gun', rows: [{ export_race_time: '1:05' }] },
  ]);
  expect(ofGroup.columns.map(({ header }) => header).join()).toBe(
    '#,Name,BIB,Racetime,Gap,Pace,Club,Ranking segment',
  );

  // The same participant data in the overall scope must ignore the group's segment and time.
  const overall = report('current-podium', 'OVERALL', [podium('', 1, details)]);
  expect(overall.sections[0]?.rows).toMatchObject([{ export_race_time: '1:00', ranking_segment: '' }]);
});
