/*
 * Turns the status reports of one event into a published notice and, for failures, an open toast.
 * A report is checked for its event and its age, rewritten by toRecalculationStatus, given texts
 * and flags by noticeOf, and published if its signature is new. A report of a confirmed idle epoch
 * takes its own path and removes the notice instead. The last phase record and the flag for seen
 * work carry over between reports and decide whether a late or unexpected one counts. After stop,
 * reports are ignored.
 */
import i18next from 'i18next';
import {
  clearEventDataPreparationNotice,
  eventDataPreparationKey,
  getEventDataPreparationNotice,
  publishEventDataPreparationNotice,
  type EventDataPreparationNotice,
  type EventMaintenanceStatus,
} from '../eventDataPreparation';
import { showPreparationError } from './EventDataPreparationNoticeView';
import {
  isActiveStatus,
  isEpochConfirmedIdle,
  isEpochPhase,
  isLocallyReady,
  toRecalculationStatus,
} from './maintenanceStatus';
import { describeMaintenanceNotice, isLocalFailure } from './maintenanceTexts';
import { estimatePreparationProgress } from './preparationProgress';
import { preparationDetail, preparationTitle } from './preparationTexts';

const READY_SHOWN_MS = 2000;

/**
 * Kept from the last report that was let through, so that later reports can be compared with it.
 * The time is null if the report had no finite one.
 */
interface PhaseRecord {
  phase: string | undefined;
  hasError: boolean;
  updatedAt: number | null;
}

/** Decides which statuses change an event's notice, and how long the notice is visible. */
export class PreparationNotices {
  lastPhase: PhaseRecord | null = null;
  readonly #key: string;
  #signature = '';
  /**
   * Set by active work and cleared by a confirmation. Without it, a ready report counts only while
   * an error toast is open.
   */
  #hasSeenWork = false;
  #isStopped = false;
  #closeToast: (() => void) | null = null;
  #hideTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly eventToken: string) {
    this.#key = eventDataPreparationKey(eventToken);
  }

  publishPreparationStatus(report: EventMaintenanceStatus): void {
    // A report without an event token is taken as this event's own. #confirm is stricter and needs
    // the matching token.
    if (this.#isStopped || (report.event_token && report.event_token !== this.eventToken)) return;
    const record = phaseRecordOf(report);
    if (this.#isOlderThanConfirmation(record)) return;
    // Must come before the checks below. A confirmed idle status is neither active, failed nor
    // ready, so it would be dropped there and the old notice would stay.
    if (isEpochConfirmedIdle(report)) return this.#confirm(report, record);

    const status = toRecalculationStatus(report);
    const notice = noticeOf(status);
    this.#hasSeenWork ||= notice.active;
    // A ready report that arrives before any work was seen gives no notice. With a toast open it
    // passes, so that #show can close the toast.
    const isAwaitedEnd = notice.ready && (this.#hasSeenWork || this.#closeToast !== null);
    if (!notice.active && status.status !== 'failed' && !isAwaitedEnd) return;

    this.lastPhase = record;
    this.#show(notice, signatureOf(status, notice));
  }

  stop(): void {
    this.#isStopped = true;
    this.#hide();
  }

  /**
   * Keeps a late epoch report from reopening a confirmed notice. After a confirmation at 200, a
   * report from 150 is dropped and one from 200 passes. Reports with an error or without a time
   * pass too.
   */
  #isOlderThanConfirmation({ phase, hasError, updatedAt }: PhaseRecord): boolean {
    const confirmedAt = this.lastPhase?.phase === 'EPOCH_CONFIRMED' ? this.lastPhase.updatedAt : null;
    return (
      confirmedAt !== null &&
      isEpochPhase(phase) &&
      !hasError &&
      updatedAt !== null &&
      updatedAt < confirmedAt
    );
  }

  /** Notices about failures or other work stay open. */
  #confirm(report: EventMaintenanceStatus, { updatedAt }: PhaseRecord): void {
    const last = this.lastPhase;
    if (report.event_token !== this.eventToken) return;
    if (last) {
      // A confirmation without a time counts as older if the last record has one.
      const isOlder = last.updatedAt !== null && (updatedAt === null || updatedAt < last.updatedAt);
      if (!isEpochPhase(last.phase) || last.hasError || isOlder) return;
      this.#signature = '';
      this.#hasSeenWork = false;
      this.#hide();
    }
    this.lastPhase = { phase: 'EPOCH_CONFIRMED', hasError: false, updatedAt };
  }

  #show(notice: EventDataPreparationNotice, signature: string): void {
    // A repeated ready notice is not shown again once its timer has hidden it. Any other repeated
    // notice is published again if it is no longer in the store.
    if (signature === this.#signature && (notice.ready || getEventDataPreparationNotice(this.#key))) return;
    this.#signature = signature;
    publishEventDataPreparationNotice(this.#key, notice);

    if (notice.needsAttention) this.#closeToast ??= showPreparationError(this.#key, notice);
    else this.#hideToast();
    // The timer of an earlier ready notice would otherwise hide the newer one.
    clearTimeout(this.#hideTimer);
    if (notice.ready) this.#hideTimer = setTimeout(() => this.#hide(), READY_SHOWN_MS);
  }

  #hide(): void {
    clearTimeout(this.#hideTimer);
    this.#hideToast();
    clearEventDataPreparationNotice(this.#key);
  }

  #hideToast(): void {
    this.#closeToast?.();
    this.#closeToast = null;
  }
}

function phaseRecordOf({
  maintenance_phase,
  error,
  status,
  retryable,
  updated_at_ms,
}: EventMaintenanceStatus): PhaseRecord {
  return {
    phase: maintenance_phase,
    hasError: Boolean(error) || status === 'failed' || retryable === false,
    updatedAt: Number.isFinite(updated_at_ms) ? updated_at_ms! : null,
  };
}

function noticeOf(status: EventMaintenanceStatus): EventDataPreparationNotice {
  const t = (key: string) => i18next.t(key);
  const phase = status.maintenance_phase;
  const needsAttention = status.status === 'failed' || isLocalFailure(phase);
  const lines = describeMaintenanceNotice(status, i18next.resolvedLanguage ?? i18next.language) ?? {
    title: preparationTitle(status, t),
    detail: preparationDetail(status, t),
    progress: estimatePreparationProgress(status),
  };
  return {
    ...lines,
    failed: needsAttention,
    needsAttention,
    ready: status.status === 'ready',
    active: isActiveStatus(status),
    maintenancePhase: phase,
    localReady: isLocallyReady(status),
    localReadingsSaved: isEpochPhase(phase) || phase === 'LOCAL_FAILED',
  };
}

/** Reports that differ only in their times count as equal. */
function signatureOf(status: EventMaintenanceStatus, notice: EventDataPreparationNotice): string {
  const { started_at_ms: _started, completed_at_ms: _completed, updated_at_ms: _updated, ...news } = status;
  return JSON.stringify([notice, news]);
}
