/*
 * Merges full reads, compact states and live messages about one event into a single observable set
 * of figures. SummarySources judges the snapshots of the counters, and its verdict also decides
 * whether the race states that came with them are used. Without snapshots, the session keeps its
 * own counters from the last full read and the live passings. Changes go out through #show, which
 * adds the current source state. Call attach before relying on repeated reads, and beginRead
 * before the request is sent.
 */
import type { Passing, Race } from '../../domain/generated/records';
import type { CheckpointProgressGroup } from '../../domain/results/checkpointProgress';
import type { RaceProgressRow } from '../../domain/results/raceProgress';
import {
  adjustPassingsSummary,
  classifyPassing,
  copyPassingsSummary,
  type EventPassingsSummary,
} from '../../domain/rules/passingClassification';
import { normalizePage, readModelStatusOf } from '../../domain/contracts/readModels';
import { ObservableStore } from '../../domain/stores/storeProtocol';
import {
  pickNewerRaceSnapshot,
  usableRaceDashboardState,
  type RaceDashboardState,
} from '../race-dashboard/raceDashboardModel';
import {
  acceptProgressSnapshot,
  type EventSummarySnapshot,
  type ParticipantProgressSnapshot,
  type SummaryDevice,
} from './snapshots';
import { SummarySources, type EventSummarySourceState } from './SummarySources';

export interface EventDashboardData {
  event_summary?: Partial<EventPassingsSummary>;
  event_summary_snapshot?: EventSummarySnapshot;
  event_summary_devices?: SummaryDevice[];
  races?: Race[];
  race_progress_rows?: RaceProgressRow[];
  split_checkpoint_groups?: CheckpointProgressGroup[];
}

export interface EventRaceState extends RaceDashboardState {
  event_token?: string;
  race_token?: string;
  event_summary_snapshot?: EventSummarySnapshot;
}

interface EventDashboardCompactState {
  source?: string;
  states?: EventRaceState[];
  event_summary_snapshot?: EventSummarySnapshot;
  participant_progress_snapshot?: ParticipantProgressSnapshot;
}

export interface EventDashboardFigures {
  payload: EventDashboardData | null;
  summarySource: EventSummarySourceState | null;
  /**
   * Compared with the counter in SummarySources to notice that the source has been replaced since
   * the last write.
   */
  sourceSwitches: number;
  /** The counters of the last full read, plus the live passings since then. Used only if there are no snapshots. */
  ownSummary: EventPassingsSummary | null;
  progress: ParticipantProgressSnapshot | null;
  raceStates: ReadonlyMap<string, RaceDashboardState>;
  /** Null unless the data comes from the cloud's read model. */
  readModelStatus: string | null;
}

/**
 * The source fields are absent because they outlive a reset: #show fills them in from
 * SummarySources.
 */
const NOTHING_KNOWN = {
  payload: null,
  ownSummary: null,
  progress: null,
  raceStates: new Map(),
  readModelStatus: null,
};

/** Combines all data that the event dashboard receives, and rejects outdated data. */
export class EventDashboardSession extends ObservableStore<EventDashboardFigures> {
  readonly #sources: SummarySources;
  /**
   * Tokens of the live passings already counted, so that a repeated message does not raise the
   * counters again.
   */
  readonly #countedTokens = new Set<unknown>();
  #resetCount: number | undefined;
  /**
   * A read compares this number at its start and end to learn whether live passings arrived in
   * between.
   */
  #liveBatches = 0;

  /** `usesSnapshots` is true only on the desktop, because only the local backend sends snapshots. */
  constructor(
    readonly eventToken: string,
    readonly usesSnapshots: boolean,
  ) {
    super('EventDashboardSession', { ...NOTHING_KNOWN, summarySource: null, sourceSwitches: 0 });
    this.#sources = new SummarySources(eventToken);
  }

  /** `resetCount` is the number of race resets so far. Returns the cleanup function. */
  attach(resetCount: number, requestDashboardReread: () => Promise<unknown>): () => void {
    // The first call has no earlier count to compare with and so is never a reset. Calling with 0
    // and then with 1 is one.
    const wasReset = resetCount !== (this.#resetCount ?? resetCount);
    this.#resetCount = resetCount;
    this.#sources.requestDashboardReread = requestDashboardReread;
    if (wasReset) {
      // The floor must be raised before #show, which publishes the source state together with the
      // cleared figures.
      this.#sources.raiseResetFloor();
      this.#countedTokens.clear();
      this.#show(NOTHING_KNOWN);
    }
    return () => this.#sources.cancelSourceRepolls();
  }

  /** Call this when a full read starts, and call the returned function with the response. */
  beginRead(): (answer: unknown) => void {
    // Both values are captured now, because the answer is judged by what was known when the
    // request started.
    const ingestSnapshot = this.#sources.beginRead();
    const batchesBefore = this.#liveBatches;
    return (answer) => {
      const payload = normalizePage<EventDashboardData>(answer);
      const snapshot = this.usesSnapshots ? payload?.event_summary_snapshot : undefined;
      if (!payload) return;
      // A rejected or older snapshot leaves the payload alone, but #show still runs, since judging
      // it may have changed the source state. Once a source is known, an answer without a snapshot
      // is ignored.
      if (snapshot)
        this.#show(ingestSnapshot(snapshot) && !this.#isOlderThanShown(snapshot) ? { payload } : {});
      else if (!this.#sources.state) this.#ingestUnversioned(payload, batchesBefore === this.#liveBatches);
    };
  }

  ingestCompactState(answer: unknown): void {
    const compact = normalizePage<EventDashboardCompactState>(answer);
    if (!compact) return;
    const { event_summary_snapshot: snapshot, participant_progress_snapshot, source, states = [] } = compact;
    // A compact state can advance a known source but does not establish the first one. Acceptance
    // comes before the trust check, which uses the resulting source.
    if (this.#sources.state) this.#sources.acceptSummarySnapshot(snapshot);
    const isTrusted = !this.usesSnapshots || this.#sources.trusts(snapshot);
    this.#show({
      progress: acceptProgressSnapshot(
        this.getSnapshot().progress,
        participant_progress_snapshot,
        this.eventToken,
      ),
      raceStates: this.#withStates(isTrusted ? states : []),
      readModelStatus: isTrusted && source === 'cloud-read-model' ? readModelStatusOf(compact) : null,
    });
  }

  ingestLiveState(state: EventRaceState): void {
    const { event_summary_snapshot: snapshot } = state;
    // Unlike a compact state, a live state may establish the first source.
    this.#sources.acceptSummarySnapshot(snapshot);
    this.#show({ raceStates: this.#withStates(this.#sources.trusts(snapshot) ? [state] : []) });
  }

  ingestLiveDashboardPassings(passings: readonly Passing[]): void {
    // This must come before the early return and the counting, so that a running read notices the
    // batch in either case.
    this.#liveBatches += 1;
    if (this.#sources.state) return;
    // The copy keeps the published summary unchanged while the new passings are added.
    const ownSummary = copyPassingsSummary(this.getSnapshot().ownSummary ?? {});
    for (const passing of passings) {
      if (!this.#countedTokens.has(passing.passing_token))
        adjustPassingsSummary(ownSummary, classifyPassing(passing), 1);
      this.#countedTokens.add(passing.passing_token);
    }
    this.#show({ ownSummary });
  }

  /** Handles a response without a snapshot. Passings that arrived during the request may be missing from it. */
  #ingestUnversioned(payload: EventDashboardData, wasQuiet: boolean): void {
    const shown = this.getSnapshot();
    const summary = copyPassingsSummary(payload.event_summary ?? {});
    // If live passings arrived during the request and 6 are shown, an answer with 5 is behind and
    // the 6 stay. In a quiet period the answer wins even if it is lower, for example after
    // deletions.
    const isBehind = !wasQuiet && summary.totalPassings < (shown.ownSummary?.totalPassings ?? 0);
    this.#show({
      payload: wasQuiet ? payload : (shown.payload ?? payload),
      ownSummary: isBehind ? shown.ownSummary : summary,
    });
  }

  #isOlderThanShown({ source_id, revision }: EventSummarySnapshot): boolean {
    const shown = this.getSnapshot().payload?.event_summary_snapshot;
    // Revisions are comparable only within one source, so a snapshot from another source never
    // counts as older here.
    return shown?.source_id === source_id && revision < shown.revision;
  }

  #withStates(states: readonly EventRaceState[]): EventDashboardFigures['raceStates'] {
    // A new map is built, so the one already published does not change. States without a race
    // token or not usable are skipped, and for the rest the newer of the two versions is kept.
    const raceStates = new Map(this.getSnapshot().raceStates);
    for (const { race_token, ...state } of states) {
      if (!race_token || !usableRaceDashboardState(state)) continue;
      raceStates.set(race_token, pickNewerRaceSnapshot(state, raceStates.get(race_token) ?? null)!);
    }
    return raceStates;
  }

  #show(changes: Partial<EventDashboardFigures>): void {
    const { state: summarySource, switches: sourceSwitches } = this.#sources;
    const hasSwitched = sourceSwitches !== this.getSnapshot().sourceSwitches;
    // The empty map comes last on purpose. After a switch of source it overrides even race states
    // passed in with the same change, because versions from different sources must not be mixed.
    this.write({ ...changes, summarySource, sourceSwitches, ...(hasSwitched && { raceStates: new Map() }) });
  }
}
