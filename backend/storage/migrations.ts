import type Database from 'better-sqlite3';

/**
 * One entry per version of the database, oldest first; a released entry is never changed.
 * Records are JSON text under their key: the whole event is read into memory when it is opened, so SQL only has to
 * find an event's records and replace one. A new field of a record needs no migration.
 */
const MIGRATIONS = [
  `
  CREATE TABLE events (
    event_token TEXT PRIMARY KEY,
    revision INTEGER NOT NULL DEFAULT 0,
    record TEXT NOT NULL
  );
  CREATE TABLE records (
    id INTEGER PRIMARY KEY,
    event_token TEXT NOT NULL,
    kind TEXT NOT NULL,
    key TEXT NOT NULL,
    record TEXT NOT NULL,
    UNIQUE (event_token, kind, key)
  );
  -- AUTOINCREMENT: a token is never given twice, not even after the newest passing was deleted.
  CREATE TABLE passings (
    passing_token INTEGER PRIMARY KEY AUTOINCREMENT,
    event_token TEXT NOT NULL,
    record TEXT NOT NULL
  );
  CREATE INDEX passings_by_event ON passings (event_token);
  -- Sixteen digits from the first token on: they sort alike as numbers and as text.
  INSERT INTO sqlite_sequence (name, seq) VALUES ('passings', 1000000000000000);
  CREATE TABLE company_records (
    company_api_token TEXT NOT NULL,
    kind TEXT NOT NULL,
    key TEXT NOT NULL,
    record TEXT NOT NULL,
    PRIMARY KEY (company_api_token, kind, key)
  );
  `,
];

export function migrate(database: Database.Database): void {
  const version = Number(database.pragma('user_version', { simple: true }));
  if (version > MIGRATIONS.length) {
    throw new Error(`The event data was written by a newer version (${version}) of the application.`);
  }
  for (let next = version; next < MIGRATIONS.length; next += 1) {
    database.transaction(() => {
      database.exec(MIGRATIONS[next] as string);
      database.pragma(`user_version = ${next + 1}`);
    })();
  }
}
