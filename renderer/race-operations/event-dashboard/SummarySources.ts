import { isSummaryOfEvent, isValidSummarySnapshot, type EventSummarySnapshot } from './snapshots';

const SOURCE_REPOLL_BACKOFF_MS = [1000, 2000, 4000, 8000, 15_000, 30_000];

export interface EventSummarySourceState {
  source_id: string;
  revision: number;
  /** The revision at the last reset. Snapshots up to this revision may be from before the reset. */
  resetFloor: number;
  confirmed: EventSummarySnapshot | null;
}

interface SourceRepollEntry {
  /** The sequence number of a full read. Only a later full read can decide which source is current. */
  afterSequence: number;
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * Decides which snapshots of the event's counters to accept. When the backend replaces their source, snapshots from
 * both sources can arrive in any order. Only a full read of the dashboard may switch to another source. Any other
 * snapshot from an unknown source triggers a full read.
 */
export class SummarySources {
  state: EventSummarySourceState | null = null;
  switches = 0;
  /** Resolves when the full read has finished. */
  requestDashboardReread: () => Promise<unknown> = () => Promise.resolve();
  readonly #retired = new Set<string>();
  readonly #repolls = new Map<string, SourceRepollEntry>();
  #sequence = 0;
  #lastAcceptedRead = 0;

  constructor(readonly eventToken: string) {}

  /** Returns whether the snapshot was accepted. */
  acceptSummarySnapshot(snapshot: EventSummarySnapshot | null | undefined): boolean {
    if (!snapshot || !this.#isAcceptable(snapshot)) return false;
    if (this.state && this.state.source_id !== snapshot.source_id)
      return this.#startSourceRepoll(snapshot.source_id);
    return snapshot.revision > (this.state?.resetFloor ?? -1) && this.#accept(snapshot);
  }

  /**
   * Call this when a full read starts, and call the returned function with the snapshot from the response. It returns
   * whether the other data in the response may be shown.
   */
  beginRead(): (snapshot: EventSummarySnapshot) => boolean {
    const sequence = ++this.#sequence;
    const requestSource = this.state?.source_id;
    return (snapshot) => {
      const isStale = [...this.#repolls].some(
        ([id, { afterSequence }]) => id !== snapshot.source_id && afterSequence >= sequence,
      );
      if (isStale) return false;
      if (this.#acceptRead(snapshot, requestSource)) this.#lastAcceptedRead = sequence;
      return this.state !== null && this.#isOfSource(snapshot) && snapshot.revision >= this.state.resetFloor;
    };
  }

  /** Whether the race states that came with a snapshot may be shown. */
  trusts(snapshot: EventSummarySnapshot | null | undefined): boolean {
    if (!snapshot) return true;
    if (!this.state) return isSummaryOfEvent(snapshot, this.eventToken);
    return this.#isOfSource(snapshot) && snapshot.revision > this.state.resetFloor;
  }

  raiseResetFloor(): void {
    this.cancelSourceRepolls();
    if (this.state) this.state = { ...this.state, resetFloor: this.state.revision, confirmed: null };
  }

  cancelSourceRepolls(): void {
    for (const { timer } of this.#repolls.values()) clearTimeout(timer);
    this.#repolls.clear();
  }

  #isAcceptable(snapshot: EventSummarySnapshot): boolean {
    return isValidSummarySnapshot(snapshot, this.eventToken) && !this.#retired.has(snapshot.source_id);
  }

  #isOfSource(snapshot: EventSummarySnapshot): boolean {
    return isSummaryOfEvent(snapshot, this.eventToken) && snapshot.source_id === this.state?.source_id;
  }

  #acceptRead(snapshot: EventSummarySnapshot, requestSource: string | undefined): boolean {
    if (!this.#isAcceptable(snapshot)) return false;
    const current = this.state?.source_id;
    if (current !== undefined && current !== snapshot.source_id) {
      // A read that started before the current source was known cannot tell which source is newer.
      if (requestSource !== current) return this.#startSourceRepoll(current);
      this.#retired.add(current);
      this.state = null;
      this.switches += 1;
    }
    return this.#accept(snapshot);
  }

  #accept(snapshot: EventSummarySnapshot): boolean {
    const { source_id, revision, ready } = snapshot;
    const { resetFloor = -1, confirmed = null, revision: known = 0 } = this.state ?? {};
    if (revision < known) return false;
    this.state = { source_id, revision, resetFloor, confirmed: ready ? snapshot : confirmed };
    return true;
  }

  #startSourceRepoll(sourceId: string): false {
    if (this.#repolls.has(sourceId)) return false;
    const repoll = { afterSequence: this.#sequence };
    this.#repolls.set(sourceId, repoll);
    void this.#repoll(sourceId, repoll, 0);
    return false;
  }

  async #repoll(sourceId: string, repoll: SourceRepollEntry, attempt: number): Promise<void> {
    if (this.#settle(sourceId, repoll)) return;
    await this.requestDashboardReread();
    if (this.#settle(sourceId, repoll)) return;
    const delay = SOURCE_REPOLL_BACKOFF_MS[attempt] ?? SOURCE_REPOLL_BACKOFF_MS.at(-1);
    repoll.timer = setTimeout(() => void this.#repoll(sourceId, repoll, attempt + 1), delay);
  }

  /** Returns whether the repeated reads for the source have ended. */
  #settle(sourceId: string, repoll: SourceRepollEntry): boolean {
    if (this.#repolls.get(sourceId) !== repoll) return true;
    if (this.#lastAcceptedRead <= repoll.afterSequence && !this.#retired.has(sourceId)) return false;
    if (sourceId !== this.state?.source_id) this.#retired.add(sourceId);
    return this.#repolls.delete(sourceId);
  }
}
