/** What the backend or a screen tells about recalculating or preparing an event's data. */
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
  /** False: the failure will not be retried. */
  retryable?: boolean;
}

export const LOCAL_STATUS_EVENT = 'tvk:event-data-preparation-local-status';

export interface EventDataPreparationLocalStatus {
  eventToken: string;
  status: EventMaintenanceStatus;
}

/** A screen tells that it is about to send an action that makes the backend recalculate. */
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

/** For work on an event that is about to be opened: its workspace listens only once the event is loaded. */
export function reportOnOpening(eventToken: string, stage: string): void {
  stagesOnOpening.set(eventToken, stage);
}

/** The workspace of this event listens from now on. */
export function reportWhatWaited(eventToken: string): void {
  const stage = stagesOnOpening.get(eventToken);
  stagesOnOpening.delete(eventToken);
  if (stage) reportLocalRecalculationStarted({ eventToken, stage });
}

/** A screen tells how its action ended. */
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

/** Tells that an action recalculates the event while it runs. The action answers whether it changed anything. */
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

/** What the operator reads about the preparation of one event's data. */
export interface EventDataPreparationNotice {
  title: string;
  detail: string;
  /** 0 to 100; null while nobody knows. */
  progress: number | null;
  failed: boolean;
  ready: boolean;
  active: boolean;
  needsAttention: boolean;
  maintenancePhase?: string;
  localReady: boolean;
  /** The readings are safe on this computer, whatever the cloud says. */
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
