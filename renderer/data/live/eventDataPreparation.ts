export interface EventMaintenanceStatus {
  event_token?: string;
  status?: 'idle' | 'running' | 'started' | 'ready' | 'failed';
  /** "action_recalculation" for work caused by the operator; absent for background preparation. */
  reason?: string;
  stage?: string;
  action?: string;
  in_flight?: boolean;
  started_at_ms?: number | null;
  completed_at_ms?: number | null;
  updated_at_ms?: number | null;
  processed_passing_rows?: number;
  total_passing_rows?: number;
  processed_pages?: number;
  participants_count?: number;
  processed_participants?: number;
  race_count?: number;
  ready_race_count?: number;
  summary_ready?: boolean;
  evaluator_history_ready?: boolean;
  summary_rows?: number;
  evaluator_history_rows?: number;
  action_cache_ready?: boolean;
  action_cache_participants?: number;
  operator_ready?: boolean;
  model_ready?: boolean;
  background?: unknown;
  cleanup_scope?: string;
  checkpoint_token?: string;
  device_token?: string;
  race_token?: string;
  job_id?: string;
  maintenance_request_id?: string;
  maintenance_phase?: string;
  cloud_accepted?: boolean;
  cloud_completed?: boolean;
  error?: string | null;
  retryable?: boolean;
}

export const LOCAL_STATUS_EVENT = 'tvk:event-data-preparation-local-status';

export interface EventDataPreparationLocalStatus {
  eventToken: string;
  status: EventMaintenanceStatus;
}

export function reportLocalRecalculationStarted({
  eventToken,
  stage = 'action_applying_changes',
}: {
  eventToken?: string | null;
  stage?: string;
}): void {
  if (!eventToken) return;
  dispatchLocalStatus(eventToken, {
    status: 'running',
    stage,
    in_flight: true,
    started_at_ms: Date.now(),
    completed_at_ms: null,
  });
}

const stagesOnOpening = new Map<string, string>();

/** The report waits until the event's workspace is loaded. */
export function reportAfterOpening(eventToken: string, stage: string): void {
  stagesOnOpening.set(eventToken, stage);
}

/** Called when the event's workspace is ready to receive reports. */
export function sendWaitingReport(eventToken: string): void {
  const stage = stagesOnOpening.get(eventToken);
  stagesOnOpening.delete(eventToken);
  if (stage) reportLocalRecalculationStarted({ eventToken, stage });
}

export function reportLocalRecalculationFinished({
  eventToken,
  stage = 'action_ready',
  status = 'ready',
  error = null,
}: {
  eventToken?: string | null;
  stage?: string;
  status?: EventMaintenanceStatus['status'];
  error?: string | null;
}): void {
  if (!eventToken) return;
  dispatchLocalStatus(eventToken, { status, stage, in_flight: false, completed_at_ms: Date.now(), error });
}

/** The action returns whether it changed anything. */
export async function reportLocalRecalculation(
  eventToken: string | null | undefined,
  stage: string,
  action: () => Promise<boolean>,
  doneStage = 'action_ready',
): Promise<boolean> {
  let isDone = false;
  reportLocalRecalculationStarted({ eventToken, stage });
  try {
    isDone = await action();
    return isDone;
  } finally {
    reportLocalRecalculationFinished({ eventToken, stage: isDone ? doneStage : 'action_no_update' });
  }
}

function dispatchLocalStatus(eventToken: string, status: EventMaintenanceStatus): void {
  const detail: EventDataPreparationLocalStatus = {
    eventToken,
    status: { event_token: eventToken, reason: 'action_recalculation', ...status },
  };
  globalThis.window?.dispatchEvent(new CustomEvent(LOCAL_STATUS_EVENT, { detail }));
}

export interface EventDataPreparationNotice {
  title: string;
  detail: string;
  /** In percent; null if unknown. */
  progress: number | null;
  failed: boolean;
  ready: boolean;
  active: boolean;
  needsAttention: boolean;
  maintenancePhase?: string;
  localReady: boolean;
  /** Whether the readings are stored on this computer, regardless of the cloud. */
  localReadingsSaved: boolean;
}

const notices = new Map<string, EventDataPreparationNotice>();
const listenersOfKey = new Map<string, Set<() => void>>();

export function eventDataPreparationKey(eventToken?: string | null): string {
  return `event-data-preparation:${eventToken || 'unknown'}`;
}

export function getEventDataPreparationNotice(key: string): EventDataPreparationNotice | null {
  return notices.get(key) ?? null;
}

export function subscribeEventDataPreparationNotice(key: string, listener: () => void): () => void {
  const listeners = listenersOfKey.get(key) ?? new Set();
  listenersOfKey.set(key, listeners.add(listener));
  return () => {
    const removed = listeners.delete(listener);
    if (removed && listeners.size === 0) listenersOfKey.delete(key);
  };
}

export function publishEventDataPreparationNotice(key: string, notice: EventDataPreparationNotice): void {
  notices.set(key, notice);
  callListeners(key);
}

export function clearEventDataPreparationNotice(key: string): void {
  notices.delete(key);
  callListeners(key);
}

function callListeners(key: string): void {
  for (const listener of [...(listenersOfKey.get(key) ?? [])]) listener();
}
