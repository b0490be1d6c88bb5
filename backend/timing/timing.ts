import type { Passing } from '../../renderer/domain/generated/records';
import { PASSING_TYPE, RACE_TIMING_FORMAT } from '../../renderer/domain/rules/domainConstants';
import type { Publisher } from '../messages/publisher';
import { inOtherSpelling } from '../storage/eventSpelling';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { letReadingsIn } from '../turns';
import { moveToOwner, newOwnerOf } from './changesOfOwner';
import { keepOwners, noteWearers, readingsBy } from './chipHistories';
import { addReading, reprocess, timeOf, type NewReading, type Reprocessing } from './newReadings';
import { handOnDecisions } from './passingStatus';
import { Preparation } from './preparation';
import {
  DECIDED_BY,
  RULES_VERSION,
  TimingDraft,
  type FurtherChanges,
  type TimingOutcome,
} from './timingDraft';
import { TimingNews } from './timingNews';

/** Readings that no operator has just added and looks for. */
const COME_BY_THEMSELVES: readonly string[] = [PASSING_TYPE.LOCAL, PASSING_TYPE.CLOUD];

/** Readings or participants of a long list that are worked on in one go. */
const STEP = 250;
/** Readings whose owners are looked up in one go. */
const LOOKED_AT = 2000;

/** Under this name an event remembers that new settings are stored, and not everybody was decided about yet. */
const UNDECIDED = 'undecided';

/** All readings that can have another owner than they have. */
const readingsInDoubt = (store: EventStore): StoredPassing[] => [
  ...readingsBy(store, new Set(store.chipHistories.keys())),
  ...store.passingsOf(null).values(),
];

/** The one road of all readings: decide, store, answer, publish. Nothing leaves the backend before the disk has it. */
export class Timing {
  readonly preparation = new Preparation();
  readonly news: TimingNews;
  readonly #publisher: Publisher;
  #longWorks = 0;
  #isClosed = false;
  /** The last one of each event; they wait for one another. */
  readonly #decisions = new WeakMap<EventStore, Promise<void>>();
  /** Tokens, by the device that stands for the list. */
  #imported = { device_token: '', passings: [] as string[] };

  constructor(publisher: Publisher) {
    this.news = new TimingNews(publisher);
    this.#publisher = publisher;
  }

  /** Nothing more can be stored soon. Who has not been decided about by then is when his event is opened again. */
  close(): void {
    this.#isClosed = true;
  }

  /** An import runs, or stored readings are processed again. */
  get isBusy(): boolean {
    return this.#longWorks > 0;
  }

  /** Stores a single reading and answers its passing; the one from before when it came twice. */
  addReading(store: EventStore, reading: NewReading): StoredPassing {
    const draft = new TimingDraft(store);
    const token = addReading(draft, reading);
    this.save(draft, { mayWait: COME_BY_THEMSELVES.includes(reading.type) });
    return store.passings.get(token) as StoredPassing;
  }

  /** Stores in one go what a reader or the cloud has sent together. */
  addLiveReadings(store: EventStore, readings: readonly NewReading[]): void {
    const draft = new TimingDraft(store);
    for (const reading of readings) addReading(draft, reading);
    this.save(draft, { mayWait: true });
  }

  /**
   * Stores a list in the order of time. Told as live readings, a whole file would keep the main window busy for minutes:
   * `quietly` it gets one empty batch instead, and reads its pages again.
   */
  async importReadings(store: EventStore, readings: readonly NewReading[], quietly = false): Promise<void> {
    const ordered = readings.map((reading) => ({ reading, at: timeOf(reading) })).sort((a, b) => a.at - b.at);
    const device_token = readings[0]?.device_token ?? '';
    if (this.#imported.device_token !== device_token) this.#imported = { device_token, passings: [] };
    const { passings } = this.#imported;
    const add = (draft: TimingDraft, { reading }: (typeof ordered)[number]) =>
      void passings.push(addReading(draft, reading));
    await this.#inSteps(store, ordered, add, quietly);
    if (quietly) this.news.tellImport(store);
  }

  /** What became of the readings of the list that came last, also of those that were stored before. */
  importedPassings(store: EventStore, deviceToken: string): StoredPassing[] {
    const { device_token, passings } = this.#imported;
    return device_token === deviceToken ? passings.flatMap((token) => store.passings.get(token) ?? []) : [];
  }

  /** Before passings are deleted: see `handOnDecisions`. */
  handOnDecisions(store: EventStore, leaving: readonly StoredPassing[], isValidationTakenBack = false): void {
    const draft = new TimingDraft(store);
    handOnDecisions(draft, new Set(leaving), isValidationTakenBack);
    this.save(draft);
  }

  /** Sends stored readings down the road again: see `reprocess`. */
  async reprocess(store: EventStore, passings: readonly StoredPassing[], how: Reprocessing): Promise<void> {
    await this.#inSteps(store, passings, (draft, { passing_token }) => {
      const passing = draft.passing(passing_token);
      if (passing) reprocess(draft, passing, how);
    });
  }

  /**
   * Changes many records as the operator asks. Readings pass in between, unless the event has a laps race: its flag
   * depends on all that changes together.
   */
  async changeEach<Item>(
    store: EventStore,
    items: readonly Item[],
    change: (draft: TimingDraft, item: Item) => void,
  ): Promise<void> {
    const hasLaps = [...store.races.values()].some(
      ({ timing_format }) => timing_format === RACE_TIMING_FORMAT.TIME_TRIAL,
    );
    await this.#inSteps(store, items, change, false, hasLaps ? items.length : STEP);
  }

  /** Deletes stored passings, all those of a participant together. */
  async remove(store: EventStore, isMeant: (passing: StoredPassing) => boolean): Promise<void> {
    const owners = [...store.participants.keys(), null];
    const passings = owners.flatMap((token) => [...store.passingsOf(token).values()].filter(isMeant));
    await this.#inSteps(store, passings, (draft, { passing_token }) => draft.removePassing(passing_token));
  }

  /**
   * Stores new settings of a race, checkpoint or group, or a new chip-to-bib table. Where they concern thousands, readings
   * pass in between.
   */
  async saveSettings(draft: TimingDraft, further: FurtherChanges = {}): Promise<TimingOutcome> {
    const doubtful = readingsBy(draft.store, noteWearers(draft));
    const postponed = draft.postpone();
    if (postponed.length === 0 && doubtful.length === 0) return this.save(draft, further);
    const outcome = this.save(draft, { ...further, values: { ...further.values, [UNDECIDED]: true } });
    await this.#decideAgain(draft.store, postponed, () => doubtful);
    return outcome;
  }

  /**
   * Call it when an event was opened: the last run may have ended before everybody was decided about, or the rules have
   * changed since.
   */
  onOpen = (store: EventStore): void => {
    // Older versions stored groups as lists and forms wrote them.
    const participants = inOtherSpelling(store);
    if (participants.length > 0) store.save({ put: { participants }, values: { [UNDECIDED]: true } });
    const isByOldRules = store.passings.size > 0 && store.value(DECIDED_BY, 0) !== RULES_VERSION;
    if (isByOldRules) this.#decisions.set(store, keepOwners(store));
    if (store.value(UNDECIDED, false) || isByOldRules)
      void this.#decideAgain(store, [...store.participants.keys()], () => readingsInDoubt(store)).catch(
        (error: unknown) => {
          if (!this.#isClosed) throw error;
        },
      );
  };

  /** Resolves when everybody has been decided about by the present settings. */
  async decided(store: EventStore): Promise<void> {
    await this.#decisions.get(store)?.catch(() => this.#decideAgain(store, []));
  }

  /** With the readings that may have another owner now. */
  #decideAgain(
    store: EventStore,
    participantTokens: readonly string[],
    doubtful: () => readonly StoredPassing[] = () => [],
  ): Promise<void> {
    const decide = async (tokens: readonly string[], readings: readonly StoredPassing[]) => {
      await this.#moveToOwners(store, readings);
      const isLapper = (token: string) => {
        const race = store.races.get(store.participants.get(token)?.race_token ?? '');
        return race?.timing_format === RACE_TIMING_FORMAT.TIME_TRIAL;
      };
      // A laps race is decided as a whole: its flag depends on everybody.
      const lappers = tokens.filter(isLapper);
      const others = tokens.filter((token) => !isLapper(token));
      const decideLapper = (draft: TimingDraft, token: string) => draft.classifyAgain(token, true);
      await this.#inSteps(store, lappers, decideLapper, false, lappers.length);
      await this.#inSteps(store, others, (draft, token) => draft.classifyAgain(token));
      if (this.#decisions.get(store) !== decided) return;
      store.save({ values: { [UNDECIDED]: false, [DECIDED_BY]: RULES_VERSION } });
    };
    const last = this.#decisions.get(store) ?? Promise.resolve();
    const decided = last.then(
      () => decide(participantTokens, doubtful()),
      // The disk was full, and nobody knows how far it came.
      () => decide([...store.participants.keys()], readingsInDoubt(store)),
    );
    this.#decisions.set(store, decided);
    return decided;
  }

  /** Most are where they belong, and are only looked at. */
  async #moveToOwners(store: EventStore, readings: readonly StoredPassing[]): Promise<void> {
    const draft = new TimingDraft(store);
    const moving: StoredPassing[] = [];
    for (let from = 0; from < readings.length; from += LOOKED_AT) {
      const isMoving = (reading: StoredPassing) => newOwnerOf(draft, reading) !== null;
      moving.push(...readings.slice(from, from + LOOKED_AT).filter(isMoving));
      await letReadingsIn();
    }
    if (moving.length > 0) await this.changeEach(store, moving, moveToOwner);
  }

  /** Works through a list. Where it is long, live readings pass in between. */
  async #inSteps<Item>(
    store: EventStore,
    items: readonly Item[],
    work: (draft: TimingDraft, item: Item) => void,
    screensOnly = false,
    step = STEP,
  ): Promise<void> {
    this.#longWorks += 1;
    const removed: StoredPassing[] = [];
    try {
      for (let from = 0; from < items.length; from += step) {
        const draft = new TimingDraft(store);
        for (const item of items.slice(from, from + step)) work(draft, item);
        const outcome = draft.save();
        for (const passing of outcome.removed) removed.push(passing);
        this.news.tell(store, { ...outcome, removed: [] }, screensOnly);
        await letReadingsIn();
        await this.#publisher.letClientsRead();
      }
    } finally {
      this.#longWorks -= 1;
      // Screens read everything again when they hear of it.
      this.news.tellRemoval(store, removed);
    }
  }

  /**
   * Stores a draft with all that follows from it, then tells the subscribers. New passings are told with what is
   * `liveOnly`, and not stored with it.
   */
  save(draft: TimingDraft, further?: FurtherChanges, liveOnly?: Partial<Passing>): TimingOutcome {
    const outcome = draft.save(further);
    this.news.tell(draft.store, outcome, false, liveOnly);
    return outcome;
  }
}
