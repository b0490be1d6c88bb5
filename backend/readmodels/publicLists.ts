/*
 * Turns races into text tables for publication: start lists, progress, or results with podiums.
 * The publication kind selects a function that builds the tables, each described by columns that
 * pair a title with a cell function. The shared table builder evaluates these cells and drops
 * empty columns, so a column can be switched off by returning null for every row. Finally, the
 * tables are packed into one JSON string together with a row count and the subjects that have
 * content.
 */
import { formatRaceTime } from '../../renderer/domain/formats/formatRaceTime';
import { formatTimeTrialGap } from '../../renderer/domain/formats/gaps';
import type { Participant } from '../../renderer/domain/generated/records';
import { getRaceOrderOverride } from '../../renderer/domain/results/competitionRanking';
import { progressTimeOf, type ProgressRow } from '../../renderer/domain/results/classicalProgress';
import { podiumSettingsFromPublication } from '../../renderer/domain/results/podiumSettings';
import { SCOPE_TO_LABEL, type RankingScope } from '../../renderer/domain/results/rankingScopes';
import {
  byBib,
  groupsOf,
  isOutOfRaceStatus,
  resultTimeOf,
  statusKeyOf,
} from '../../renderer/domain/results/resultRows';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { getGroupRankEntries, isGroupRankable } from '../../renderer/domain/rules/participantGroupRules';
import type { TimeTrialResultRow } from '../../renderer/domain/results/timeTrialResults';
import type { PublicationKind, PublicList, PublicTable } from '../../renderer/domain/contracts/publicLists';
import type { EventModel } from './eventModel';
import type { RaceModel, ResultRow } from './raceModel';
import { classifiedRows } from './resultsPage';

export interface PodiumChoice {
  exclude_winners?: boolean | null;
  podium_top_n?: number | null;
}

interface PublicListsOptions {
  kind: PublicationKind;
  race_tokens: readonly string[];
  /** Overrides the podium settings of the races. */
  podium?: PodiumChoice;
}

export function publicLists(event: EventModel, { kind, race_tokens, podium }: PublicListsOptions) {
  return packLists(race_tokens, (token) => {
    const race = event.race(token);
    // An unknown race token still gets an entry in the lists, but with no tables, so it is not
    // among the filled subjects.
    return race ? TABLES_OF[kind](race, podium) : [];
  });
}

/** Returns the lists as a JSON string, which the backend forwards without parsing it. */
export function packLists(subjects: readonly string[], tablesOf: (subject: string) => PublicTable[]) {
  const lists = subjects.map((subject): PublicList => ({
    subject,
    tables: tablesOf(subject).filter(({ rows }) => rows.length > 0),
  }));
  // Only the first remaining table counts, because later ones repeat the same people. With 120
  // result rows and 30 podium rows, the race adds 120.
  const count = lists.reduce((sum, { tables }) => sum + (tables[0]?.rows.length ?? 0), 0);
  const filled = lists.filter(({ tables }) => tables.length > 0).map(({ subject }) => subject);
  return { count, filled, lists: JSON.stringify(lists) };
}

const TABLES_OF: Record<PublicationKind, (race: RaceModel, podium?: PodiumChoice) => PublicTable[]> = {
  participants: (race) => [table('Participants', race.participants.toSorted(byBib), PERSON)],
  progress: (race) => [race.isTimeTrial ? lapsProgress(race) : classicalProgress(race)],
  results: (race, podium) => [results(race), podiums(race, podium)],
};

/**
 * A cell that returns null, undefined or an empty string counts as empty; the number 0 does not.
 */
type Column<Row> = [title: string, cell: (row: Row) => string | number | null | undefined];

const DETAILS = {
  gender: 'Gender',
  age_group: 'Age group',
  club: 'Club',
  team: 'Team',
} as const satisfies Partial<Record<keyof (ProgressRow | ResultRow), string>>;
/**
 * The key order of `DETAILS` is the column order in the tables.
 */
const DETAIL_FIELDS = Object.keys(DETAILS) as (keyof typeof DETAILS)[];

export const PUBLIC_FIELDS = ['bib', 'name', 'lastname', ...DETAIL_FIELDS] as const;
/**
 * Restricting the row type to these fields makes the compiler reject a person column that reads
 * any other participant field.
 */
type Person = Pick<Participant, (typeof PUBLIC_FIELDS)[number]>;

export const BIB_AND_NAME: Column<Person>[] = [
  ['Bib', (row) => row.bib],
  ['Name', (row) => [row.name, row.lastname].filter(Boolean).join(' ')],
];
const PERSON: Column<Person>[] = [
  ...BIB_AND_NAME,
  ...DETAIL_FIELDS.map((field): Column<Person> => [DETAILS[field], (row) => row[field]]),
];

/** Leaves out columns that are empty in all rows. */
export function table<Row>(title: string, rows: readonly Row[], columns: Column<Row>[]): PublicTable {
  // Each cell function can run twice for a row, here and when the texts are built, so it must
  // return the same value both times and have no side effects.
  const used = columns.filter(([, cell]) => rows.some((row) => (cell(row) ?? '') !== ''));
  return {
    title,
    columns: used.map(([name]) => name),
    rows: rows.map((row) => used.map(([, cell]) => String(cell(row) ?? ''))),
  };
}

/**
 * Zero is treated like a missing time and gives an empty cell.
 */
const timeText = ({ event }: RaceModel, millis: number | null | undefined) =>
  millis ? formatRaceTime(event.timekeeping, millis) : null;

/** Participants who left the race show their status instead of a place, and no times or laps. */
function placeOf(row: ResultRow | ProgressRow, place: number | null | undefined) {
  const status = statusKeyOf(row);
  return isOutOfRaceStatus(status) ? status : place;
}
/**
 * Wraps a cell function so that it yields null for rows with an out-of-race status. The wrapped
 * function isn't called at all for them.
 */
const unlessOut =
  <Row extends ResultRow | ProgressRow, Figure>(figureOf: (row: Row) => Figure) =>
  (row: Row) =>
    isOutOfRaceStatus(statusKeyOf(row)) ? null : figureOf(row);

/** A bonus is negative. */
function penaltyText(seconds: number | null | undefined): string | null {
  // Fractions are cut toward zero: 30.9 gives "+30 s", -15 gives "-15 s", and 0.5 gives no text.
  const whole = Math.trunc(seconds ?? 0);
  return whole === 0 ? null : `${whole > 0 ? '+' : ''}${whole} s`;
}

/**
 * Builds the lookup once per table and returns the cell function, so that rows needn't search the
 * participant list. Tokens without a participant show no penalty.
 */
function penaltyIn({ participants }: RaceModel) {
  const penalties = new Map(
    participants.map((each) => [each.participant_token, each.penalty_or_reward_time_seconds]),
  );
  return (row: { participant_token?: string | null }) =>
    penaltyText(penalties.get(row.participant_token ?? ''));
}

/**
 * Classical races show time and penalty, time trials show laps and total time. The results and
 * progress tables of time trials share these columns.
 */
function timeColumns(race: RaceModel): Column<ResultRow>[] {
  if (!race.isTimeTrial) {
    return [
      ['Time', (row) => timeText(race, resultTimeOf(row))],
      ['Penalty', unlessOut(penaltyIn(race))],
    ];
  }
  return lapsColumns([
    ['Laps', (row) => row.completed_laps_count],
    ['Time', (row) => timeText(race, row.total_elapsed_time_millis)],
  ]);
}

/**
 * The cast hides that these cells read time-trial fields, so call this only for a time trial. Both
 * callers check that first.
 */
const lapsColumns = (columns: Column<TimeTrialResultRow>[]) =>
  columns.map(([title, cell]) => [title, unlessOut(cell)]) as Column<ResultRow>[];

function lapColumns(race: RaceModel): Column<ResultRow>[] {
  if (!race.isTimeTrial) return [];
  // The leader has no gap. A row without a global rank is treated like rank 1 and shows none
  // either.
  const gap = ({ rankings, tt_gap_millis, tt_gap_laps }: TimeTrialResultRow) =>
    (rankings.global_rank ?? 1) > 1
      ? formatTimeTrialGap(tt_gap_millis, tt_gap_laps, race.event.timekeeping)
      : null;
  return lapsColumns([
    ['Gap', gap],
    ['Fastest lap', (row) => timeText(race, row.fastest_lap_millis)],
  ]);
}

/** Only groups with their own ranking, such as relays, are public. Other groups may reveal something private. */
function publicGroupsOf(race: RaceModel): ReadonlySet<string | undefined> {
  // Labels are trimmed because they are compared with the trimmed group names in the rows.
  return new Set(
    groupsOf(race.event)
      .filter(isGroupRankable)
      .map(({ label }) => label?.trim()),
  );
}

function results(race: RaceModel): PublicTable {
  const publicGroups = publicGroupsOf(race);
  // A participant can have places in several groups. Those in groups that aren't public are
  // removed here, before they can reach the "Group place" cell or keep an "in race" row in the
  // list.
  const groupRanksOf = (row: ResultRow) =>
    getGroupRankEntries(row).filter(({ group_id }) => publicGroups.has(group_id?.trim()));
  // Gives a time only if the participant's order override is applied and belongs to a public
  // group. Otherwise the cell stays empty, and the whole column disappears if that holds for every
  // row.
  const ownSegmentTimeOf = (row: ResultRow) => {
    const { applied, groupId, groupRaceTimeMillis } = getRaceOrderOverride(row);
    return applied && publicGroups.has(groupId) ? groupRaceTimeMillis : null;
  };
  // A group can be ranked at a checkpoint before the finish, while its participants are still "in race".
  const rows = classifiedRows(race).filter(
    (row) => statusKeyOf(row) !== PARTICIPANT_STATUS.IN_RACE || groupRanksOf(row).length > 0,
  );
  return table<ResultRow>('Results', rows, [
    ['Place', (row) => placeOf(row, row.rankings.global_rank)],
    ...PERSON,
    ['Gender place', (row) => row.rankings.gender_rank],
    ['Age group place', (row) => row.rankings.age_group_rank],
    [
      'Group place',
      (row) =>
        groupRanksOf(row)
          .map(({ group_id, rank }) => `${group_id} ${rank}`)
          .join(', '),
    ],
    ['Group time', unlessOut((row) => timeText(race, ownSegmentTimeOf(row)))],
    ...timeColumns(race),
    ...lapColumns(race),
  ]);
}

/**
 * This order is also the order of the podiums in the table.
 */
const PODIUM_SCOPES = ['OVERALL', 'GENDER', 'AGE_GROUP', 'GROUP'] as const satisfies RankingScope[];

function podiums(race: RaceModel, choice: PodiumChoice = {}): PublicTable {
  // Each setting falls back to the race's own on null or undefined only. An explicit false for
  // `exclude_winners` therefore wins over true in the race.
  const { top_n: limit, exclude_winners: applyExclusionRules } = podiumSettingsFromPublication({
    exclude_winners: choice.exclude_winners ?? race.race.exclude_winners,
    podium_top_n: choice.podium_top_n ?? race.race.podium_top_n,
  });
  const publicGroups = publicGroupsOf(race);
  // Flattens a scope's podiums into rows that carry their podium's title, since all podiums share
  // one table. Groups are sorted by key, and those that aren't public are dropped before their
  // rows are made.
  const podiumsOf = (scope: RankingScope) =>
    [...race.ranking.buildScopeSets({ scope, limit, applyExclusionRules })]
      .map(([key, rows]) => ({ key: String(key), rows }))
      .filter(({ key }) => scope !== 'GROUP' || publicGroups.has(key.trim()))
      .sort((a, b) => a.key.localeCompare(b.key))
      .flatMap(({ key, rows }) => rows.map((row) => ({ ...row, podium: podiumTitle(scope, key) })));
  const places = PODIUM_SCOPES.flatMap(podiumsOf);
  const penaltyOf = penaltyIn(race);
  const podiumTable = table<(typeof places)[number]>('Podiums', places, [
    ['Podium', (row) => row.podium],
    ['Place', (row) => row.rank],
    ...BIB_AND_NAME,
    ['Laps', (row) => (race.isTimeTrial ? row.completed_laps_count : null)],
    ['Time', (row) => timeText(race, row.ranking_race_time_millis)],
    ['Penalty', (row) => (race.isTimeTrial ? null : penaltyOf(row))],
  ]);
  // The note appears only if the exclusion is on and there are winners it applies to.
  return applyExclusionRules && race.ranking.hasWinnersToExclude(limit)
    ? { ...podiumTable, note: 'Gender winners excluded from age group podiums' }
    : podiumTable;
}

/** An age group may have the same name as a group, so group podiums have a prefix. */
function podiumTitle(scope: RankingScope, key: string): string {
  if (scope === 'OVERALL') return SCOPE_TO_LABEL.OVERALL;
  return scope === 'GROUP' ? `${SCOPE_TO_LABEL.GROUP}: ${key}` : key;
}

function classicalProgress(race: RaceModel): PublicTable {
  // Searches from the end, since untimed checkpoints may follow the last one reached. With times
  // at the first two of four checkpoints, it returns the second.
  const lastReached = (row: ProgressRow) => row.checkpoints.findLast(({ timestamp }) => timestamp);
  return table<ProgressRow>('Progress', race.progress, [
    ['Position', (row) => placeOf(row, row.position)],
    ...PERSON,
    ['Last checkpoint', (row) => lastReached(row)?.checkpoint_name],
    ['Time', unlessOut((row) => timeText(race, progressTimeOf(row)))],
    ['Penalty', unlessOut((row) => penaltyText(row.penalty_or_reward_time_seconds))],
  ]);
}

function lapsProgress(race: RaceModel): PublicTable {
  // Works from the results, because the model's `progress` is empty for time trials. The cast to
  // time-trial rows relies on the caller's check.
  return table<ResultRow>('Progress', race.results, [
    ['Position', (row) => placeOf(row, (row as TimeTrialResultRow).position)],
    ...PERSON,
    ...timeColumns(race),
    ...lapColumns(race),
  ]);
}
