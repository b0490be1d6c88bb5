/*
 * Opens the SQLite database in the cloud's folder and creates the tables for users, refresh tokens
 * and accounts if they are missing. Other modules can add tables of their own through the returned
 * connection.
 */
import Database from 'better-sqlite3';
import { closeSync, mkdirSync, openSync } from 'node:fs';
import { join } from 'node:path';

export type CloudDatabase = Database.Database;

/**
 * A table that already exists is left as it is, so a column added here does not reach existing
 * databases.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS pool_users (
    user_id TEXT PRIMARY KEY,
    email TEXT NOT NULL UNIQUE,
    is_confirmed INTEGER NOT NULL DEFAULT 0,
    is_google_linked INTEGER NOT NULL DEFAULT 0,
    given_name TEXT NOT NULL DEFAULT '',
    family_name TEXT NOT NULL DEFAULT '',
    sealed_password TEXT
  ) STRICT;
  CREATE TABLE IF NOT EXISTS refresh_tokens (
    token_hash TEXT PRIMARY KEY,
    user_id TEXT NOT NULL REFERENCES pool_users ON DELETE CASCADE,
    issued_at INTEGER NOT NULL
  ) STRICT;
  CREATE TABLE IF NOT EXISTS accounts (
    user_id TEXT PRIMARY KEY,
    email TEXT NOT NULL UNIQUE,
    company_api_token TEXT NOT NULL,
    api_token TEXT NOT NULL,
    name TEXT NOT NULL,
    lastname TEXT NOT NULL,
    last_login TEXT,
    last_login_meta TEXT
  ) STRICT;
  CREATE TABLE IF NOT EXISTS account_languages (
    email TEXT PRIMARY KEY,
    preferred_language TEXT NOT NULL
  ) STRICT;
`;

/** Only the owner can read the folder and its files. */
export function openCloudDatabase(folder: string): CloudDatabase {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const path = join(folder, 'cloud.sqlite');
  // Creates the file with its permissions before SQLite would create it with broader ones. Mode
  // `a` leaves existing content alone, and SQLite gives its WAL files the permissions of the
  // database file.
  closeSync(openSync(path, 'a', 0o600));
  const database = new Database(path);
  database.pragma('journal_mode = WAL');
  // Holds for this connection only. Without it, `ON DELETE CASCADE` has no effect.
  database.pragma('foreign_keys = ON');
  database.exec(TABLES);
  return database;
}
