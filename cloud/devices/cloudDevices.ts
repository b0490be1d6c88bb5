/*
 * Stores the devices that companies have added and recognizes them by their key. Adding a device
 * creates a random key and keeps its SHA-256 hash, and a later request is matched by hashing the
 * key it brings. Attaching a device to an event decides whether its passings are processed, which
 * other code reads from the returned records.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { DRELIX_MODEL } from '../../renderer/domain/rules/deviceRecord';
import type { CloudDatabase } from '../cloudDatabase';

export const JUDGES_APP_MODEL = 'Pexla';
export const CAMERA_MODEL = 'Vistrel';

/** The device type of each model that can be added. */
export const DEVICE_TYPES = new Map([
  [DRELIX_MODEL, 'RFID Reader'],
  ['TAVIK Cloud Chronel', 'Timing app'],
  [JUDGES_APP_MODEL, 'Judge app'],
  [CAMERA_MODEL, 'Camera'],
]);

export interface CloudDevice {
  device_token: string;
  company: string;
  device_name: string;
  device_model: string;
  device_serial_number: string;
  event_token: string | null;
  /**
   * A number because SQLite has no boolean type.
   */
  process_passings: 0 | 1;
}

export type NewCloudDevice = Pick<
  CloudDevice,
  'company' | 'device_name' | 'device_model' | 'device_serial_number'
>;

/**
 * An existing table is left as it is, so a column added here doesn't reach databases that were
 * created earlier.
 */
const TABLE = `
  CREATE TABLE IF NOT EXISTS devices (
    device_token TEXT PRIMARY KEY,
    company TEXT NOT NULL,
    device_name TEXT NOT NULL,
    device_model TEXT NOT NULL,
    device_serial_number TEXT NOT NULL,
    key_hash TEXT NOT NULL UNIQUE,
    event_token TEXT,
    process_passings INTEGER NOT NULL DEFAULT 0,
    UNIQUE (company, device_serial_number)
  ) STRICT;
`;

/**
 * Leaves out `key_hash`, so the hash doesn't travel with the records. It must match the fields of
 * `CloudDevice`, since query results are cast without a check.
 */
const COLUMNS =
  'device_token, company, device_name, device_model, device_serial_number, event_token, process_passings';

/**
 * Has no salt because `ofRequest` must find the row from the key alone, which requires the same
 * key to give the same hash.
 */
const hashOf = (key: string) => createHash('sha256').update(key).digest('hex');

/** Timing boxes, apps and cameras. Only a hash of each device's key is stored. */
export class CloudDevices {
  constructor(private readonly database: CloudDatabase) {
    database.exec(TABLE);
  }

  /**
   * Returns the new device's key, which is available only this once. Returns null if the company already has a device
   * with this serial number.
   */
  add(device: NewCloudDevice): { device_token: string; key: string } | null {
    // "C" and 12 uppercase hexadecimal digits. The key below has 48 digits, from 24 random bytes.
    const device_token = `C${randomBytes(6).toString('hex').toUpperCase()}`;
    const key = randomBytes(24).toString('hex');
    // The unique constraints, not a query beforehand, detect a duplicate, so there is no gap
    // between check and insert. On a conflict the insert is skipped and `changes` is 0. Two
    // companies may use the same serial number.
    const { changes } = this.database
      .prepare(
        `INSERT INTO devices (device_token, company, device_name, device_model, device_serial_number, key_hash)
         VALUES (@device_token, @company, @device_name, @device_model, @device_serial_number, @key_hash)
         ON CONFLICT DO NOTHING`,
      )
      .run({ ...device, device_token, key_hash: hashOf(key) });
    return changes === 0 ? null : { device_token, key };
  }

  ofCompany(company: string): CloudDevice[] {
    const query = `SELECT ${COLUMNS} FROM devices WHERE company = ? ORDER BY device_name`;
    return this.database.prepare(query).all(company) as CloudDevice[];
  }

  /** Ignores the devices of other companies. */
  find(company: string, deviceToken: string): CloudDevice | undefined {
    // Searching within `ofCompany` is what hides other companies' devices: their tokens give
    // undefined, just like unknown ones.
    return this.ofCompany(company).find((device) => device.device_token === deviceToken);
  }

  /** The request contains the device's key as "Authorization: Bearer …". */
  ofRequest({ headers }: IncomingMessage): CloudDevice | undefined {
    const key = headers.authorization?.replace(/^Bearer /, '') ?? '';
    const query = `SELECT ${COLUMNS} FROM devices WHERE key_hash = ?`;
    return this.database.prepare(query).get(hashOf(key)) as CloudDevice | undefined;
  }

  /**
   * By default, processing follows the event: an event token stores 1, and null stores 0. Passing
   * false with an event token attaches the device without processing. The company isn't checked
   * here, so callers must first make sure that the device is theirs, for example with `find`.
   */
  attach(deviceToken: string, eventToken: string | null, isProcessing = eventToken !== null): void {
    this.database
      .prepare('UPDATE devices SET event_token = ?, process_passings = ? WHERE device_token = ?')
      .run(eventToken, Number(isProcessing), deviceToken);
  }
}
