import { subtle } from 'node:crypto';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import {
  SCREENS_SNAPSHOT_ENCODING,
  SCREENS_SNAPSHOT_MAX_BYTES,
  SCREENS_SNAPSHOT_MAX_DATA_CHARS,
  SCREENS_SNAPSHOT_SCHEMA,
  type ScreensSnapshotEnvelope,
} from '../../../renderer/domain/results/screensSnapshot';

// Does not block the main thread, which handles readings. The view of a kiosk is several megabytes.

export async function digestOf(payload: Buffer<ArrayBuffer>): Promise<string> {
  return Buffer.from(await subtle.digest('SHA-256', payload)).toString('hex');
}

/** Returns null if the envelope would be too large for the pages. */
export async function packSnapshot(payload: Buffer, sha256: string): Promise<string | null> {
  if (payload.length > SCREENS_SNAPSHOT_MAX_BYTES) return null;
  const envelope: ScreensSnapshotEnvelope = {
    schema: SCREENS_SNAPSHOT_SCHEMA,
    encoding: SCREENS_SNAPSHOT_ENCODING,
    data: (await promisify(gzip)(payload)).toString('base64'),
    uncompressed_bytes: payload.length,
    sha256,
  };
  return envelope.data.length > SCREENS_SNAPSHOT_MAX_DATA_CHARS ? null : JSON.stringify(envelope);
}
