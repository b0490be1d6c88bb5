/*
 * Sorts status reports into kinds of maintenance and rewrites them so that the code for
 * recalculations can handle them. classifyMaintenancePhase finds the kind, or null for other work,
 * and toRecalculationStatus turns that kind into a status, a reason and an in-flight flag. The
 * small predicates are pure and read nothing but the report.
 */
import type { EventMaintenanceStatus } from '../eventDataPreparation';

export type MaintenanceNoticeKind = 'pending' | 'local' | 'accepted' | 'retrying' | 'blocked' | 'complete';

const WAITING_STAGES = ['action_waiting_cloud_acceptance', 'action_waiting_cloud_completion'];
const CLONE_STAGES = [
  'action_clone_queued',
  'action_cloning_participants',
  'action_clone_ready',
  'action_clone_failed',
];

export function isMaintenanceStatus(status: EventMaintenanceStatus): boolean {
  return (
    Boolean(status.maintenance_phase || status.maintenance_request_id) ||
    WAITING_STAGES.includes(status.stage ?? '')
  );
}

export function isEpochConfirmedIdle({
  maintenance_phase,
  status,
  in_flight,
  error,
}: EventMaintenanceStatus): boolean {
  // The flag must be false, not just missing. An idle EPOCH_CONFIRMED report without it is
  // classified as pending.
  return maintenance_phase === 'EPOCH_CONFIRMED' && status === 'idle' && in_flight === false && !error;
}

export const isEpochPhase = (phase: string | undefined): boolean => phase?.startsWith('EPOCH_') === true;

export const isLocallyReady = (status: EventMaintenanceStatus): boolean =>
  status.model_ready === true || status.operator_ready === true;

export const isActiveStatus = ({ status, in_flight }: EventMaintenanceStatus): boolean =>
  status === 'running' || status === 'started' || in_flight === true;

export const hasEnded = ({ status }: EventMaintenanceStatus): boolean =>
  status === 'ready' || status === 'failed';

/** Whether an operator's action caused the work. All other work runs in the background. */
export const isRecalculation = ({ reason }: EventMaintenanceStatus): boolean =>
  reason === 'action_recalculation';

export const isCloneStatus = ({ action, stage = '' }: EventMaintenanceStatus): boolean =>
  action === 'CLONE_EVENT_DATA' || CLONE_STAGES.includes(stage);

export function counterOf(value: unknown): number {
  // Undefined, null and text that is not a number give 0, while '12' gives 12.
  return Number.isFinite(Number(value)) ? Number(value) : 0;
}

export function classifyMaintenancePhase(status: EventMaintenanceStatus): MaintenanceNoticeKind | null {
  if (!isMaintenanceStatus(status) || isEpochConfirmedIdle(status)) return null;
  // Errors are tested first, so they win over a completed cloud. Unless retryable is exactly
  // false, the request counts as retrying.
  if (status.error) return status.retryable === false ? 'blocked' : 'retrying';
  if (status.cloud_completed === true) {
    // The cloud has finished, but neither the model nor the operator's view is ready here, so even
    // the phase COMPLETE is not yet complete.
    if (!isLocallyReady(status)) return 'local';
    if (status.maintenance_phase === 'COMPLETE') return 'complete';
  }
  return status.cloud_accepted === true || status.maintenance_phase === 'ACCEPTED' ? 'accepted' : 'pending';
}

export function toRecalculationStatus(status: EventMaintenanceStatus): EventMaintenanceStatus {
  const kind = classifyMaintenancePhase(status);
  if (kind === null) return status;
  // Retrying stays running. Blocked becomes failed but keeps in_flight true, so isActiveStatus
  // still holds for it.
  return {
    ...status,
    reason: 'action_recalculation',
    status: kind === 'complete' ? 'ready' : kind === 'blocked' ? 'failed' : 'running',
    in_flight: kind !== 'complete',
  };
}
