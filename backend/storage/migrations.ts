import type Database from 'better-sqlite3';

/**
 * One entry per version of the database, oldest first. Never change a released entry.
 * Each record is stored as JSON text under its key, so a new field of a record needs no migration.
 */
const MIGRATIONS = [
  `
  CREATE TABLE events (
    id INTEGER PRIMARY KEY,
    event_token TEXT NOT NULL UNIQUE,
    -- Not below any revision that was reached: see growingNumber.ts.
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
  -- Without an index of its own a new reading touches a single page of the file.
  CREATE TABLE passings (
    event_id INTEGER NOT NULL,
    passing_token INTEGER NOT NULL,
    record TEXT NOT NULL,
    PRIMARY KEY (event_id, passing_token)
  ) WITHOUT ROWID;
  -- Not below any token that was given; sixteen digits from the first one on sort alike as numbers and as text.
  CREATE TABLE passing_tokens (newest INTEGER NOT NULL);
  INSERT INTO passing_tokens (newest) VALUES (1000000000000000);
  CREATE TABLE company_records (
    company_api_token TEXT NOT NULL,
    kind TEXT NOT NULL,
    key TEXT NOT NULL,
    record TEXT NOT NULL,
    PRIMARY KEY (company_api_token, kind, key)
  );
  `,
  `
  -- 0 while an event is stored or deleted step by step.
  ALTER TABLE events ADD COLUMN is_whole INTEGER NOT NULL DEFAULT 1;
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
