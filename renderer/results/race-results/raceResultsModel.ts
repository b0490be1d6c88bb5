import type { Race } from '../../domain/generated/records';
import type { ClassicalResultRow } from '../../domain/results/classicalResults';
import type { CompetitivenessModel } from '../../domain/results/competitiveness';
import { formatPaceForRaceType, formatPaceMinutes } from '../../domain/results/pace';
import type { CompactPodiums } from '../../domain/results/podiumPlaces';
import type { RankingScope } from '../../domain/results/rankingScopes';
import { isOutOfRaceStatus, normalizeStatusKey } from '../../domain/results/resultRows';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';
import type { DemographicsFilter, DemographicsMode } from '../../domain/rules/participantStatistics';
import { isRankedInGroup } from '../../domain/rules/participantGroupRules';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { NO_VALUE, trimmedText } from '../../grids/columns/cellParts';
import type { AnyColumn, GridColumn } from '../../grids/columns/columnModel';
import type { LapsRaceFields, ParticipantFields, ResultFields } from '../../grids/columns/columnRows';
import { columnValue, isEmptyValue } from '../../grids/rows/columnValue';
import type { DemographicsSummary } from '../../grids/statistics/demographics';

export interface ResultsPanelState {
  finishers_count?: number;
  in_race_count?: number;
  /** The number of participants who have finished or left the race. */
  grid_count?: number;
  total_count?: number;
  demographics?: DemographicsSummary | null;
  podiums?: CompactPodiums | null;
  competitiveness?: CompetitivenessModel | null;
  competitivenessByScope?: Partial<Record<RankingScope, Record<string, CompetitivenessModel | null>>>;
}

const SCOPE_OF_MODE: Record<DemographicsMode, RankingScope> = {
  gender: 'GENDER',
  age_group: 'AGE_GROUP',
  group: 'GROUP',
};

export function competitivenessOf(
  state: ResultsPanelState,
  filter: DemographicsFilter | null,
): CompetitivenessModel | null {
  const models = state.competitivenessByScope?.[filter ? SCOPE_OF_MODE[filter.mode] : 'OVERALL'];
  return models?.[filter?.value ?? '__ALL__'] ?? state.competitiveness ?? null;
}

type FieldOfResults =
  | keyof ClassicalResultRow
  | keyof TimeTrialResultRow
  | `lap${'Gap' | 'Interval'}${'Millis' | 'Laps'}`
  | 'tt_average_pace';
type AnyField = ParticipantFields & ResultFields & LapsRaceFields;
export type ResultRow = Pick<AnyField, keyof AnyField & FieldOfResults> & { id?: string };

const statusOf = (row: ResultRow) => normalizeStatusKey(row.participant_status) ?? '';

const isStillRacing = (row: ResultRow) =>
  ['IN_RACE', 'NOT_STARTED'].includes(statusOf(row)) && !isRankedInGroup(row);

/** Omits participants who are still racing or have not started. */
export function buildResultsGridRows(
  items: readonly (ResultRow | null)[],
  race: Race | undefined,
): ResultRow[] {
  const listed = items.filter((row) => row != null).filter((row) => !isStillRacing(row));
  const rows = race && isTimeTrialRace(race) ? withGaps(listed, race) : listed.map(withOfficialTimes);
  return rows.map((row, index) => ({ ...row, id: rowId(row, index) }));
}

/**
 * Removes the times of participants who are out of the race, because a vehicle may have carried them past the finish.
 */
function withOfficialTimes(row: ResultRow): ResultRow {
  if (!isOutOfRaceStatus(statusOf(row))) return row;
  return { ...row, race_time_millis: null, pace: null, group_race_time_millis: null };
}

function rowId({ id, participant_token, bib, chip }: ResultRow, index: number): string {
  return id || participant_token || (bib && `bib-${bib}`) || (chip && `chip-${chip}`) || `row-${index}`;
}

const STATUS_CLASSES: Partial<Record<string, number>> = { FINISH: 0, IN_PROGRESS: 1, RUNNING: 1 };
const statusClass = (row: ResultRow) => STATUS_CLASSES[statusOf(row)] ?? 2;
const aboveZero = (value: number | null | undefined) => (value != null && value > 0 ? value : null);
const zeroOrMore = (value: number | null | undefined) => (value != null && value >= 0 ? value : null);

/** Gaps that the backend did not send are computed from the times on the page. */
function withGaps(rows: readonly ResultRow[], race: Race): ResultRow[] {
  let leaderTime: number | null = null;
  let previousTime: number | null = null;
  return rows
    .toSorted((a, b) => statusClass(a) - statusClass(b))
    .map((row) => {
      const time = aboveZero(row.total_elapsed_time_millis);
      leaderTime ??= time;
      const gaps = {
        lapGapMillis: zeroOrMore(row.tt_gap_millis),
        lapGapLaps: zeroOrMore(row.tt_gap_laps),
        lapIntervalMillis: zeroOrMore(row.tt_interval_millis),
        lapIntervalLaps: aboveZero(row.tt_interval_laps),
      };
      if (time !== null && Object.values(gaps).every((gap) => gap === null)) {
        gaps.lapGapMillis = leaderTime && time - leaderTime;
        gaps.lapIntervalMillis = previousTime && zeroOrMore(time - previousTime);
      }
      previousTime = time ?? previousTime;
      return {
        ...row,
        ...gaps,
        race_time_millis: time,
        tt_average_pace: averagePace(row, time, race) ?? NO_VALUE,
      };
    });
}

function averagePace(row: ResultRow, time: number | null, race: Race): string | null {
  const given = trimmedText(row.tt_average_pace) || trimmedText(row.pace);
  if (given) return given;
  const closedLaps = (row.laps ?? []).map((lap) => (lap?.lap_completed === false ? 0 : (lap?.lap_no ?? 0)));
  const meters =
    (aboveZero(row.completed_laps_count) ?? Math.max(0, ...closedLaps)) * (race.lap_length_meters ?? 0);
  if (time === null || !(meters > 0)) return null;
  return (
    formatPaceForRaceType(race.type, meters, time) ?? `${formatPaceMinutes((time / meters) * 1000)} min/Km`
  );
}

const EMPTY_VALUE_MARKERS = ['', '-', NO_VALUE, '--', '--:--'];

function isFilled(value: unknown): boolean {
  if (isEmptyValue(value)) return false;
  if (typeof value === 'string') return !EMPTY_VALUE_MARKERS.includes(value.trim());
  return typeof value !== 'object' || Object.keys(value as object).length > 0;
}

/** Always true for the name column, which is never hidden. */
export function columnHasValues(column: GridColumn<ResultRow>, rows: readonly ResultRow[]): boolean {
  if (rows.length === 0 || column.field === 'full_name') return true;
  return rows.some((row) => isFilled(columnValue(column as AnyColumn, row)));
}
