/*
 * Checks the snapshots that the backend sends for an event and decides which of them may replace
 * the one already held. Summary snapshots are validated and then folded into a passings summary by
 * classifying each row and adding its count. Participant progress goes through
 * `acceptProgressSnapshot`, which validates the incoming snapshot, compares its source, revision
 * and reset generation with the current one, and returns the snapshot to keep. The functions hold
 * no state, so the caller must store the result and pass it back as `current`.
 */
import type { Passing } from '../../domain/generated/records';
import { sumOfCounts, type RaceProgressCounts } from '../../domain/results/statusCounts';
import { ALL_PARTICIPANT_STATUSES } from '../../domain/rules/domainConstants';
import {
  adjustPassingsSummary,
  classifyPassing,
  emptyPassingsSummary,
  type EventPassingsSummary,
} from '../../domain/rules/passingClassification';

/** When the backend rebuilds its read model, `source_id` changes and the revisions start again. */
export interface EventSummarySnapshot {
  protocol: number;
  view: string;
  event_token: string;
  source_id: string;
  revision: number;
  ready: boolean;
  /** Passings that are counted in the same way share one row. */
  rows?: (Passing & { count: number })[] | null;
}

export type SummaryDevice = Pick<Passing, 'device_token' | 'device_name'>;

export interface ParticipantProgressSnapshot {
  protocol: number;
  coverage: string;
  event_token: string;
  source_id: string;
  revision: number;
  reset_generation: number;
  ready: boolean;
  read_started_at_ms: number;
  read_completed_at_ms: number;
  rows: ProgressOfRace[] | null;
}

type ProgressOfRace = RaceProgressCounts & { race_token: string };

const isNonNegativeSafeInteger = (value: unknown) => Number.isSafeInteger(value) && (value as number) >= 0;

export function isSummaryOfEvent(
  { protocol, view, event_token }: EventSummarySnapshot,
  eventToken: string,
): boolean {
  return protocol === 1 && view === 'RAW' && event_token === eventToken;
}

export function isValidSummarySnapshot(snapshot: EventSummarySnapshot, eventToken: string): boolean {
  const { source_id, revision, ready, rows } = snapshot;
  // `ready` must be a real boolean. A snapshot that is not ready passes with or without rows,
  // while a ready one needs an array, which may be empty.
  const hasRows = ready === false || (ready === true && Array.isArray(rows));
  return (
    isSummaryOfEvent(snapshot, eventToken) &&
    typeof source_id === 'string' &&
    isNonNegativeSafeInteger(revision) &&
    hasRows
  );
}

export function compositionFromSnapshotRows(
  { rows }: EventSummarySnapshot,
  devices: readonly SummaryDevice[],
): EventPassingsSummary {
  const names = new Map(devices.map(({ device_token, device_name }) => [device_token, device_name]));
  const composition = emptyPassingsSummary();
  for (const row of rows ?? []) {
    // The name is filled in before classification, so the classifier sees it. A name on the row
    // itself takes precedence over the device list.
    const passing = { ...row, device_name: row.device_name || names.get(row.device_token) };
    // A row stands for `count` passings: a count of 3 adds 3 to its class in one step. Zero,
    // negative, missing or non-numeric counts are skipped.
    if (Number(row.count) > 0)
      adjustPassingsSummary(composition, classifyPassing(passing), Number(row.count));
  }
  return composition;
}

function isValidParticipantProgressSnapshot(
  snapshot: ParticipantProgressSnapshot,
  eventToken: string,
): boolean {
  const { protocol, coverage, event_token, source_id, ready, rows } = snapshot;
  const isOfEvent = protocol === 1 && coverage === 'EVENT_PARTICIPANTS' && event_token === eventToken;
  const isVersioned =
    typeof source_id === 'string' &&
    source_id !== '' &&
    [snapshot.revision, snapshot.reset_generation].every(isNonNegativeSafeInteger) &&
    [snapshot.read_started_at_ms, snapshot.read_completed_at_ms].every(Number.isFinite);
  if (!isOfEvent || !isVersioned) return false;
  // A snapshot that is not ready must carry null rows, so it can't bring partial figures with it.
  if (ready !== true) return ready === false && rows === null;
  // Race tokens must be unique, because readers look up a race with `find` and would ignore a
  // second row. An empty array is valid.
  return (
    Array.isArray(rows) &&
    rows.every(addsUp) &&
    new Set(rows.map((row) => row.race_token)).size === rows.length
  );
}

function addsUp(row: Partial<ProgressOfRace> | null): boolean {
  if (!row?.race_token || !row.stageCounts || !row.excludedCounts) return false;
  // Merged so that each known status may sit in either group. A status missing from both is
  // undefined and fails the integer check. With stage counts of FINISH 4 and 6 others,
  // `totalEligible` must be 10 and `completedCount` 4.
  const counts = { ...row.stageCounts, ...row.excludedCounts };
  return (
    ALL_PARTICIPANT_STATUSES.every((status) => isNonNegativeSafeInteger(counts[status])) &&
    row.totalEligible === sumOfCounts(row.stageCounts) &&
    row.excludedTotal === sumOfCounts(row.excludedCounts) &&
    row.completedCount === row.stageCounts.FINISH
  );
}

/** If the new snapshot is not ready, keeps the previous rows, unless the race was reset. */
export function acceptProgressSnapshot(
  current: ParticipantProgressSnapshot | null,
  incoming: ParticipantProgressSnapshot | null | undefined,
  eventToken: string,
): ParticipantProgressSnapshot | null {
  if (!incoming || !isValidParticipantProgressSnapshot(incoming, eventToken)) return current;
  // Revisions are comparable only within one source. With another source, or with no current
  // snapshot, the incoming one is taken whatever its revision.
  if (current?.source_id !== incoming.source_id) return incoming;
  // Late arrivals are dropped: with revision 7 held, 6 is ignored, but another 7 is accepted.
  if (incoming.revision < current.revision || incoming.reset_generation < current.reset_generation)
    return current;
  // An equal reset generation means that the old rows still describe the same run, so they stay
  // visible under the new revision. A higher generation lets the null rows through and clears the
  // figures.
  const keepsRows = !incoming.ready && incoming.reset_generation === current.reset_generation;
  return keepsRows ? { ...incoming, rows: current.rows } : incoming;
}
