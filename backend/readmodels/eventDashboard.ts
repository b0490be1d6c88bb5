/*
 * Builds the event-wide answers from an EventModel: the dashboard, the view of one checkpoint and
 * the compact state. Most values come from the race models and the event copy, and are only
 * reshaped here. The dashboard's summary is folded from the copy's counts, while the checkpoint
 * view goes through the passings themselves. Both views share checkpointGroups, which adds totals
 * over the races to each group.
 */
import type { Passing, Race } from '../../renderer/domain/generated/records';
import { groupCheckpointRows } from '../../renderer/domain/results/checkpointGroups';
import type { CheckpointProgressGroup } from '../../renderer/domain/results/checkpointProgress';
import type { RaceProgressRow } from '../../renderer/domain/results/raceProgress';
import {
  adjustPassingsSummary,
  classifyPassing,
  emptyPassingsSummary,
  summarizePassings,
} from '../../renderer/domain/rules/passingClassification';
import type { EventCopy } from './eventCopy';
import type { EventModel } from './eventModel';
import type { Page } from './lists';
import { raceState } from './raceDashboard';
import type { RaceModel } from './raceModel';

export function eventDashboard(event: EventModel, { passings_page }: { passings_page: Page<Passing> }) {
  const { data } = event;
  const summary = emptyPassingsSummary();
  // A row stands for `count` passings with the same fields, so each combination is classified
  // once. A row with a count of 200 takes one call and adds 200 to the summary.
  for (const { count, ...passing } of data.summary.rows) {
    adjustPassingsSummary(summary, classifyPassing(passing), count);
  }
  return {
    event_summary: summary,
    event_summary_snapshot: summarySnapshot(data),
    event_summary_devices: [...data.devices.values()].map(({ device_token, device_name }) => ({
      device_token,
      device_name,
    })),
    races: [...data.races.values()].map(withoutCourse),
    event_checkpoints: [...data.checkpoints.values()],
    race_progress_rows: event.races.map(raceProgressRow),
    split_checkpoint_groups: checkpointGroups(event),
    passings_page,
  };
}

/** The course has thousands of points, and the dashboard does not draw it. */
const withoutCourse = (race: Race): Race => ({ ...race, course: undefined });

/** The event's passing counts. The page ignores snapshots with an older revision. */
export function summarySnapshot(data: EventCopy) {
  // The revision and the rows come from the same copy, so the revision describes the state that
  // was counted.
  return {
    protocol: 1,
    view: 'RAW',
    event_token: data.token,
    source_id: sourceIdOf(data),
    revision: data.revision,
    ready: true,
    rows: data.summary.rows,
  };
}

/** The page ignores snapshots from a source that it has replaced. An event therefore always has the same source id. */
const sourceIdOf = (data: EventCopy): string => data.token;

function raceProgressRow({ race, token, progressCounts, leaders }: RaceModel): RaceProgressRow {
  // The name uses `||`, so an empty name also becomes the dash. The start uses `??`, which keeps a
  // timestamp of 0.
  return {
    raceToken: token,
    raceName: race.name || '—',
    timingFormat: race.timing_format ?? null,
    processPassings: Boolean(race.process_passings),
    startTimestamp: race.start_timestamp ?? null,
    pauses: race.pauses ?? [],
    race: withoutCourse(race),
    ...progressCounts,
    maleLeader: leaders.male,
    femaleLeader: leaders.female,
  };
}

function checkpointGroups(
  { data, races }: EventModel,
  filter: { checkpointToken?: string | null; raceToken?: string | null } = {},
) {
  // Races are filtered before their checkpointRows are read, so a request for one race does not
  // touch the rows of the others. An empty race token means all races.
  const rows = races
    .filter((race) => !filter.raceToken || race.token === filter.raceToken)
    .flatMap((race) => race.checkpointRows);
  return groupCheckpointRows(rows, [...data.checkpoints.values()], filter).map(withTotals);
}

/**
 * A row without an expected count makes the expected and the not-crossed totals null. With
 * expected counts of 40 and null, a sum of 40 would look complete although one race has no known
 * limit. The crossed counts are still added, for example 12 + 5 = 17.
 */
function withTotals(group: CheckpointProgressGroup) {
  const sumOf = (field: 'expectedCount' | 'crossedCount' | 'notCrossedCount') =>
    group.rows.reduce((sum, row) => sum + (row[field] ?? 0), 0);
  const hasOpenEndedRows = group.rows.some((row) => row.expectedCount === null);
  return {
    ...group,
    overallExpectedCount: hasOpenEndedRows ? null : sumOf('expectedCount'),
    overallCrossedCount: sumOf('crossedCount'),
    overallNotCrossedCount: hasOpenEndedRows ? null : sumOf('notCrossedCount'),
    hasOpenEndedRows,
  };
}

export function checkpointDashboard(
  event: EventModel,
  { checkpoint_token, race_token }: { checkpoint_token: string; race_token?: string | null },
) {
  // This goes through all passings because the lists in passingsByRace leave out those without a
  // valid status, which the summary would then miss.
  const passings = [...event.data.passings.values()].filter(
    (passing) =>
      passing.checkpoint_token === checkpoint_token && (!race_token || passing.race_token === race_token),
  );
  return {
    event_summary: summarizePassings(passings),
    checkpoint_groups: checkpointGroups(event, { checkpointToken: checkpoint_token, raceToken: race_token }),
  };
}

export function eventCompactState(event: EventModel, withParticipantProgress: boolean) {
  // Spreading `false` adds nothing, so without participant progress the key is absent rather than
  // null.
  return {
    states: event.races.map((race) => raceState(event, race)),
    event_summary_snapshot: summarySnapshot(event.data),
    ...(withParticipantProgress && { participant_progress_snapshot: participantProgress(event) }),
  };
}

function participantProgress({ data, races }: EventModel) {
  // The rows are built between the two clock readings, so the two times enclose the reading of the
  // counts.
  const readStarted = Date.now();
  const rows = races.map(({ token, progressCounts }) => ({ race_token: token, ...progressCounts }));
  return {
    protocol: 1,
    coverage: 'EVENT_PARTICIPANTS',
    event_token: data.token,
    source_id: sourceIdOf(data),
    revision: data.revision,
    reset_generation: data.resetGeneration,
    ready: true,
    read_started_at_ms: readStarted,
    read_completed_at_ms: Date.now(),
    rows,
  };
}
