/*
 * Turns backend answers and live messages into the props of the race dashboard. States are first
 * parsed and filtered, then compared by version and time, so that late messages can't replace
 * newer data. The page functions prepare the rows and loading flags for the two kinds of results
 * grid, and the row functions combine a results page with the live state for the cards. Everything
 * here is computed from the arguments, with no state kept between calls.
 */
import type { ClassicalRaceProgressFieldsFragment } from '../../data/generated/graphql';
import type {
  Checkpoint,
  RaceProgressRow as ClassicalRow,
  GenderMapping,
  Race,
} from '../../domain/generated/records';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { resolveGenderLeaders, type ProgressParticipantRow } from '../../domain/results/raceLeaders';
import { buildRaceCheckpointProgressRows, type RaceProgressRow } from '../../domain/results/raceProgress';
import {
  buildRaceProgressSummary,
  parseStatusCounts,
  selectStatusCounts,
} from '../../domain/results/statusCounts';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';
import { isStatusCountsCurrent, normalizePage, readModelVersion } from '../../domain/contracts/readModels';
import type { ParticipantStatus } from '../../domain/rules/statuses';
import { measured } from '../../domain/stores/rendererPerformance';
import type { TimeTrialProgress } from '../laps-control/lapsProgressModel';
import type { ControlPage } from '../race-control/raceControlProps';

/** The backend sends the live state after every change to the race. */
export interface RaceDashboardState {
  dirty?: boolean;
  baseline_ready?: boolean;
  read_model_status?: string | null;
  read_model_error?: string | null;
  read_model_version?: number | string | null;
  /**
   * Versions and times can each arrive under two names, so read them through `readModelVersion`
   * and `updatedAtMillis` instead of directly.
   */
  version?: number | string | null;
  updated_at_ms?: number | null;
  updatedAtMs?: number | null;
  status_counts?: unknown;
  maleLeader?: unknown;
  femaleLeader?: unknown;
  checkpoint_progress_rows?: CheckpointProgressRow[] | null;
}

/** Returns null if the state is invalid or the backend is still calculating it. */
export function usableRaceDashboardState(value: unknown): RaceDashboardState | null {
  const state = normalizePage<RaceDashboardState>(value);
  // Only an explicit `dirty: true` or `baseline_ready: false` rejects a state. One that lacks
  // these fields is accepted.
  return state && state.dirty !== true && state.baseline_ready !== false ? state : null;
}

function updatedAtMillis(state: RaceDashboardState): number | null {
  const millis = state.updated_at_ms ?? state.updatedAtMs;
  // Anything but a finite number counts as unknown, so a broken time can't decide a comparison.
  return typeof millis === 'number' && Number.isFinite(millis) ? millis : null;
}

/** Responses and messages can arrive out of order. */
export function pickNewerRaceSnapshot(
  current: RaceDashboardState | null,
  incoming: RaceDashboardState | null,
): RaceDashboardState | null {
  // If one side is missing, the other wins without a comparison; if both are missing, the result
  // is null.
  if (!current || !incoming) return current ?? incoming;
  const ages = [
    [readModelVersion(current), readModelVersion(incoming)],
    [updatedAtMillis(current), updatedAtMillis(incoming)],
  ] as const;
  // Finds the first measure that both states know and that differs. With versions 7 and 7 and
  // times 1 and 2, the versions are skipped and the times decide for the incoming state. With
  // versions 7 and 6, the times are never looked at.
  const difference = ages.find(([ours, theirs]) => ours !== null && theirs !== null && ours !== theirs);
  // Without a difference the current object is kept, so equal data doesn't cause a new reference.
  return difference && difference[1]! > difference[0]! ? incoming : current;
}

/**
 * One shared array, so that missing rows give the same reference on each render and don't look
 * like a change.
 */
export const NO_ROWS: never[] = [];

export interface ReadPhase {
  /** The data is being refetched after a reset. */
  resetting: boolean;
  /** True if data from before the reset must not be shown. */
  hidesOldData: boolean;
  /** The backend is recalculating the data. */
  isRebuilding: boolean;
}

type PagedSearch = Pick<ControlPage<never>, 'paging' | 'search' | 'onPagingChange' | 'onFilterChange'>;

/**
 * Copies just these four fields, so that the raw page, errors and other flags of a read don't
 * reach the grid as props.
 */
function pagedSearchOf({ paging, search, onPagingChange, onFilterChange }: PagedSearch): PagedSearch {
  return { paging, search, onPagingChange, onFilterChange };
}

interface ClassicalRead extends PagedSearch {
  page: { items?: readonly ClassicalRow[] | null; total_count?: number | null } | null;
  loading: boolean;
}

/**
 * Separates a first load, which has nothing to show, from a refresh behind visible rows. Example:
 * during a rebuild, an empty `items` with a `total_count` of 40 still counts as having rows, so
 * the rebuild is reported as a background refresh and not as loading.
 */
export function classicalPageOf(read: ClassicalRead, phase: ReadPhase): ControlPage<ClassicalRow> {
  const { resetting, hidesOldData, isRebuilding } = phase;
  const page = hidesOldData ? null : read.page;
  const results = page?.items ?? NO_ROWS;
  const rowCount = page?.total_count ?? results.length;
  const hasRows = results.length > 0 || rowCount > 0;
  return {
    ...pagedSearchOf(read),
    results,
    rowCount,
    loading: hidesOldData || (read.loading && results.length === 0) || (isRebuilding && !hasRows),
    backgroundRefreshActive: hasRows && ((!resetting && read.loading) || isRebuilding),
  };
}

interface TimeTrialPage {
  items?: readonly TimeTrialResultRow[] | null;
  time_trial_progress?: TimeTrialProgress | null;
}

interface TimeTrialRead extends PagedSearch {
  page: object | null;
  totalCount: number;
  error?: unknown;
  loading: boolean;
  pending: boolean;
  refreshing: boolean;
}

export function timeTrialPageOf(read: TimeTrialRead, { resetting, hidesOldData }: ReadPhase) {
  const shown: TimeTrialPage | null = hidesOldData ? null : read.page;
  // Loading ends as soon as there is a page or an error. Without the error check, a failed first
  // read that is still marked pending would look as if it were loading.
  const loading = hidesOldData || (!read.error && !read.page && (read.loading || read.pending));
  const page: ControlPage<TimeTrialResultRow> = {
    ...pagedSearchOf(read),
    results: shown?.items ?? NO_ROWS,
    rowCount: read.totalCount,
    loading,
    backgroundRefreshActive: !loading && !resetting && read.refreshing,
  };
  return { page, timeTrialProgress: shown?.time_trial_progress ?? null };
}

type CountsRead = NonNullable<ClassicalRaceProgressFieldsFragment['status_counts']>;

export interface RacePage {
  items?: readonly ProgressParticipantRow[] | null;
  /**
   * Takes the type of each count from the generated query but makes every status optional, so a
   * page may leave some out.
   */
  status_counts?: { [Status in ParticipantStatus]?: CountsRead[Status] } | null;
  leaders?: { male?: unknown; female?: unknown } | null;
  checkpoint_progress_rows?: CheckpointProgressRow[] | null;
}

interface RaceSources {
  race: Race | null;
  page: RacePage | null;
  liveState: RaceDashboardState | null;
}

/** Uses the current page or the live state, whichever is newer. */
export function raceProgressRowOf(
  { race, page, liveState }: RaceSources,
  genderMapping: GenderMapping | null | undefined,
): RaceProgressRow | null {
  // Without a token there is no race to describe, and callers get null instead of a row of empty
  // figures.
  if (!race?.race_token) return null;

  const rows = page?.items ?? NO_ROWS;
  // The same flag goes to the counts and the leaders, so both choose between page and live state
  // by one rule.
  const pageIsCurrent = isStatusCountsCurrent(liveState, page);
  const statusCounts = selectStatusCounts({
    pageIsCurrent,
    pageCounts: parseStatusCounts(page?.status_counts),
    stateCounts: parseStatusCounts(liveState?.status_counts),
  });
  // The live state is passed whole because it carries `maleLeader` and `femaleLeader` at its top
  // level, whereas a page nests them under `leaders`.
  const leaders = resolveGenderLeaders({
    pageIsCurrent,
    pageLeaders: page?.leaders,
    stateLeaders: liveState,
    rows,
    genderMapping,
  });
  const counts = measured(
    {
      group: 'raceDashboard',
      key: 'buildRaceProgressSummary',
      inputSize: rows.length,
      outputSize: ({ totalEligible }) => totalEligible,
    },
    () => buildRaceProgressSummary(rows, statusCounts),
  );
  // `||` also replaces an empty name by the dash and an empty format by null, which `??` would let
  // through. The format is put in upper case for later comparisons.
  return {
    ...counts,
    raceToken: race.race_token,
    raceName: race.name || '—',
    timingFormat: race.timing_format?.toUpperCase() || null,
    processPassings: Boolean(race.process_passings),
    startTimestamp: race.start_timestamp ?? null,
    pauses: race.pauses ?? [],
    race,
    femaleLeader: leaders.female,
    maleLeader: leaders.male,
  };
}

/**
 * Builds the checkpoint rows by the same page-or-live flag as the progress row, so the two cards
 * of the dashboard don't follow different rules.
 */
export function raceCheckpointRowsOf(
  { page, liveState }: Pick<RaceSources, 'page' | 'liveState'>,
  eventCheckpoints: readonly Checkpoint[],
): CheckpointProgressRow[] {
  const pageRows = page?.checkpoint_progress_rows;
  const stateRows = liveState?.checkpoint_progress_rows;
  // The sizes are only for the measurement: the input size counts the live rows, or the page rows
  // if there are no live ones. They don't influence which rows are used.
  return measured(
    {
      group: 'raceDashboard',
      key: 'buildRaceCheckpointProgressRows',
      inputSize: stateRows?.length || (pageRows?.length ?? 0),
      outputSize: (rows) => rows.length,
    },
    () =>
      buildRaceCheckpointProgressRows({
        pageIsCurrent: isStatusCountsCurrent(liveState, page),
        pageRows,
        stateRows,
        eventCheckpoints,
      }),
  );
}
