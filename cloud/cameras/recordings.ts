/*
 * Stores what cameras film: rows for recordings and segments in the database, and the video files
 * in one folder per recording. A recording is opened, takes in segments and is closed, and its
 * retention period starts with the closing. Files of expired recordings are deleted when a
 * `Recordings` object is created, while their rows stay, so code that looks up a recording has to
 * check `isExpired` itself.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { DAY } from '../../renderer/domain/formats/calendar';
import type { Cloud } from '../cloudService';
import type { Assignment } from './cameras';

/**
 * `remove` relies on the cascade to delete the segments' rows, which works only while foreign keys
 * are switched on for the connection. The primary key of the segments refuses a second segment
 * with the same number.
 */
const TABLES = `
  CREATE TABLE IF NOT EXISTS recordings (
    id TEXT PRIMARY KEY,
    device_token TEXT NOT NULL,
    event_token TEXT NOT NULL,
    checkpoint_token TEXT NOT NULL,
    opened_at INTEGER NOT NULL,
    heard_at INTEGER NOT NULL,
    closed_at INTEGER
  ) STRICT;
  CREATE TABLE IF NOT EXISTS recording_segments (
    recording_id TEXT NOT NULL REFERENCES recordings ON DELETE CASCADE,
    number INTEGER NOT NULL,
    start INTEGER NOT NULL,
    seconds REAL NOT NULL,
    is_cut INTEGER NOT NULL,
    PRIMARY KEY (recording_id, number)
  ) STRICT;
`;

const RETENTION_MS = 7 * DAY;

export interface Recording {
  id: string;
  device_token: string;
  event_token: string;
  checkpoint_token: string;
  opened_at: number;
  /**
   * Set at the opening and again with each added segment.
   */
  heard_at: number;
  /**
   * Null while the recording is open.
   */
  closed_at: number | null;
}

export interface Segment {
  /** Starts at 0. */
  number: number;
  /** Time of the first frame, in epoch milliseconds. */
  start: number;
  seconds: number;
  /** 1 if the video's own timestamps do not continue those of the previous segment. */
  is_cut: 0 | 1;
}

/**
 * Without segments, `start` and `end` are null, but `seconds` is 0, because SQLite's `total`
 * returns 0 for no rows where `sum` would return null.
 */
interface FootageTotals {
  count: number;
  seconds: number;
  start: number | null;
  end: number | null;
}

export const expiryOf = ({ closed_at }: Recording) => (closed_at === null ? null : closed_at + RETENTION_MS);
/**
 * An open recording has no expiry; Infinity keeps it from counting as expired.
 */
export const isExpired = (recording: Recording) => (expiryOf(recording) ?? Infinity) <= Date.now();

/** Each segment has a database row and a file. */
export class Recordings {
  /**
   * The tables must exist before the search for expired recordings.
   */
  constructor(private readonly cloud: Pick<Cloud, 'database' | 'folder'>) {
    cloud.database.exec(TABLES);
    this.removeExpiredFiles();
  }

  find(id: string): Recording | undefined {
    return this.select('id = ?', id)[0];
  }

  /** Newest first. */
  ofCamera(deviceToken: string): Recording[] {
    return this.select('device_token = ?', deviceToken);
  }

  activeOf(deviceToken: string): Recording | undefined {
    return this.select('device_token = ? AND closed_at IS NULL', deviceToken)[0];
  }

  open(deviceToken: string, { eventToken, checkpointToken }: Assignment): string {
    const id = `rec_${randomBytes(16).toString('hex')}`;
    const now = Date.now();
    this.cloud.database
      .prepare('INSERT INTO recordings VALUES (?, ?, ?, ?, ?, ?, NULL)')
      .run(id, deviceToken, eventToken, checkpointToken, now, now);
    return id;
  }

  /**
   * A second call changes nothing, so it cannot postpone the expiry.
   */
  close(id: string): void {
    this.cloud.database
      .prepare('UPDATE recordings SET closed_at = ? WHERE id = ? AND closed_at IS NULL')
      .run(Date.now(), id);
  }

  /**
   * The rows go first, so that no playlist names a file that is already deleted.
   */
  remove(id: string): void {
    this.cloud.database.prepare('DELETE FROM recordings WHERE id = ?').run(id);
    this.removeFiles(id);
  }

  segmentsOf(id: string): Segment[] {
    const query =
      'SELECT number, start, seconds, is_cut FROM recording_segments WHERE recording_id = ? ORDER BY number';
    return this.cloud.database.prepare(query).all(id) as Segment[];
  }

  /**
   * `end` is the latest end, not that of the last segment, because a camera's clock can be set
   * back. Segments of 2 seconds from 5000 and 1 second from 3000 give 7000, not 4000.
   */
  totalsOf(id: string): FootageTotals {
    return this.cloud.database
      .prepare(
        `SELECT count(*) AS count, total(seconds) AS seconds, min(start) AS start, max(start + 1000 * seconds) AS end
         FROM recording_segments WHERE recording_id = ?`,
      )
      .get(id) as FootageTotals;
  }

  /** Writes the file first, because a playlist must never name a missing segment. */
  addSegment(id: string, segment: Segment, video: Buffer): void {
    const { database } = this.cloud;
    mkdirSync(this.folderOf(id), { recursive: true });
    // `flush` forces the video to the disk before the row that refers to it is inserted.
    writeFileSync(this.fileOf(id, segment.number), video, { flush: true });
    database
      .prepare('INSERT INTO recording_segments VALUES (@id, @number, @start, @seconds, @is_cut)')
      .run({ ...segment, id });
    database.prepare('UPDATE recordings SET heard_at = ? WHERE id = ?').run(Date.now(), id);
  }

  fileOf(id: string, segmentNumber: number): string {
    return join(this.folderOf(id), `${segmentNumber}.ts`);
  }

  private folderOf(id: string): string {
    return join(this.cloud.folder, 'recordings', id);
  }

  private removeExpiredFiles(): void {
    // Open recordings do not match, because a comparison with NULL is not true in SQL.
    for (const { id } of this.select('closed_at <= ?', Date.now() - RETENTION_MS)) this.removeFiles(id);
  }

  private removeFiles(id: string): void {
    // `force` ignores a missing folder, as for a recording without segments or one cleared at an
    // earlier start.
    rmSync(this.folderOf(id), { recursive: true, force: true });
  }

  /**
   * The condition becomes part of the SQL text, so callers must pass fixed text and hand over
   * variable data as `value`. A new row gets a higher `rowid` than the existing ones, hence newest
   * first.
   */
  private select(condition: string, value: string | number): Recording[] {
    const query = `SELECT * FROM recordings WHERE ${condition} ORDER BY rowid DESC`;
    return this.cloud.database.prepare(query).all(value) as Recording[];
  }
}
