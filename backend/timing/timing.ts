import type { Passing } from '../../renderer/domain/generated/records';
import { PASSING_TYPE, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { Publisher } from '../messages/publisher';
import { withCorrectedSpelling } from '../storage/eventSpelling';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { yieldToReadings } from '../yieldToReadings';
import { moveToOwner, newOwnerOf } from './ownerChanges';
import { createChipHistories, recordWearers, readingsBy } from './chipHistories';
import { addReading, reprocess, timeOf, type NewReading, type Reprocessing } from './newReadings';
import { transferDecisions } from './passingStatus';
import { Preparation } from './preparation';
import {
  RULES_VERSION_KEY,
  RULES_VERSION,
  TimingDraft,
  type AdditionalChanges,
  type TimingOutcome,
} from './timingDraft';
import { TimingNotifier } from './timingNotifier';

/** Types of readings that arrive automatically. No operator is waiting for their result. */
const AUTOMATIC_TYPES: readonly string[] = [PASSING_TYPE.LOCAL, PASSING_TYPE.CLOUD];

/** Number of readings or participants per step. Live readings are processed between the steps. */
const STEP_SIZE = 250;
const OWNERS_STEP_SIZE = 2000;

/** True until everyone has been classified with the event's new settings. */
const UNCLASSIFIED_KEY = 'undecided';

const readingsWithDoubtfulOwner = (store: EventStore): StoredPassing[] => [
  ...readingsBy(store, new Set(store.chipHistories.keys())),
  ...store.passingsOf(null).values(),
];

/**
 * Processes all readings of chips and bibs. Each reading is classified, stored, confirmed and published, in this order,
 * so that nothing leaves the backend before it is on disk.
 */
export class Timing {
  readonly preparation = new Preparation();
  readonly notifier: TimingNotifier;
  readonly #publisher: Publisher;
  #longActions = 0;
  #isClosed = false;
  /** The latest classification run of each event. The next run waits for it. */
  readonly #classifications = new WeakMap<EventStore, Promise<void>>();
  /** The last imported list. The device token identifies it. */
  #imported = { device_token: '', passings: [] as string[] };

  constructor(publisher: Publisher) {
    this.notifier = new TimingNotifier(publisher);
    this.#publisher = publisher;
  }

  /**
   * Call this before the database is closed. Participants who have not been classified by then are classified when
   * their event is opened again.
   */
  close(): void {
    this.#isClosed = true;
  }

  get isBusy(): boolean {
    return this.#longActions > 0;
  }

  /** If the reading is stored already, returns the existing passing. */
  addReading(store: EventStore, reading: NewReading): StoredPassing {
    const draft = new TimingDraft(store);
    const token = addReading(draft, reading);
    this.save(draft, { mayWait: AUTOMATIC_TYPES.includes(reading.type) });
    return store.passings.get(token) as StoredPassing;
  }

  /** Stores all readings in one transaction. */
  addLiveReadings(store: EventStore, readings: readonly NewReading[]): void {
    const draft = new TimingDraft(store);
    for (const reading of readings) addReading(draft, reading);
    this.save(draft, { mayWait: true });
  }

  /**
   * Stores the readings in chronological order. If `quietly` is true, the main window gets one empty batch and reloads
   * its pages. Otherwise, it is notified of each reading, which would keep it busy for minutes with a large file.
   */
  async importReadings(store: EventStore, readings: readonly NewReading[], quietly = false): Promise<void> {
    const ordered = readings.map((reading) => ({ reading, at: timeOf(reading) })).sort((a, b) => a.at - b.at);
    const device_token = readings[0]?.device_token ?? '';
    if (this.#imported.device_token !== device_token) this.#imported = { device_token, passings: [] };
    const { passings } = this.#imported;
    const add = (draft: TimingDraft, { reading }: (typeof ordered)[number]) =>
      void passings.push(addReading(draft, reading));
    await this.#inSteps(store, ordered, add, quietly);
    if (quietly) this.notifier.notifyImport(store);
  }

  /** Includes passings that were stored before the import. */
  importedPassings(store: EventStore, deviceToken: string): StoredPassing[] {
    const { device_token, passings } = this.#imported;
    return device_token === deviceToken ? passings.flatMap((token) => store.passings.get(token) ?? []) : [];
  }

  /** Call this before passings are deleted: see `transferDecisions`. */
  transferDecisions(store: EventStore, leaving: readonly StoredPassing[], undoesValidations = false): void {
    const draft = new TimingDraft(store);
    transferDecisions(draft, new Set(leaving), undoesValidations);
    this.save(draft);
  }

  async reprocess(store: EventStore, passings: readonly StoredPassing[], how: Reprocessing): Promise<void> {
    await this.#inSteps(store, passings, (draft, { passing_token }) => {
      const passing = draft.passing(passing_token);
      if (passing) reprocess(draft, passing, how);
    });
  }

  /**
   * Changes many records for the operator in several steps. Live readings are processed between the steps. An event
   * with a laps race is changed in a single step, because the flag depends on all changes together.
   */
  async changeEach<Item>(
    store: EventStore,
    items: readonly Item[],
    change: (draft: TimingDraft, item: Item) => void,
  ): Promise<void> {
    const hasLaps = [...store.races.values()].some(
      ({ timing_format }) => timing_format === RACE_TIMING_FORMAT.TIME_TRIAL,
    );
    await this.#inSteps(store, items, change, false, hasLaps ? items.length : STEP_SIZE);
  }

  async remove(store: EventStore, matches: (passing: StoredPassing) => boolean): Promise<void> {
    const owners = [...store.participants.keys(), null];
    const passings = owners.flatMap((token) => [...store.passingsOf(token).values()].filter(matches));
    await this.#inSteps(store, passings, (draft, { passing_token }) => draft.removePassing(passing_token));
  }

  /**
   * Stores new settings of a race, checkpoint or group, new statuses, or a new chip-to-bib table. If many participants
   * are affected, they are classified in steps, between which live readings are processed.
   */
  async saveSettings(draft: TimingDraft, further: AdditionalChanges = {}): Promise<TimingOutcome> {
    const doubtful = readingsBy(draft.store, recordWearers(draft));
    const postponed = draft.postpone();
    if (postponed.length === 0 && doubtful.length === 0) return this.save(draft, further);
    const outcome = this.save(draft, { ...further, values: { ...further.values, [UNCLASSIFIED_KEY]: true } });
    await this.#classifyAgain(draft.store, postponed, () => doubtful);
    return outcome;
  }

  /**
   * Call this when an event has been opened. Some participants may not have been classified in the last run, or the
   * rules may have changed since then.
   */
  onOpen = (store: EventStore): void => {
    // Older versions stored the names of groups exactly as they were typed or imported, so the spelling of one group
    // may differ.
    const participants = withCorrectedSpelling(store);
    if (participants.length > 0) store.save({ put: { participants }, values: { [UNCLASSIFIED_KEY]: true } });
    const isByOldRules = store.passings.size > 0 && store.value(RULES_VERSION_KEY, 0) !== RULES_VERSION;
    if (isByOldRules) this.#classifications.set(store, createChipHistories(store));
    if (store.value(UNCLASSIFIED_KEY, false) || isByOldRules)
      void this.#classifyAgain(store, [...store.participants.keys()], () =>
        readingsWithDoubtfulOwner(store),
      ).catch((error: unknown) => {
        if (!this.#isClosed) throw error;
      });
  };

  async whenClassified(store: EventStore): Promise<void> {
    await this.#classifications.get(store)?.catch(() => this.#classifyAgain(store, []));
  }

  /** Moves the `doubtful` readings to their current owners, then classifies the given participants again. */
  #classifyAgain(
    store: EventStore,
    participantTokens: readonly string[],
    doubtful: () => readonly StoredPassing[] = () => [],
  ): Promise<void> {
    const classify = async (tokens: readonly string[], readings: readonly StoredPassing[]) => {
      await this.#moveToOwners(store, readings);
      const isInLapsRace = (token: string) => {
        const race = store.races.get(store.participants.get(token)?.race_token ?? '');
        return race?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
      };
      // A laps race is classified as a whole, because its flag depends on all participants.
      const inLapsRaces = tokens.filter(isInLapsRace);
      const others = tokens.filter((token) => !isInLapsRace(token));
      const classifyWithFlags = (draft: TimingDraft, token: string) => draft.classifyAgain(token, true);
      await this.#inSteps(store, inLapsRaces, classifyWithFlags, false, inLapsRaces.length);
      await this.#inSteps(store, others, (draft, token) => draft.classifyAgain(token));
      if (this.#classifications.get(store) !== classified) return;
      store.save({ values: { [UNCLASSIFIED_KEY]: false, [RULES_VERSION_KEY]: RULES_VERSION } });
    };
    const last = this.#classifications.get(store) ?? Promise.resolve();
    const classified = last.then(
      () => classify(participantTokens, doubtful()),
      // The last run failed, for example because the disk was full. It is unknown how far it got, so everyone is
      // classified again.
      () => classify([...store.participants.keys()], readingsWithDoubtfulOwner(store)),
    );
    this.#classifications.set(store, classified);
    return classified;
  }

  /** Most readings already have the right owner. Only the others are changed. */
  async #moveToOwners(store: EventStore, readings: readonly StoredPassing[]): Promise<void> {
    const draft = new TimingDraft(store);
    const moving: StoredPassing[] = [];
    for (let from = 0; from < readings.length; from += OWNERS_STEP_SIZE) {
      const isMoving = (reading: StoredPassing) => newOwnerOf(draft, reading) !== null;
      moving.push(...readings.slice(from, from + OWNERS_STEP_SIZE).filter(isMoving));
      await yieldToReadings();
    }
    if (moving.length > 0) await this.changeEach(store, moving, moveToOwner);
  }

  /** Live readings are processed between the steps. */
  async #inSteps<Item>(
    store: EventStore,
    items: readonly Item[],
    work: (draft: TimingDraft, item: Item) => void,
    screensOnly = false,
    step = STEP_SIZE,
  ): Promise<void> {
    this.#longActions += 1;
    const removed: StoredPassing[] = [];
    try {
      for (let from = 0; from < items.length; from += step) {
        const draft = new TimingDraft(store);
        for (const item of items.slice(from, from + step)) work(draft, item);
        const outcome = draft.save();
        for (const passing of outcome.removed) removed.push(passing);
        this.notifier.notify(store, { ...outcome, removed: [] }, screensOnly);
        await yieldToReadings();
        await this.#publisher.letClientsRead();
      }
    } finally {
      this.#longActions -= 1;
      // Screens reload everything when they are notified, so they are notified only once, at the end.
      this.notifier.notifyRemoval(store, removed);
    }
  }

  /**
   * Stores a draft and everything that follows from it, then notifies the subscribers. The `liveOnly` fields are sent
   * with new passings, but not stored.
   */
  save(draft: TimingDraft, further?: AdditionalChanges, liveOnly?: Partial<Passing>): TimingOutcome {
    const outcome = draft.save(further);
    this.notifier.notify(draft.store, outcome, false, liveOnly);
    return outcome;
  }
}
