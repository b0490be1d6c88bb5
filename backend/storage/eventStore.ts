import { chipKey } from '../../renderer/domain/rules/chipKey';
import { Refusal } from '../refusals';
import { bibKey, withBib } from './bibs';
import { VALUES, type EventReader } from './eventReader';
import type { EventStatements } from './eventStatements';
import {
  emptyLists,
  keyOf,
  type EventChanges,
  type EventLists,
  type EventRecords,
  type RecordKind,
  type StoredEvent,
  type StoredParticipant,
  type StoredPassing,
} from './records';
import { ReadingIndex } from './readingIndex';
import { createTextPool } from './sharedTexts';
import { withSwitch } from './switches';
import type { FormerWearer } from './timingFacts';
import { wallClockNow } from './wallClockNow';

/** Records as they were before a change. */
export interface FormerRecords {
  event: StoredEvent;
  /** The changed and deleted participants, by token. */
  participants: ReadonlyMap<string, StoredParticipant>;
  changedTeamCups: readonly EventRecords['teamCups'][];
  deletedPassings: readonly StoredPassing[];
}

export type SaveListener = (store: EventStore, changes: EventChanges, former: FormerRecords) => void;

const NO_WEARERS: readonly FormerWearer[] = [];
const NO_PARTICIPANTS: readonly StoredParticipant[] = [];
const NO_PASSINGS: ReadonlyMap<string, StoredPassing> = new Map();

/** Records per step. */
const STEP = 250;

/** Fields whose values are the same in many passings. */
const SHARED_FIELDS = [
  'participant_token',
  'race_token',
  'checkpoint_token',
  'device_token',
  'device_name',
  'device_interface',
  'chip',
  'status',
  'type',
] as const;

/**
 * One event in memory. Its records are never changed in place. `save` writes changes to disk before they appear here,
 * so callers never see a change that could not be stored.
 */
export class EventStore {
  #event: StoredEvent;
  readonly #lists: EventLists = emptyLists();
  readonly #values = new Map<string, unknown>();
  readonly #statements: EventStatements;
  #passingsByParticipant = new Map<string | null, Map<string, StoredPassing>>();
  /** By `bibKey`. */
  #participantsByBib = new Map<string, readonly StoredParticipant[]>();
  #participantsByChip = new Map<string, StoredParticipant>();
  #referencesByChip = new Map<string, EventRecords['chipReferences']>();
  readonly #readings = new ReadingIndex();
  /**
   * In the order in which the passings were stored. Tokens of deleted passings stay until the event is opened again.
   */
  readonly #passingTokens: string[] = [];

  /** Once set, nothing can be stored through this object. */
  isDeleted = false;

  /** The number of records that are missing because they are damaged on disk. */
  unreadable = 0;

  readonly #onSave: SaveListener | undefined;

  /** The store is empty until `fill` is complete. */
  constructor(event: StoredEvent, statements: EventStatements, onSave?: SaveListener) {
    this.#event = event;
    this.#statements = statements;
    this.#onSave = onSave;
  }

  *fill(reader: EventReader): Generator<undefined, void> {
    let count = 0;
    for (const { kind, key, record } of reader.records()) {
      if (kind === VALUES) this.#values.set(key, record);
      else this.#putAll(kind as RecordKind, [record as never]);
      if (++count % STEP === 0) yield;
    }
    const shared = createTextPool();
    for (const passing of reader.passings()) {
      for (const field of SHARED_FIELDS) passing[field] = shared(passing[field]) as never;
      this.#putPassing(passing);
      if (++count % STEP === 0) yield;
    }
    this.unreadable = reader.unreadable;
  }

  /** Increases with every stored change and never decreases, not even after a restart. */
  get revision(): number {
    return this.#statements.revision;
  }

  get event(): StoredEvent {
    return this.#event;
  }
  get token(): string {
    return this.#event.event_token;
  }

  get races(): ReadonlyMap<string, EventRecords['races']> {
    return this.#lists.races;
  }
  get checkpoints(): ReadonlyMap<string, EventRecords['checkpoints']> {
    return this.#lists.checkpoints;
  }
  get segments(): ReadonlyMap<string, EventRecords['segments']> {
    return this.#lists.segments;
  }
  get groups(): ReadonlyMap<string, EventRecords['groups']> {
    return this.#lists.groups;
  }
  get ageGroups(): ReadonlyMap<string, EventRecords['ageGroups']> {
    return this.#lists.ageGroups;
  }
  get participants(): ReadonlyMap<string, StoredParticipant> {
    return this.#lists.participants;
  }
  get devices(): ReadonlyMap<string, EventRecords['devices']> {
    return this.#lists.devices;
  }
  /** A device that was detached and attached again is in both `devices` and `formerDevices`. */
  get formerDevices(): ReadonlyMap<string, EventRecords['formerDevices']> {
    return this.#lists.formerDevices;
  }
  get screens(): ReadonlyMap<string, EventRecords['screens']> {
    return this.#lists.screens;
  }
  get teamCups(): ReadonlyMap<string, EventRecords['teamCups']> {
    return this.#lists.teamCups;
  }
  get chipReferences(): ReadonlyMap<string, EventRecords['chipReferences']> {
    return this.#lists.chipReferences;
  }
  /** By `chipKey`. */
  get chipHistories(): ReadonlyMap<string, EventRecords['chipHistories']> {
    return this.#lists.chipHistories;
  }
  get pexlaActions(): ReadonlyMap<string, EventRecords['pexlaActions']> {
    return this.#lists.pexlaActions;
  }
  /** By token, oldest first. */
  get passings(): ReadonlyMap<string, StoredPassing> {
    return this.#lists.passings;
  }

  /** In the order in which they were stored. For null, returns the passings without a participant. */
  passingsOf(participantToken: string | null): ReadonlyMap<string, StoredPassing> {
    return this.#passingsByParticipant.get(participantToken) ?? NO_PASSINGS;
  }

  /**
   * Returns passings from newest to oldest. The tokens `after` and `before` are not included. Passings are only looked
   * up as the caller iterates.
   */
  *newestPassings(after: string | null = null, before: string | null = null): Generator<StoredPassing> {
    for (let index = this.#passingTokens.length - 1; index >= 0; index -= 1) {
      const token = this.#passingTokens[index] as string;
      if (after !== null && !isLater(token, after)) return;
      if (before !== null && !isLater(before, token)) continue;
      const passing = this.passings.get(token);
      if (passing) yield passing;
    }
  }

  /** "a12" also finds the bib "A12". If several bibs differ only in letter case, the bib must match exactly. */
  participantByBib(bib: string | null | undefined): StoredParticipant | undefined {
    return withBib(this.participantsWithBibLike(bib), bib);
  }

  participantsWithBibLike(bib: string | null | undefined): readonly StoredParticipant[] {
    return (bib && this.#participantsByBib.get(bibKey(bib))) || NO_PARTICIPANTS;
  }

  participantByChip(chip: string | null | undefined): StoredParticipant | undefined {
    return chip ? this.#participantsByChip.get(chipKey(chip)) : undefined;
  }

  referenceOfChip(chip: string | null | undefined): EventRecords['chipReferences'] | undefined {
    return chip ? this.#referencesByChip.get(chipKey(chip)) : undefined;
  }

  /** The wearers before the current one, oldest first. */
  formerWearersOf(chip: string): readonly FormerWearer[] {
    return this.chipHistories.get(chip)?.wearers ?? NO_WEARERS;
  }

  /** Tokens of passings, oldest first. See `readingKeys`. */
  passingsOfReading(key: string): readonly string[] {
    return this.#readings.tokensOf(key);
  }

  value<Value>(name: string, fallback: Value): Value {
    return this.#values.has(name) ? (this.#values.get(name) as Value) : fallback;
  }

  /** Whether a passing with this token can exist. New passings get greater tokens than all stored passings. */
  mayHoldPassing(token: string): boolean {
    const newest = this.#passingTokens.at(-1);
    return newest !== undefined && !isLater(token, newest);
  }

  /** The token is greater than all earlier tokens. */
  nextPassingToken(): string {
    return this.#statements.nextPassingToken();
  }

  /** Saves all changes or none. Wait for `TimingDatabase.flushed` before you report the changes to anyone. */
  save(given: EventChanges): void {
    if (this.isDeleted) throw new Refusal('EventNotFound');
    const changes = { ...given, put: this.#withSwitches(given.put) };
    const event = changes.event ? { ...this.#event, ...changes.event } : null;
    this.#statements.write(changes, event);

    const former = this.#formerRecords(changes);
    if (event) this.#event = event;
    for (const [name, value] of Object.entries(changes.values ?? {})) this.#values.set(name, value);
    for (const kind of Object.keys(changes.remove ?? {}) as RecordKind[]) {
      for (const key of changes.remove?.[kind] ?? []) this.#remove(kind, key);
    }
    for (const kind of Object.keys(changes.put ?? {}) as RecordKind[])
      this.#putAll(kind, changes.put?.[kind]);
    this.#onSave?.(this, changes, former);
  }

  #formerRecords({ put = {}, remove = {} }: EventChanges): FormerRecords {
    const participants = new Map<string, StoredParticipant>();
    const changed = (put.participants ?? []).map(({ participant_token }) => participant_token);
    for (const token of [...changed, ...(remove.participants ?? [])]) {
      const participant = this.participants.get(token);
      if (participant) participants.set(token, participant);
    }
    const changedTeamCups = (put.teamCups ?? []).flatMap(({ id }) => this.teamCups.get(id) ?? []);
    const deletedPassings = (remove.passings ?? []).flatMap((token) => this.passings.get(token) ?? []);
    return { event: this.#event, participants, changedTeamCups, deletedPassings };
  }

  /** Adds the current time to each race, checkpoint or device that is opened or closed to readings. */
  #withSwitches(put: EventChanges['put'] = {}): EventChanges['put'] {
    const now = wallClockNow();
    const { races, checkpoints, devices } = put;
    return {
      ...put,
      races: races?.map((race) => withSwitch(this.races.get(race.race_token), race, now)),
      checkpoints: checkpoints?.map((checkpoint) =>
        withSwitch(this.checkpoints.get(checkpoint.checkpoint_token), checkpoint, now),
      ),
      devices: devices?.map((device) => withSwitch(this.devices.get(device.device_token), device, now)),
    };
  }

  #putAll<Kind extends RecordKind>(kind: Kind, records: readonly EventRecords[Kind][] = []) {
    if (kind === 'passings') {
      for (const passing of records as readonly StoredPassing[]) this.#putPassing(passing);
      return;
    }
    const list: Map<string, EventRecords[Kind]> = this.#lists[kind];
    for (const record of records) {
      const key = keyOf(kind, record);
      const old = list.get(key);
      list.set(key, record);
      if (kind === 'participants') {
        if (old) this.#unindexParticipant(old as StoredParticipant);
        this.#indexParticipant(record as StoredParticipant);
      }
      if (kind === 'chipReferences') {
        if (old) this.#unindexReference(old as EventRecords['chipReferences']);
        this.#indexReference(record as EventRecords['chipReferences']);
      }
    }
  }

  #putPassing(passing: StoredPassing) {
    const token = passing.passing_token;
    const old = this.mayHoldPassing(token) ? this.passings.get(token) : undefined;
    this.#lists.passings.set(token, passing);
    if (old) {
      this.#unindexOwner(old, passing);
    } else {
      this.#passingTokens.push(token);
      this.#readings.add(passing);
    }
    this.#indexOwner(passing);
  }

  #remove(kind: RecordKind, key: string) {
    const old = this.#lists[kind].get(key);
    if (!old) return;
    this.#lists[kind].delete(key);
    if (kind === 'participants') this.#unindexParticipant(old as StoredParticipant);
    if (kind === 'passings') {
      this.#unindexOwner(old as StoredPassing);
      this.#readings.remove(old as StoredPassing);
    }
    if (kind === 'chipReferences') this.#unindexReference(old as EventRecords['chipReferences']);
  }

  #indexParticipant(participant: StoredParticipant) {
    const { bib } = participant;
    if (bib) this.#participantsByBib.set(bibKey(bib), [participant, ...this.participantsWithBibLike(bib)]);
    if (chipKey(participant.chip)) this.#participantsByChip.set(chipKey(participant.chip), participant);
  }

  #unindexParticipant(old: StoredParticipant) {
    const others = this.participantsWithBibLike(old.bib).filter((each) => each !== old);
    if (others.length > 0) this.#participantsByBib.set(bibKey(old.bib), others);
    else this.#participantsByBib.delete(bibKey(old.bib));
    const chip = chipKey(old.chip);
    if (this.#participantsByChip.get(chip) === old) this.#participantsByChip.delete(chip);
  }

  #indexReference(reference: EventRecords['chipReferences']) {
    this.#referencesByChip.set(chipKey(reference.chip_code), reference);
  }

  #unindexReference(old: EventRecords['chipReferences']) {
    const chip = chipKey(old.chip_code);
    if (this.#referencesByChip.get(chip) === old) this.#referencesByChip.delete(chip);
  }

  #indexOwner(passing: StoredPassing) {
    const passings = this.#passingsByParticipant.get(passing.participant_token);
    if (passings) passings.set(passing.passing_token, passing);
    else
      this.#passingsByParticipant.set(passing.participant_token, new Map([[passing.passing_token, passing]]));
  }

  /** A passing that stays with its participant keeps its position in their list. */
  #unindexOwner(old: StoredPassing, next?: StoredPassing) {
    if (next && next.participant_token === old.participant_token) return;
    const passings = this.#passingsByParticipant.get(old.participant_token);
    passings?.delete(old.passing_token);
    if (passings?.size === 0) this.#passingsByParticipant.delete(old.participant_token);
  }
}

/** Whether a passing token was issued later than another passing token. */
export function isLater(token: string, than: string): boolean {
  return token.length === than.length ? token > than : token.length > than.length;
}
