import type { Checkpoint, GenderMapping, Race } from '../../domain/generated/records';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import {
  buildRaceCheckpointProgressRows,
  buildRaceProgressSummary,
  parseStatusCounts,
  resolveGenderLeaders,
  selectStatusCounts,
  type ProgressParticipantRow,
  type RaceProgressRow,
} from '../../domain/results/raceProgress';
import { isStatusCountsCurrent, normalizePage, readModelVersion } from '../../domain/rules/readModels';
import { measured } from '../../domain/stores/rendererPerformance';

/** The live state of one race, as the backend answers it and tells every change of it. */
export interface RaceDashboardState {
  dirty?: boolean;
  baseline_ready?: boolean;
  read_model_status?: string | null;
  read_model_error?: string | null;
  read_model_version?: number | string | null;
  version?: number | string | null;
  updated_at_ms?: number | null;
  updatedAtMs?: number | null;
  status_counts?: unknown;
  maleLeader?: unknown;
  femaleLeader?: unknown;
  checkpoint_progress_rows?: CheckpointProgressRow[] | null;
}

/** The state, unless the backend has still to finish it. */
export function usableRaceDashboardState(value: unknown): RaceDashboardState | null {
  const state = normalizePage<RaceDashboardState>(value);
  return state && state.dirty !== true && state.baseline_ready !== false ? state : null;
}

function updatedAtMillis(state: RaceDashboardState): number | null {
  const millis = state.updated_at_ms ?? state.updatedAtMs;
  return typeof millis === 'number' && Number.isFinite(millis) ? millis : null;
}

/** Answers and messages can overtake each other. */
export function pickNewerRaceSnapshot(
  current: RaceDashboardState | null,
  incoming: RaceDashboardState | null,
): RaceDashboardState | null {
  if (!current || !incoming) return current ?? incoming;
  const ages = [
    [readModelVersion(current), readModelVersion(incoming)],
    [updatedAtMillis(current), updatedAtMillis(incoming)],
  ] as const;
  const difference = ages.find(([ours, theirs]) => ours !== null && theirs !== null && ours !== theirs);
  return difference && difference[1]! > difference[0]! ? incoming : current;
}

export const RACE_CONTROL_PAGE_SIZE_OPTIONS = [100, 250, 500];

/** What the dashboard reads of a page of either kind of race. */
export interface RacePage {
  items?: readonly ProgressParticipantRow[] | null;
  status_counts?: unknown;
  leaders?: { male?: unknown; female?: unknown } | null;
  checkpoint_progress_rows?: CheckpointProgressRow[] | null;
}

interface RaceSources {
  race: Race | null;
  /** The page on screen, and its rows in the order shown. */
  page: RacePage | null;
  rows: readonly ProgressParticipantRow[];
  liveState: RaceDashboardState | null;
}

/** The figures of the race's card, from the page or the live state, whichever knows more. */
export function raceProgressRowOf(
  { race, page, rows, liveState }: RaceSources,
  genderMapping: GenderMapping | null | undefined,
): RaceProgressRow | null {
  if (!race?.race_token) return null;

  const pageIsCurrent = isStatusCountsCurrent(liveState, page);
  const statusCounts = selectStatusCounts({
    pageIsCurrent,
    pageCounts: parseStatusCounts(page?.status_counts),
    stateCounts: parseStatusCounts(liveState?.status_counts),
  });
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

export function raceCheckpointRowsOf(
  { page, liveState }: Pick<RaceSources, 'page' | 'liveState'>,
  eventCheckpoints: readonly Checkpoint[],
): CheckpointProgressRow[] {
  const pageRows = page?.checkpoint_progress_rows;
  const stateRows = liveState?.checkpoint_progress_rows;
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
