/*
 * Holds an event's records in memory, loaded in the constructor and then updated from the keys of
 * changed records. Both paths store through #put and #putPassing, which also keep the derived data
 * in step: the summary counts for passings, and the lists by race for passings and participants.
 * These need the old record beside the new one, so a record must not be set in the maps directly.
 * The races that an update returns tell the caller which race models have new input.
 */
import type Database from 'better-sqlite3';
import { isValidPassingStatus } from '../../renderer/domain/rules/statuses';
import { EventReader, VALUES } from '../storage/eventReader';
import { type EventRecords, type StoredEvent, type StoredPassing } from '../storage/records';
import { createTextPool } from '../storage/sharedTexts';
import type { ChangedRecords } from './changedRecords';
import { ListsByRace } from './listsByRace';
import { SummaryCounts } from './summaryCounts';

/**
 * #copyOf fills exactly these fields, so a read model that needs another one requires a change in
 * both places.
 */
export type CopiedPassing = Pick<
  StoredPassing,
  | 'passing_token'
  | 'participant_token'
  | 'race_token'
  | 'checkpoint_token'
  | 'timestamp'
  | 'status'
  | 'type'
  | 'device_token'
  | 'device_name'
  | 'device_interface'
  | 'lap_id'
  | 'lap_no'
  | 'virtual_lap'
  | 'closes_lap'
  | 'tt_initial_section'
  | 'sector_seq'
>;

type CopiedRecords = Pick<
  EventRecords,
  'races' | 'checkpoints' | 'segments' | 'groups' | 'participants' | 'devices' | 'teamCups'
>;
type CopiedKind = keyof CopiedRecords;

/** A copy of an event's records for the read models. They run in their own thread, so that they do not delay timing. */
export class EventCopy {
  event: StoredEvent;
  readonly races = new Map<string, EventRecords['races']>();
  readonly checkpoints = new Map<string, EventRecords['checkpoints']>();
  readonly segments = new Map<string, EventRecords['segments']>();
  readonly groups = new Map<string, EventRecords['groups']>();
  readonly participants = new Map<string, EventRecords['participants']>();
  readonly devices = new Map<string, EventRecords['devices']>();
  readonly teamCups = new Map<string, EventRecords['teamCups']>();
  readonly passings = new Map<string, CopiedPassing>();
  readonly summary = new SummaryCounts();
  /**
   * Field initializers run from top to bottom, so the maps must stay above the lists that are
   * built on them.
   */
  readonly participantsByRace = new ListsByRace(this.participants);
  /**
   * A passing without a valid status stays in the map and in the summary but is in no race's list.
   * When a status changes from valid to invalid, the race still counts as changed, because its
   * list loses an entry.
   */
  readonly passingsByRace = new ListsByRace(this.passings, ({ status }) => isValidPassingStatus(status));
  resetGeneration = 0;
  /** Increases only when a copied record changes. The revision also increases after other changes. */
  version = 0;
  readonly #reader: EventReader;
  readonly #lists: { [Kind in CopiedKind]: Map<string, CopiedRecords[Kind]> };
  readonly #shared = createTextPool();

  constructor(
    private readonly database: Database.Database,
    readonly token: string,
    public revision: number,
  ) {
    this.#reader = new EventReader(database, token);
    this.event = this.#reader.event();
    const { races, checkpoints, segments, groups, participants, devices, teamCups } = this;
    this.#lists = { races, checkpoints, segments, groups, participants, devices, teamCups };
    // Both loops read in one transaction, so that a write from another connection cannot fall
    // between records and passings.
    this.database.transaction(() => {
      for (const { kind, key, record } of this.#reader.records()) this.#put(kind, key, record);
      for (const passing of this.#reader.passings()) this.#putPassing(passing);
    })();
  }

  /** Returns the races whose participants or valid passings have changed. */
  update({ revision, hasSettings, keys }: ChangedRecords): Set<string> {
    const changed = new Set<string>();
    this.database.transaction(() => {
      if (hasSettings) this.event = this.#reader.event();
      for (const [kind, tokens] of keys) {
        for (const token of tokens) {
          // A participant who moves from one race to another affects both, and the set keeps each
          // race once however many records name it.
          for (const race of this.#put(kind, token, this.#reader.record(kind, token))) changed.add(race);
        }
      }
    })();
    this.revision = revision;
    // The settings are tested separately because they have no entry in #lists. A batch of 50
    // passings raises the version by 1, not by 50.
    if (hasSettings || [...keys.keys()].some((kind) => kind === 'passings' || kind in this.#lists))
      this.version += 1;
    return changed;
  }

  /** Stores a record, or removes it if `record` is missing. Returns the affected races. */
  #put(kind: string, key: string, record: unknown): readonly string[] {
    if (kind === 'passings') {
      return record ? this.#putPassing(record as StoredPassing) : this.#removePassing(key);
    }
    // This comes before the look-up, which returns early for kinds without a list. A removed value
    // sets the generation back to 0.
    if (kind === VALUES && key === 'reset_generation') this.resetGeneration = Number(record ?? 0);
    const list = this.#lists[kind as CopiedKind] as Map<string, unknown> | undefined;
    if (!list) return [];
    const old = list.get(key);
    if (record) list.set(key, record);
    else list.delete(key);
    // Changed races, checkpoints, groups and segments name no race here. EventModel notices them
    // itself by comparing the records.
    return kind === 'participants' ? this.participantsByRace.update(old as never, record as never) : [];
  }

  #putPassing(passing: StoredPassing): readonly string[] {
    const copy = this.#copyOf(passing);
    // The old copy must be read before the map is overwritten, or the summary and the lists would
    // get the new passing as both old and new.
    const old = this.passings.get(copy.passing_token);
    this.passings.set(copy.passing_token, copy);
    this.summary.replace(old, copy);
    return this.passingsByRace.update(old, copy);
  }

  #removePassing(token: string): readonly string[] {
    const old = this.passings.get(token);
    this.passings.delete(token);
    this.summary.replace(old, undefined);
    return this.passingsByRace.update(old, undefined);
  }

  /**
   * Texts that many passings can share go through the pool. The passing token does not, because it
   * is the map's key and differs for each passing.
   */
  #copyOf(passing: StoredPassing): CopiedPassing {
    return {
      passing_token: passing.passing_token,
      participant_token: this.#shared(passing.participant_token),
      race_token: this.#shared(passing.race_token),
      checkpoint_token: this.#shared(passing.checkpoint_token),
      timestamp: passing.timestamp,
      status: this.#shared(passing.status),
      type: this.#shared(passing.type),
      device_token: this.#shared(passing.device_token),
      device_name: this.#shared(passing.device_name),
      device_interface: this.#shared(passing.device_interface),
      lap_id: passing.lap_id,
      lap_no: passing.lap_no,
      virtual_lap: passing.virtual_lap,
      closes_lap: passing.closes_lap,
      tt_initial_section: passing.tt_initial_section,
      sector_seq: passing.sector_seq,
    };
  }
}
