import { isSummaryOfEvent, isValidSummarySnapshot, type EventSummarySnapshot } from './snapshots';

const SOURCE_REPOLL_BACKOFF_MS = [1000, 2000, 4000, 8000, 15_000, 30_000];

export interface EventSummarySourceState {
  source_id: string;
  revision: number;
  /** The revision at the last reset: what is not above it may be from before. */
  resetFloor: number;
  /** The last ready snapshot. */
  confirmed: EventSummarySnapshot | null;
}

interface SourceRepoll {
  /** Only a read that leaves after this one can decide about the source. */
  afterSequence: number;
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * Which snapshots of the event's counters to believe. Answers of an old and a new source can arrive interleaved, and
 * only the dashboard's full read may replace a source: another one that shows up elsewhere makes it read again.
 */
export class SummarySources {
  state: EventSummarySourceState | null = null;
  /** How often a source was replaced. */
  switches = 0;
  /** Makes a full read, and resolves when it has ended. */
  reread: () => Promise<unknown> = () => Promise.resolve();
  readonly #retired = new Set<string>();
  readonly #repolls = new Map<string, SourceRepoll>();
  #sequence = 0;
  #lastAcceptedRead = 0;

  constructor(readonly eventToken: string) {}

  /** A snapshot of a compact state or of a message. Answers whether it was accepted. */
  offer(snapshot: EventSummarySnapshot | null | undefined): boolean {
    if (!snapshot || !this.#isAcceptable(snapshot)) return false;
    if (this.state && this.state.source_id !== snapshot.source_id)
      return this.#refuseAndRepoll(snapshot.source_id);
    return snapshot.revision > (this.state?.resetFloor ?? -1) && this.#accept(snapshot);
  }

  /** A full read leaves. The answered function takes its snapshot, and tells whether the rest of it may be shown. */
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
  vouchesFor(snapshot: EventSummarySnapshot | null | undefined): boolean {
    if (!snapshot) return true;
    if (!this.state) return isSummaryOfEvent(snapshot, this.eventToken);
    return this.#isOfSource(snapshot) && snapshot.revision > this.state.resetFloor;
  }

  raiseResetFloor(): void {
    this.cancelRepolls();
    if (this.state) this.state = { ...this.state, resetFloor: this.state.revision, confirmed: null };
  }

  cancelRepolls(): void {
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
      // A read from before the present source cannot tell which of the two is the newer.
      if (requestSource !== current) return this.#refuseAndRepoll(current);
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

  #refuseAndRepoll(sourceId: string): false {
    if (this.#repolls.has(sourceId)) return false;
    const repoll = { afterSequence: this.#sequence };
    this.#repolls.set(sourceId, repoll);
    void this.#repoll(sourceId, repoll, 0);
    return false;
  }

  async #repoll(sourceId: string, repoll: SourceRepoll, attempt: number): Promise<void> {
    if (this.#settle(sourceId, repoll)) return;
    await this.reread();
    if (this.#settle(sourceId, repoll)) return;
    const delay = SOURCE_REPOLL_BACKOFF_MS[attempt] ?? SOURCE_REPOLL_BACKOFF_MS.at(-1);
    repoll.timer = setTimeout(() => void this.#repoll(sourceId, repoll, attempt + 1), delay);
  }

  /** Ends a repoll once a read has decided about its source. Answers whether it is over. */
  #settle(sourceId: string, repoll: SourceRepoll): boolean {
    if (this.#repolls.get(sourceId) !== repoll) return true;
    if (this.#lastAcceptedRead <= repoll.afterSequence && !this.#retired.has(sourceId)) return false;
    if (sourceId !== this.state?.source_id) this.#retired.add(sourceId);
    return this.#repolls.delete(sourceId);
  }
}
