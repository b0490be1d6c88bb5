/*
 * Stores the latest screens of each event in two tables: a head row with owner and version, and
 * one row per screen with its encrypted record and its view payload. Records and payloads arrive
 * separately, through store and storeView, and both raise the version of the head in the same
 * transaction as their change. A reader can therefore compare versions to notice new data.
 */
import type { EventScreen } from '../../renderer/domain/generated/records';
import type { CloudDatabase } from '../cloudDatabase';
import type { CloudKeys } from '../cloudKeys';

/**
 * Screen rows depend on their head row: it has to exist before they are inserted, and deleting it
 * deletes them too. That cascade requires foreign key enforcement on the connection.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS screen_snapshots (
    event_token TEXT PRIMARY KEY,
    company_api_token TEXT NOT NULL,
    version INTEGER NOT NULL,
    updated_at TEXT NOT NULL
  ) STRICT;
  CREATE TABLE IF NOT EXISTS screens (
    event_token TEXT NOT NULL REFERENCES screen_snapshots ON DELETE CASCADE,
    screen_token TEXT NOT NULL,
    sealed_record TEXT NOT NULL,
    payload TEXT,
    PRIMARY KEY (event_token, screen_token)
  ) STRICT;
`;

export interface SentScreen {
  screen_token: string;
  /** JSON text. */
  record: string;
}

interface SnapshotHead {
  event_token: string;
  company_api_token: string;
  version: number;
  updated_at: string;
}

/** The records contain access codes, so they are encrypted. */
export class ScreenSnapshots {
  constructor(
    private readonly database: CloudDatabase,
    private readonly keys: CloudKeys,
  ) {
    database.exec(TABLES);
  }

  headOf(eventToken: string): SnapshotHead | undefined {
    return this.database.prepare('SELECT * FROM screen_snapshots WHERE event_token = ?').get(eventToken) as
      SnapshotHead | undefined;
  }

  /**
   * Sorted by first insertion. An updated screen keeps its rowid, so sending the same screens in
   * another order does not reorder them.
   */
  screensOf(eventToken: string): EventScreen[] {
    const records = this.database
      .prepare('SELECT sealed_record FROM screens WHERE event_token = ? ORDER BY rowid')
      .pluck()
      .all(eventToken) as string[];
    return records.map((sealed) => JSON.parse(this.keys.unseal(sealed)) as EventScreen);
  }

  payloadOf(eventToken: string, screenToken: string): string | null {
    return this.database
      .prepare('SELECT payload FROM screens WHERE event_token = ? AND screen_token = ?')
      .pluck()
      .get(eventToken, screenToken) as string | null;
  }

  /**
   * Replaces the set of screens but keeps the payloads of those that remain. If A and B are stored
   * at version 4 and B and C are sent, A is deleted, B gets its new record and keeps its payload,
   * C starts with a NULL payload, and the version becomes 5. An empty list deletes all screens and
   * keeps the head.
   */
  store(company: string, eventToken: string, screens: readonly SentScreen[]): void {
    // On conflict the company is left alone, so the first owner stays recorded.
    const putHead = this.database.prepare(
      `INSERT INTO screen_snapshots VALUES (?, ?, 1, ?)
       ON CONFLICT (event_token) DO UPDATE SET version = version + 1, updated_at = excluded.updated_at`,
    );
    // The tokens travel as one JSON array, so the statement needs a single parameter for any
    // number of screens.
    const keepOnly = this.database.prepare(
      'DELETE FROM screens WHERE event_token = ? AND screen_token NOT IN (SELECT value FROM json_each(?))',
    );
    const put = this.database.prepare(
      `INSERT INTO screens VALUES (?, ?, ?, NULL) ON CONFLICT (event_token, screen_token)
       DO UPDATE SET sealed_record = excluded.sealed_record`,
    );
    this.database.transaction(() => {
      putHead.run(eventToken, company, new Date().toISOString());
      keepOnly.run(eventToken, JSON.stringify(screens.map(({ screen_token }) => screen_token)));
      for (const { screen_token, record } of screens) {
        put.run(eventToken, screen_token, this.keys.seal(record));
      }
    })();
  }

  /**
   * Returns false if the event has no such screen. SQLite counts matched rows even when the value
   * stays the same, so clearing an empty view with null still returns true.
   */
  storeView(eventToken: string, screenToken: string, payload: string | null): boolean {
    const put = this.database.prepare(
      'UPDATE screens SET payload = ? WHERE event_token = ? AND screen_token = ?',
    );
    const note = this.database.prepare(
      'UPDATE screen_snapshots SET version = version + 1, updated_at = ? WHERE event_token = ?',
    );
    return this.database.transaction(() => {
      note.run(new Date().toISOString(), eventToken);
      return put.run(payload, eventToken, screenToken).changes > 0;
    })();
  }

  /**
   * The screen rows go with the head, through the cascade.
   */
  remove(eventToken: string): void {
    this.database.prepare('DELETE FROM screen_snapshots WHERE event_token = ?').run(eventToken);
  }
}
