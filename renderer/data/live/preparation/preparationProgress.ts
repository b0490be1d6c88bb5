/*
 * Estimates the percentage shown for a running preparation. Work caused by an action looks up its
 * stage in a table for clones or for other actions, while background work adds up finished parts
 * and raises the sum to a minimum for its stage. Both results are rounded and clamped in
 * estimatePreparationProgress.
 */
import { clamp } from '../../../domain/rules/clamp';
import type { EventMaintenanceStatus } from '../eventDataPreparation';
import { counterOf, isCloneStatus, isRecalculation } from './maintenanceStatus';

type Estimate = (status: EventMaintenanceStatus) => number | null;
type Estimates = Partial<Record<string, Estimate>>;

/** Returns `start` plus the completed share of `span`, or `fallback` if the total is unknown. */
function share(done: unknown, total: unknown, start: number, span: number, fallback: number): number {
  // With 25 of 100 rows, start 8 and span 88, the result is 8 + 0.25 * 88 = 30.
  return counterOf(total) > 0 ? start + (counterOf(done) / counterOf(total)) * span : fallback;
}

/**
 * Capped at the total, so a report of 3 ready races out of 2 counts as 2.
 */
export const readyRaces = (status: EventMaintenanceStatus): number =>
  Math.min(counterOf(status.ready_race_count), counterOf(status.race_count));

const byRaces = (start: number, span: number, fallback: number) => (status: EventMaintenanceStatus) =>
  share(readyRaces(status), status.race_count, start, span, fallback);
const byRows =
  (fallback: number): Estimate =>
  (status) =>
    share(status.processed_passing_rows, status.total_passing_rows, 8, 88, fallback);

const CLONE_ESTIMATES: Estimates = {
  action_cloning_participants: (status) =>
    share(status.processed_participants, status.participants_count, 8, 64, 8),
  action_recalculating: byRaces(74, 22, 88),
};

const ACTION_ESTIMATES: Estimates = {
  // Null means unknown and hides the percentage, whereas a stage missing from the table gets the
  // fallback of 10.
  action_applying_changes: () => null,
  action_rewind_queued: byRows(8),
  action_rewinding_device: byRows(8),
  action_purging_reset_passings: byRows(12),
  action_purging_checkpoint_passings: byRows(12),
  action_purging_device_passings: byRows(12),
  action_saving_snapshots: () => 94,
  action_rebuilding_live_timing_models: byRaces(72, 24, 84),
  // The total of pages is not used, so each page adds 1.25 until the cap: 8 pages give 20, and
  // from 66 pages on it stays at 92.
  action_recalculating: (status) => 10 + Math.min(82, 1.25 * counterOf(status.processed_pages)),
};

const MIN_BACKGROUND_PROGRESS: Estimates = {
  processing_passings: (status) => 18 + Math.min(50, 2 * counterOf(status.processed_pages)),
  building_summary: () => 78,
  finalizing: () => 92,
  warming_actions: () => 95,
};

/** In percent; null if unknown. */
export function estimatePreparationProgress(status: EventMaintenanceStatus): number | null {
  if (status.status === 'ready') return 100;
  if (status.status === 'failed') return null;
  const progress = isRecalculation(status) ? progressOfAction(status) : progressInBackground(status);
  // Null must be kept apart, because Math.round would turn it into 0 and the clamp into 5. The
  // upper limit leaves 100 to the ready status.
  return progress === null ? null : clamp(Math.round(progress), 5, 96);
}

function progressOfAction(status: EventMaintenanceStatus): number | null {
  const [estimates, fallback] = isCloneStatus(status) ? [CLONE_ESTIMATES, 8] : [ACTION_ESTIMATES, 10];
  const estimate = estimates[status.stage ?? ''];
  return estimate ? estimate(status) : fallback;
}

function progressInBackground(status: EventMaintenanceStatus): number {
  const hasSummary = status.summary_ready === true || counterOf(status.summary_rows) > 0;
  const hasHistory = status.evaluator_history_ready === true || counterOf(status.evaluator_history_rows) > 0;
  // The parts add up to at most 94. A ready summary and 2 of 4 races give 8 + 22 + 20 = 50, which
  // the stage building_summary raises to 78.
  const done = 8 + (hasSummary ? 22 : 0) + (hasHistory ? 24 : 0) + byRaces(0, 40, 0)(status);
  return Math.max(done, MIN_BACKGROUND_PROGRESS[status.stage ?? '']?.(status) ?? 0);
}
