import type { ClassicalResultRow } from '../../renderer/domain/results/classicalResults';
import { RANK_FIELD_BY_SCOPE } from '../../renderer/domain/results/rankingScopes';
import {
  compareByRankPath,
  groupRowsByKey,
  hasCheckeredFlag,
  isFinishStatus,
  isOutOfRaceStatus,
  overlayParticipantStatusFields,
  statusKeyOf,
} from '../../renderer/domain/results/resultRows';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { isRankedInGroup } from '../../renderer/domain/rules/participantGroupRules';
import { OUT_OF_RACE_STATUSES } from '../../renderer/domain/rules/statuses';
import type { ColumnFilterInput } from '../../renderer/domain/generated/records';
import { lapNumbersOf } from '../../renderer/domain/results/timeTrialLaps';
import type { TimeTrialResultRow } from '../../renderer/domain/results/timeTrialResults';
import { demographicsFilter, type DemographicsOptions } from './demographics';
import type { EventModel } from './eventModel';
import { rowFilter, pageOf, type PageWindow } from './lists';
import type { RaceModel, ResultRow } from './raceModel';
import { searchRows } from './search';

export interface ResultsPageOptions extends PageWindow, DemographicsOptions {
  kind?: string | null;
  search?: string | null;
  column_filter?: ColumnFilterInput | null;
  read_request_id?: string | null;
  include_non_finishers?: boolean | null;
  latest_laps?: number | null;
  include_segments?: boolean | null;
}

export function resultsPage({ data }: EventModel, race: RaceModel, options: ResultsPageOptions) {
  const rows = rowsOfKind(race, options)
    .filter(demographicsFilter(options, data.event))
    .filter(rowFilter(options.column_filter, data.participants));
  const { items, ...page } = pageOf(searchRows(rows, options.search), options);
  return {
    items: overlayParticipantStatusFields(
      withChosenTimes(items, options),
      data.participants as Map<string, object>,
    ),
    ...page,
    read_request_id: options.read_request_id,
    read_model_version: race.version,
    status_counts: race.statusCounts,
    demographics: race.demographics,
    ...(race.isTimeTrial && {
      time_trial_progress: timeTrialProgress(race),
      lap_numbers: race.cached('lap numbers', () => lapNumbersOf(race.results.filter(isTimeTrialRow))),
      leaders: race.leaders,
      checkpoint_progress_rows: race.checkpointRows,
    }),
  };
}

function withChosenTimes(rows: ResultRow[], { latest_laps, include_segments }: ResultsPageOptions) {
  const laps = latest_laps && latest_laps > 0 ? latest_laps : null;
  if (!laps && include_segments !== false) return rows;
  return rows.map((row): ResultRow => {
    if (isTimeTrialRow(row)) return laps ? { ...row, laps: row.laps.slice(-laps) } : row;
    return include_segments === false ? { ...row, segments: [] } : row;
  });
}

function rowsOfKind(race: RaceModel, { kind, include_non_finishers }: ResultsPageOptions) {
  if (kind === 'LAST_ARRIVALS') return lastArrivalsFirst(race);
  return include_non_finishers ? race.results : classifiedRows(race);
}

/**
 * Returns finishers first, then participants who completed their group's own segment, then participants who left the
 * race.
 */
export function classifiedRows(race: RaceModel): readonly ResultRow[] {
  return race.live('classified', () => {
    const rowsWith = groupRowsByKey(race.results, statusKeyOf);
    const rowsOf = (status: string) => rowsWith.get(status) ?? [];
    const rankedInGroup = rowsOf(PARTICIPANT_STATUS.IN_RACE)
      .filter(isRankedInGroup)
      .sort((a, b) => compareByRankPath(a, b, RANK_FIELD_BY_SCOPE.GROUP));
    return [...rowsOf(PARTICIPANT_STATUS.FINISH), ...rankedInGroup, ...OUT_OF_RACE_STATUSES.flatMap(rowsOf)];
  });
}

export function lastArrivalsFirst(race: RaceModel): ResultRow[] {
  const arrivals = race.results.flatMap((row) => {
    const at = isFinishStatus(row.participant_status) ? arrivalOf(race, row) : null;
    return at ? [{ row, at }] : [];
  });
  return arrivals.sort((a, b) => (a.at < b.at ? 1 : a.at > b.at ? -1 : 0)).map(({ row }) => row);
}

/** Returns when a participant completed the segment that ranks the race, even if another segment ranks their group. */
export function arrivalOf({ orderSegment }: RaceModel, row: ResultRow): string | null | undefined {
  if (isTimeTrialRow(row)) return row.laps.findLast((lap) => lap.lap_completed)?.close_timestamp;
  return row.segments.find(({ segment_token }) => segment_token === orderSegment?.segment_token)
    ?.end_timestamp;
}

export const isTimeTrialRow = (row: ClassicalResultRow | TimeTrialResultRow): row is TimeTrialResultRow =>
  'laps' in row;

/** The current lap does not count, so that "20 / 20" means that the leader has finished. */
function maxCompletedLaps(results: RaceModel['results']): number {
  return results
    .filter(isTimeTrialRow)
    .filter((row) => !isOutOfRaceStatus(row.participant_status))
    .reduce((most, row) => Math.max(most, row.completed_laps_count), 0);
}

function timeTrialProgress({ race, results, participants }: RaceModel) {
  const { checkered_by, checkered_at_ts, checkered_virtual_lap, target_laps } = race;
  const winner = participants.find(({ participant_token }) => participant_token === checkered_by);
  return {
    show_checkered: hasCheckeredFlag(race),
    checkered_by,
    checkered_at_ts,
    checkered_virtual_lap,
    winner: winner && {
      bib: winner.bib,
      name: winner.name,
      lastname: winner.lastname,
      participant_status: winner.status,
    },
    target_laps,
    leader_laps: maxCompletedLaps(results),
  };
}
