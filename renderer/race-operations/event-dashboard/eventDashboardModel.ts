/*
 * Turns the figures held by the dashboard session into what the event dashboard shows: the
 * passings summary, one progress row per race, splits grouped by checkpoint, and the layout of the
 * passings grid. The figures can come from a full read (`payload`), from live race states and from
 * participant progress, and the functions here decide which source wins. Sources are matched by
 * `race_token`, which is asserted to be present, so callers must pass races that have one. No
 * state is kept between calls.
 */
import type { Checkpoint, Passing, Race } from '../../domain/generated/records';
import { groupCheckpointRows } from '../../domain/results/checkpointGroups';
import type { CheckpointProgressGroup } from '../../domain/results/checkpointProgress';
import { normalizeLeader } from '../../domain/results/raceLeaders';
import { refreshCheckpointGroupsFromEvent, type RaceProgressRow } from '../../domain/results/raceProgress';
import {
  buildRaceProgressSummary,
  parseStatusCounts,
  type RaceProgressCounts,
} from '../../domain/results/statusCounts';
import type { EventPassingsSummary } from '../../domain/rules/passingClassification';
import { normalizeEnumToken, trimToNull } from '../../domain/rules/recordValues';
import {
  getPassingColumnVariant,
  LAP_FIELD,
  type PassingsGridLayout,
  type PlaceField,
} from '../../passings/passings-grid/passingsGridModel';
import type { EventDashboardFigures } from './EventDashboardSession';
import { compositionFromSnapshotRows } from './snapshots';

export function eventSummaryOf({
  summarySource,
  payload,
  ownSummary,
}: EventDashboardFigures): EventPassingsSummary | null {
  if (!summarySource) return ownSummary;
  const { confirmed } = summarySource;
  // A source without a confirmed snapshot yields null, which the dashboard treats as still
  // loading, not as zero passings. The devices of the full read supply names that snapshot rows
  // lack.
  return confirmed && compositionFromSnapshotRows(confirmed, payload?.event_summary_devices ?? []);
}

export function buildEventRaceProgressRows(
  races: readonly Race[],
  { payload, raceStates, progress }: EventDashboardFigures,
): RaceProgressRow[] {
  return races.map((race) => {
    const raceToken = race.race_token!;
    const state = raceStates.get(raceToken);
    const read = payload?.race_progress_rows?.find((row) => row.raceToken === raceToken);
    const stateCounts = parseStatusCounts(state?.status_counts);
    // Once participant progress has rows, it is the sole source of counts: a race absent from it
    // gets the empty summary below and does not fall back to its live state. Without progress, the
    // live status counts win over the full read.
    const counts: RaceProgressCounts | undefined = progress?.rows
      ? progress.rows.find((row) => row.race_token === raceToken)
      : stateCounts
        ? buildRaceProgressSummary([], stateCounts)
        : read;
    // Live leaders replace those of the full read key by key. A key that is present in the state
    // wins even when its value is null, so a leader can be withdrawn.
    const leaders = { ...read, ...state };
    const maleLeader = normalizeLeader(leaders.maleLeader);
    const femaleLeader = normalizeLeader(leaders.femaleLeader);
    // The spread comes first so that the fields named here win over any of the same name in the
    // counts. A female leader who is also the male leader is dropped, so one participant is not
    // shown twice.
    return {
      ...(counts ?? buildRaceProgressSummary([], null)),
      raceToken,
      raceName: race.name || raceToken,
      timingFormat: normalizeEnumToken(race.timing_format) || null,
      processPassings: Boolean(race.process_passings),
      startTimestamp: race.start_timestamp || null,
      pauses: race.pauses ?? [],
      race,
      maleLeader,
      femaleLeader: femaleLeader?.participantToken === maleLeader?.participantToken ? null : femaleLeader,
    };
  });
}

/**
 * Includes checkpoints that no race uses. The splits of a race come from its live state, or from the last full read if
 * there is no live state.
 */
export function buildEventSplitCheckpointGroups(
  races: readonly Race[],
  checkpoints: readonly Checkpoint[],
  { payload, raceStates }: EventDashboardFigures,
): CheckpointProgressGroup[] {
  const readRows = (payload?.split_checkpoint_groups ?? []).flatMap((group) => group.rows);
  const rows = races.flatMap(({ race_token, name }) => {
    const raceToken = race_token!;
    // An empty live list is still an answer: the race then has no splits, and older rows from the
    // full read do not return.
    const ofRace =
      raceStates.get(raceToken)?.checkpoint_progress_rows ??
      readRows.filter((row) => row.raceToken === raceToken);
    return ofRace.map((row) => ({ ...row, raceToken, raceName: name || raceToken }));
  });

  const groups = groupCheckpointRows(rows, checkpoints);
  const ofEvent = checkpoints.flatMap(({ checkpoint_token }) => {
    const checkpointToken = trimToNull(checkpoint_token);
    if (!checkpointToken) return [];
    // Reuses the very object from `groups`, which lets the Set below remove duplicates by
    // identity. A checkpoint without rows gets an empty group.
    return (
      groups.find((group) => group.checkpointToken === checkpointToken) ?? {
        checkpointToken,
        checkpointName: '',
        rows: [],
      }
    );
  });
  // Event checkpoints come first in their own order, then groups whose checkpoint is not in the
  // list. Checkpoints A and B with groups B and X give A (empty), B, X.
  return refreshCheckpointGroupsFromEvent([...new Set([...ofEvent, ...groups])], checkpoints);
}

export function eventGridLayout(
  eventToken: string,
  races: readonly Race[],
  rows: readonly Passing[],
  reportTitle: string,
): PassingsGridLayout {
  const variant = getPassingColumnVariant(races.map((race) => race.timing_format));
  const placeFields: PlaceField[] = ['checkpoint_name', 'race_name', LAP_FIELD[variant]];
  // Outside the classic variant, a column is added only if a row has something to show in it. A
  // `virtual_lap` of 0 counts as a value, whereas a `sector_seq` of 0 does not.
  if (variant !== 'classic' && rows.some((row) => row.virtual_lap != null)) placeFields.push('virtual_lap');
  if (variant !== 'classic' && rows.some((row) => Number(row.sector_seq) > 0)) placeFields.push('sector_seq');
  return {
    placeFields,
    hiddenByDefault: [],
    pageSizes: [100, 250, 500],
    fileName: `EventDashboard_${eventToken}`,
    reportTitle,
  };
}
