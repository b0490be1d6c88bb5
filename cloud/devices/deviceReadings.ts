/*
 * Keeps the chip readings of devices and tracks which of them still wait to be processed. New
 * readings are stored once, `waitingOf` hands out the waiting ones in batches, and `settle` takes
 * them off the queue. `sendAgain` puts stored readings back, so settled rows are kept and not
 * deleted.
 */
import { randomUUID } from 'node:crypto';
import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import type { CloudDatabase } from '../cloudDatabase';
import type { CloudDevice } from './cloudDevices';

/**
 * The unique constraint makes a repeated report harmless: the same chip at the same time on the
 * same device is one reading. The partial index covers just the waiting rows, so it stays small
 * while settled readings pile up.
 */
const TABLE = `
  CREATE TABLE IF NOT EXISTS device_readings (
    passing_token TEXT PRIMARY KEY,
    device_token TEXT NOT NULL REFERENCES devices ON DELETE CASCADE,
    chip TEXT NOT NULL,
    timestamp TEXT NOT NULL,
    is_waiting INTEGER NOT NULL,
    UNIQUE (device_token, timestamp, chip)
  ) STRICT;
  CREATE INDEX IF NOT EXISTS waiting_readings ON device_readings (device_token, timestamp) WHERE is_waiting;
`;

const MAX_READINGS_PER_RESPONSE = 1000;

interface DeviceReading extends ChipReading {
  passing_token: string;
  device_token: string;
}

/** A reading for an event waits until the event's backend has stored it. */
export class DeviceReadings {
  constructor(private readonly database: CloudDatabase) {
    database.exec(TABLE);
  }

  /**
   * Returns only the readings that were new. The device's `process_passings` becomes the initial
   * `is_waiting`: with 1 the reading waits, and with 0 it is stored but waits only after
   * `sendAgain`.
   */
  add({ device_token, process_passings }: CloudDevice, readings: ChipReading[]): DeviceReading[] {
    const insert = this.database.prepare(
      `INSERT INTO device_readings VALUES (@passing_token, @device_token, @chip, @timestamp, @process_passings)
       ON CONFLICT DO NOTHING`,
    );
    const records = readings.map((reading) => ({ ...reading, device_token, passing_token: randomUUID() }));
    // The filter does the inserting, and a skipped duplicate has 0 changes. One transaction covers
    // the batch, so an error in any insert undoes them all.
    return this.database.transaction(() =>
      records.filter((record) => insert.run({ ...record, process_passings }).changes > 0),
    )();
  }

  /** Marks the readings of a time range as waiting again. Returns their number. */
  sendAgain(deviceToken: string, from: string, to = '9999'): number {
    // Timestamps are compared as text, and both ends are included. The default "9999" sorts after
    // timestamps that begin with an earlier four-digit year. Readings in the range that were
    // already waiting are counted too.
    return this.database
      .prepare(
        'UPDATE device_readings SET is_waiting = 1 WHERE device_token = ? AND timestamp BETWEEN ? AND ?',
      )
      .run(deviceToken, from, to).changes;
  }

  /**
   * Returns the oldest 1000 at most, and the same ones again until they are settled. With 2500
   * waiting, it takes three rounds of reading and settling: 1000, 1000 and 500.
   */
  waitingOf(deviceToken: string): DeviceReading[] {
    return this.database
      .prepare(
        `SELECT passing_token, device_token, chip, timestamp FROM device_readings
         WHERE device_token = ? AND is_waiting ORDER BY timestamp LIMIT ?`,
      )
      .all(deviceToken, MAX_READINGS_PER_RESPONSE) as DeviceReading[];
  }

  /** Marks readings as no longer waiting. If `passingTokens` is missing, marks all readings of the device. */
  settle(deviceToken: string, passingTokens?: string[]): void {
    // An empty array becomes "[]", which isn't NULL, so it settles nothing. Sending the tokens as
    // one JSON parameter avoids a placeholder for each.
    this.database
      .prepare(
        `UPDATE device_readings SET is_waiting = 0 WHERE device_token = @deviceToken AND is_waiting
         AND (@tokens IS NULL OR passing_token IN (SELECT value FROM json_each(@tokens)))`,
      )
      .run({ deviceToken, tokens: passingTokens ? JSON.stringify(passingTokens) : null });
  }
}
