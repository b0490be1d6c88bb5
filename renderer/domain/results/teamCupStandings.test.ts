/*
 * These tests run `buildTeamCupStandings` from participants and results to ranks, points,
 * eligibility and rosters. `cupWith` lays the changes of a case over a small base cup, and `race`
 * turns a string of runners into a race whose ranks and times follow from the order of the words.
 * Most tables therefore hold only a rule change, runner strings and the expected outcome. The
 * tests for laps, for age and group rules and for team names build their records by hand, because
 * the strings cannot express these.
 */
import { expect, it } from 'vitest';
import type { Participant, TeamCup } from '../generated/records';
import { createDefaultTeamCup } from '../rules/teamCup';
import { buildTeamCupStandings, type CupRace } from './teamCupStandings';

/**
 * `race` writes the same letters H and D into its runners, so both must change together. The start
 * date is the day on which the ages in `PEOPLE` are measured.
 */
const EVENT = { start_date: '2026-05-01', gender_mapping: { value_for_male: 'H', value_for_female: 'D' } };
const MINUTE = 60_000;

/** Creates a cup in which two members are enough for a team, and the best two results of each team count. */
const cupWith = (changes: TeamCup): TeamCup => ({
  ...createDefaultTeamCup(),
  teamRules: { type: 'MIXED', mixedConfiguration: 'NONE' },
  classificationRules: { mode: 'TOP_X', bestOfCount: 2 },
  tieBreakers: [],
  ...changes,
});

/**
 * Creates a race from a string with one word per runner, in the order in which they finish. The nth runner takes n × n
 * minutes. Each word consists of:
 * - the letter of the runner's team, or "-" for no team. A lowercase letter means that the runner is a woman.
 * - "!" if the runner is disqualified
 * - "*" for a relay. Relays are excluded from the overall ranking.
 */
function race(order: string, index: number): CupRace {
  // Tokens contain the race index, so the runners of two races are different people. A team's
  // roster therefore grows with each race: three A runners in one race and three in the next make
  // six members.
  const runners = order.split(' ').map((word, place) => ({
    participant_token: `${index}-${place}`,
    team: word.replace(/[-!*]/, ''),
    group_id: word.endsWith('*') ? 'Relays' : null,
    gender: /[a-z]/.test(word) ? 'D' : 'H',
    participant_status: word.endsWith('!') ? 'DSQ' : 'FINISH',
  }));
  // Each kind of rank gives a different order, so a case can tell which one was used. The age
  // group rank is one lower than the place and is missing for the winner: in "A A B B", team A has
  // only the rank 1, while B has 2 and 3. Squared times keep sums of times apart where sums of
  // ranks are equal: places 1 and 4 against 2 and 3 give 5 each, but 17 against 13 minutes.
  const results = runners.map((runner, place) => ({
    ...runner,
    race_time_millis: (place + 1) ** 2 * MINUTE,
    rankings: {
      global_rank: runner.group_id ? null : place + 1,
      gender_rank: runners.slice(0, place + 1).filter(({ gender }) => gender === runner.gender).length,
      age_group_rank: place === 0 ? null : place,
    },
  }));
  // Tokens count from R1, and the `raceRules` of the cases refer to them. Participants and results
  // share their tokens, which is how a roster finds its results.
  return { race_token: `R${index + 1}`, name: '', participants: runners, results };
}

const ALL = { classificationRules: { mode: 'ALL' } };
const BEST_THREE = { classificationRules: { mode: 'TOP_X', bestOfCount: 3 } };
const byTime = (timeAggregation: string) => ({ scoringRules: { mode: 'TIME', timeAggregation } });
/**
 * Position 4 lies in the gap and earns nothing, and the end position 0 leaves the last range open.
 * In "A B B A C C", A gets 10 + 0, B gets 5 + 5 and C gets 1 + 1.
 */
const TABLE = {
  scoringRules: {
    mode: 'POINTS_TABLE',
    customPointsTable: [
      { position: 1, points: 10 },
      { position: 2, endPosition: 3, points: 5 },
      { position: 5, endPosition: 0, points: 1 },
    ],
  },
};
const broken = (...tieBreakers: string[]) => ({ tieBreakers });

// Expected values are negative sums except with a points table. In "A B - A B A", A counts places
// 1 and 4 for -5, and B counts 2 and 5 for -7. The tie-breaker cases give both teams the same
// points, so only the tie-breaker can decide the order. In the last case, "B A A B", the number of
// finishers is equal and the best rank favours B, while total time would favour A with 13 against
// 17 minutes.
it.each<[string, TeamCup, string[], string]>([
  ['the two best ranks of each team are summed', {}, ['A B - A B A'], '1 A -5, 2 B -7'],
  ['disqualified participants do not score', {}, ['A! B A B C C A'], '1 B -6, 2 A -10, 3 C -11'],
  [
    'ranks within the gender count instead of overall ranks',
    { scoringRules: { rankSource: 'GENDER' } },
    ['A A B b'],
    '1 A -3, 2 B -4',
  ],
  [
    'participants without a rank do not score',
    { scoringRules: { rankSource: 'AGE_GROUP' } },
    ['A A B B'],
    '1 B -5',
  ],
  ['points are taken from a table with ranges and a gap', TABLE, ['A B B A C C'], '1 A 10, 1 B 10, 3 C 2'],
  ['times are summed', byTime('SUM'), ['A B B A'], '1 B -13, 2 A -17'],
  ['times are averaged', { ...BEST_THREE, ...byTime('AVERAGE') }, ['A A A B B - B'], '1 A -4.67, 2 B -30'],
  ['the median time counts', { ...ALL, ...byTime('MEDIAN') }, ['A A B B A'], '1 A -4, 2 B -12.5'],
  ['relays do not score in a cup by time', byTime('SUM'), ['A* B* A A B B'], '1 A -25, 2 B -61'],
  [
    'relays score in a cup for relays',
    { ...byTime('SUM'), eligibility_group_id: 'Relays' },
    ['A* B* A A* B* B'],
    '1 A -17, 2 B -29',
  ],
  ['teams with more scorers come first if all members score', ALL, ['A A B B B C C!'], '1 B -12, 2 A -3'],
  [
    'teams with more scorers come first if times are summed',
    { ...ALL, ...byTime('SUM') },
    ['A A B B B'],
    '1 B -50, 2 A -5',
  ],
  [
    'more scorers are no advantage if times are averaged',
    { ...ALL, ...byTime('AVERAGE') },
    ['A A B B B'],
    '1 A -2.5, 2 B -16.67',
  ],
  ['teams with more counted races come first', {}, ['A A B B', 'A B B'], '1 B -12, 2 A -3'],
  [
    'more counted races are no advantage with a points table',
    TABLE,
    ['A A - B B', '- - - B B'],
    '1 A 15, 2 B 2',
  ],
  [
    'the points of a race are multiplied by its weight',
    { raceRules: [{ raceToken: 'R2', weight: 2.5 }] },
    ['A A B B', 'B B A A'],
    '1 B -14.5, 2 A -20.5',
  ],
  [
    'teams that miss a mandatory race are not ranked',
    { raceRules: [{ raceToken: 'R2', mandatory: true }] },
    ['A A B B', 'B B A'],
    '1 B -10',
  ],
  ['equal teams share a rank', {}, ['B A A B C C'], '1 A -5, 1 B -5, 3 C -11'],
  ['a tie is broken by the best single rank', broken('BEST_INDIVIDUAL'), ['B A A B'], '1 B -5, 2 A -5'],
  [
    'a tie is broken by the best finisher who did not score',
    broken('BEST_NEXT_SCORER'),
    ['A B B A B A A'],
    '1 B -5, 2 A -5',
  ],
  ['a tie is broken by an additional finisher', broken('BEST_NEXT_SCORER'), ['A B B A B'], '1 B -5, 2 A -5'],
  [
    'a tie is broken by the second finisher who did not score',
    { ...broken('BEST_NEXT_SCORER'), rosterRules: { maximumMembers: 0 } },
    ['A B B A A B B', 'A B B A B A'],
    '1 B -10, 2 A -10',
  ],
  [
    'a tie is broken by the number of finishers',
    broken('MOST_FINISHERS'),
    ['A B B A A B B A!'],
    '1 B -5, 2 A -5',
  ],
  ['a tie is broken by total time', broken('TOTAL_TIME'), ['A B B A'], '1 B -5, 2 A -5'],
  [
    'a tie is broken by the number of races won against the other team',
    broken('HEAD_TO_HEAD'),
    ['B A B A', 'B A B A', 'A A B B'],
    '1 B -15, 2 A -15',
  ],
  [
    'a tie is broken by the first tie-breaker that separates the teams',
    broken('MOST_FINISHERS', 'BEST_INDIVIDUAL', 'TOTAL_TIME'),
    ['B A A B'],
    '1 B -5, 2 A -5',
  ],
])('calculates the standings: %s', (_name, changes, races, expected) => {
  // `map` passes the index as the second argument of `race`, which numbers the races.
  const { rows } = buildTeamCupStandings(cupWith(changes), EVENT, races.map(race)).results;
  // Cups by time have points in milliseconds, so they are divided to let the cases state minutes.
  const unit = changes.scoringRules?.mode === 'TIME' ? MINUTE : 1;
  // Converting back to a number drops trailing zeros: "-5.00" becomes -5, while -4.67 stays.
  const standings = rows.map(
    ({ rank, team, points }) => `${rank} ${team} ${Number((points / unit).toFixed(2))}`,
  );
  expect(standings.join(', ')).toBe(expected);
});

it.each<[string, TeamCup]>([
  ['cup by total time', byTime('SUM')],
  ['cup by average time', byTime('AVERAGE')],
  ['cup by position, with total time as the tie-breaker', broken('TOTAL_TIME')],
])('ranks teams by laps before time in a laps race: %s', (_name, changes) => {
  // Time alone would put Lapped first, with 181 against 187 minutes. The ranks add up to 5 for
  // both teams, so the cup by position also reaches its tie-breaker. The global ranks are needed
  // in the cups by time too, because finishers without one do not score there.
  const cars = [
    { team: 'Lapped', laps: 56, minutes: 90, rank: 1 },
    { team: 'Lapped', laps: 56, minutes: 91, rank: 4 },
    { team: 'Leaders', laps: 57, minutes: 93, rank: 2 },
    { team: 'Leaders', laps: 57, minutes: 94, rank: 3 },
  ].map(({ team, laps, minutes, rank }) => ({
    participant_token: String(rank),
    team,
    participant_status: 'FINISH',
    rankings: { global_rank: rank },
    total_elapsed_time_millis: minutes * MINUTE,
    completed_laps_count: laps,
  }));
  const { rows } = buildTeamCupStandings(cupWith(changes), EVENT, [
    { race_token: 'R', name: '', participants: cars, results: cars },
  ]).results;
  expect(rows.map(({ team }) => team)).toEqual(['Leaders', 'Lapped']);
});

/**
 * `rules` is spread last, so a case can replace the type or the configuration as well as add
 * minimums.
 */
const mixed = (rules: TeamCup['teamRules']) => ({
  teamRules: { type: 'MIXED', mixedConfiguration: 'MIN_ONE_EACH', ...rules },
});
/**
 * One woman among four members is exactly 25 % and passes, but one among five is 20 % and fails.
 */
const SHARE = mixed({ mixedConfiguration: 'PERCENTAGE', minGenderPercentage: 25 });

// A cup for women or men leaves the other members off the roster instead of rejecting the team. "A
// A a" thus has one woman, which is below the minimum of two, but two men, which is enough.
it.each<[TeamCup, string, string[]]>([
  [{}, 'A', ['below_minimum_roster']],
  [{}, 'A A A A A A A', ['above_maximum_roster']],
  [{ rosterRules: { maximumMembers: 0 } }, 'A A A A A A A', []],
  [{ excludedTeamIds: [' a'] }, 'A A', ['excluded_by_user']],
  [mixed({ minFemaleMembers: 2 }), 'A A', ['mixed_min_one_each']],
  [mixed({ minFemaleMembers: 2 }), 'A a', ['min_female']],
  [mixed({ minMaleMembers: 2 }), 'A a', ['min_male']],
  [SHARE, 'A A A a', []],
  [SHARE, 'A A A A a', ['mixed_percentage']],
  [mixed({ type: 'FEMALE' }), 'A A a', ['below_minimum_roster']],
  [mixed({ type: 'MALE' }), 'A A a', []],
  [{}, 'A A!', ['below_required_scorers']],
])('checks whether a team meets the rules of the cup: rules %j, runners "%s"', (changes, order, reasons) => {
  const { eligibility } = buildTeamCupStandings(cupWith(changes), EVENT, [race(order, 0)]);
  // A team with too few scorers still meets the rules, so it stays eligible although it has a
  // reason. An empty list of reasons also gives true.
  const isEligible = reasons.every((reason) => reason === 'below_required_scorers');
  expect(eligibility).toMatchObject([{ teamName: 'A', reasons, isEligible }]);
});

/**
 * The people sit on the edges of the rules. On the event day, the first turns 40 and the second is
 * still 39. The second also has Staff only in `group_ids`, not as the main group.
 */
const PEOPLE: Participant[] = [
  { bib: 'forty today', dob: '1986-05-01', group_id: 'Staff' },
  { bib: 'forty tomorrow', dob: '1986-05-02', group_id: 'Elite', group_ids: ['Elite', 'Staff'] },
  { bib: 'of 1986', yob: 1986 },
  { bib: 'of 1980', yob: 1980 },
  { bib: 'fifty', dob: '1976-01-01' },
  { bib: 'unknown' },
];
const forties = (reference: string) => ({ ageRules: { enabled: true, reference, minAge: 40, maxAge: 49 } });

// By year of birth, both people born in May 1986 count as 40 in 2026. A season date in 2030 moves
// the reference year, so the person born in 1980 counts as 50 and drops out.
it.each<[TeamCup, string[], string?]>([
  [{ eligibility_group_id: 'Staff' }, ['forty today', 'forty tomorrow']],
  [forties('EVENT_DAY'), ['forty today', 'of 1980']],
  [forties('YEAR_OF_BIRTH'), ['forty today', 'forty tomorrow', 'of 1986', 'of 1980']],
  [forties('YEAR_OF_BIRTH'), ['forty today', 'forty tomorrow', 'of 1986'], '2030-12-31'],
])('includes only members who meet the group and age rules: %j', (changes, roster, season_date) => {
  // The first spelling differs from the others in case and spaces, yet all six must end up in one
  // team.
  const participants = PEOPLE.map((person, index) => ({ ...person, team: index === 0 ? ' Owls' : 'OWLS ' }));
  const state = buildTeamCupStandings(cupWith(changes), { ...EVENT, season_date }, [
    { race_token: 'R', name: '', participants, results: [] },
  ]);
  // The available teams count all members, whereas the eligibility below lists only those who pass
  // the rules.
  expect(state.availableTeams).toMatchObject([{ team: 'Owls', stats: { rosterCount: 6 } }]);
  expect(state.eligibility[0]?.stats.memberProfiles.map(({ bib }) => bib)).toEqual(roster);
});

// The last pair looks the same on screen, but one name has a single character for the accented
// letter and the other has a letter followed by a combining accent.
it.each([
  ['letter case and surrounding spaces', [' Owls', 'OWLS ']],
  ['the type of apostrophe', ['St. Mary’s AC', "St. Mary's AC"]],
  ['accents stored as separate characters', ['M\u00e1laga', 'Ma\u0301laga']],
])('treats team names as equal if they differ only in %s', (_, teams) => {
  const participants = teams.map((team) => ({ team }));
  const race = { race_token: 'R', name: '', participants, results: [] };
  const { availableTeams } = buildTeamCupStandings(cupWith({}), EVENT, [race]);
  // The team is shown under its first spelling, without surrounding spaces.
  expect(availableTeams).toMatchObject([{ team: teams[0]!.trim(), stats: { rosterCount: 2 } }]);
});
