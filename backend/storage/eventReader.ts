import type Database from 'better-sqlite3';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { withWinnerWord } from './formerFlags';
import {
  RECORD_KEYS,
  type RecordKind,
  type StoredEvent,
  type StoredPassing,
  type StoredRace,
} from './records';

interface KeptRecord {
  kind: string;
  key: string;
  record: unknown;
}

/** The kind under which an event's small values are stored in the table of records. */
export const VALUES = 'values';

const CHIP = 'chip ';

/**
 * Chip histories are stored as values, because versions up to 1.1.8 ignore unknown values, but report an unknown list
 * as damaged data.
 */
export const placeOnDisk = (kind: string, key: string): [kind: string, key: string] =>
  kind === 'chipHistories' ? [VALUES, CHIP + key] : [kind, key];

const placeInMemory = (kind: string, key: string): [kind: string, key: string] =>
  kind === VALUES && key.startsWith(CHIP) ? ['chipHistories', key.slice(CHIP.length)] : [kind, key];

/** Damaged records are skipped and stay in the file. */
export class EventReader {
  /** The minimum number of skipped records. */
  unreadable = 0;
  readonly #database: Database.Database;
  readonly #eventToken: string;
  readonly #eventId: number;
  readonly #record: Database.Statement;
  readonly #passing: Database.Statement;

  constructor(database: Database.Database, eventToken: string) {
    const id = database.prepare('SELECT id FROM events WHERE event_token = ?').pluck().get(eventToken);
    if (id === undefined) throw new Error('EventNotFound');
    this.#database = database;
    this.#eventToken = eventToken;
    this.#eventId = id as number;
    this.#record = database
      .prepare('SELECT record FROM records WHERE event_token = ? AND kind = ? AND key = ?')
      .pluck();
    this.#passing = database
      .prepare('SELECT record FROM passings WHERE event_id = ? AND passing_token = ?')
      .pluck();
  }

  event(): StoredEvent {
    const record = this.#database
      .prepare('SELECT record FROM events WHERE id = ?')
      .pluck()
      .get(this.#eventId);
    return JSON.parse(record as string) as StoredEvent;
  }

  /** Returns all records except passings, in the order in which they were first stored. */
  *records(): Generator<KeptRecord> {
    // Sorts only the ids, not the whole records, before it returns the first row.
    const rows = this.#database
      .prepare(
        `SELECT kind, key, record FROM records WHERE id IN (SELECT id FROM records WHERE event_token = ?)
         ORDER BY id`,
      )
      .raw()
      .iterate(this.#eventToken) as Iterable<[string, string, string]>;
    for (const [kindOnDisk, keyOnDisk, text] of rows) {
      const [kind, key] = placeInMemory(kindOnDisk, keyOnDisk);
      const record = parsed(text);
      const keyField = RECORD_KEYS[kind as RecordKind];
      const isSound = kind === VALUES ? record !== undefined : isRecordOf(record, keyField, key);
      if (isSound)
        yield { kind, key, record: kind === 'races' ? withWinnerWord(record as StoredRace) : record };
      else this.unreadable += 1;
    }
  }

  /** In the same order as `passings`, including the tokens of damaged passings. */
  passingTokens(): string[] {
    const tokens = this.#database
      .prepare('SELECT passing_token FROM passings WHERE event_id = ? ORDER BY passing_token')
      .pluck()
      .all(this.#eventId);
    return tokens.map(String);
  }

  /** Oldest first. */
  *passings(): Generator<StoredPassing> {
    const rows = this.#database
      .prepare('SELECT passing_token, record FROM passings WHERE event_id = ? ORDER BY passing_token')
      .raw()
      .iterate(this.#eventId) as Iterable<[number, string]>;
    for (const [token, text] of rows) {
      const passing = parsed(text);
      const isSound =
        isRecordOf(passing, 'passing_token', String(token)) && wallClockMillis(passing.timestamp) !== null;
      if (isSound) yield passing as unknown as StoredPassing;
      else this.unreadable += 1;
    }
  }

  record(kind: string, key: string): unknown {
    const text =
      kind === 'passings'
        ? this.#passing.get(this.#eventId, Number(key))
        : this.#record.get(this.#eventToken, ...placeOnDisk(kind, key));
    return text === undefined ? undefined : JSON.parse(text as string);
  }
}

export function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

function isRecordOf(record: unknown, keyField: string, key: string): record is Record<string, unknown> {
  return typeof record === 'object' && (record as Record<string, unknown> | null)?.[keyField] === key;
}
