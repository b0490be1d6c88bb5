/*
 * Turns a snapshot payload into plain data and unpacks it first if it comes in a gzip envelope.
 * The order of the steps matters: `unpack` allocates the declared size, so the limits are checked
 * before it, and the digest is compared before the text is parsed. A mismatch at any step rejects
 * the promise, so the caller never receives partial data.
 */
import {
  SCREENS_SNAPSHOT_ENCODING,
  SCREENS_SNAPSHOT_MAX_BYTES,
  SCREENS_SNAPSHOT_MAX_DATA_CHARS,
  SCREENS_SNAPSHOT_SCHEMA,
  type ScreensSnapshotEnvelope,
} from '../../domain/results/screensSnapshot';

/**
 * Has no version, so an envelope of another version is recognized and rejected instead of being
 * returned as if it were the snapshot.
 */
const SCHEMA_FAMILY = 'tvk-screens-';

const invalidEnvelope = () => new Error('SCREENS_SNAPSHOT_ENCODING_INVALID');

/** The input may be a JSON string or an object. Input without a compressed envelope is returned as it is. */
export async function decodeScreensSnapshot(input: unknown): Promise<unknown> {
  const parsed: unknown = typeof input === 'string' ? JSON.parse(input) : input;
  // Null has no schema to read. With the empty object it passes as input without an envelope and
  // is returned as null.
  const envelope = (parsed ?? {}) as Partial<ScreensSnapshotEnvelope>;
  if (!String(envelope.schema).startsWith(SCHEMA_FAMILY)) return parsed;
  if (!isValidEnvelope(envelope)) throw invalidEnvelope();

  const bytes = await unpack(envelope);
  const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  // Two digits for each byte, so 10 becomes `0a`. The result is in lower case, as the envelope
  // requires.
  const sha256 = Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('');
  if (sha256 !== envelope.sha256) throw invalidEnvelope();
  // A matching digest does not prove that the bytes are valid text. `fatal` makes the decoder
  // throw instead of inserting replacement characters.
  return JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes)) as unknown;
}

function isValidEnvelope(envelope: Partial<ScreensSnapshotEnvelope>): envelope is ScreensSnapshotEnvelope {
  // A missing size or digest gets a default that fails its check below.
  const { schema, encoding, data, uncompressed_bytes: size = 0, sha256 = '' } = envelope;
  return (
    schema === SCREENS_SNAPSHOT_SCHEMA &&
    encoding === SCREENS_SNAPSHOT_ENCODING &&
    typeof data === 'string' &&
    data.length <= SCREENS_SNAPSHOT_MAX_DATA_CHARS &&
    /^[A-Za-z0-9+/]*={0,2}$/.test(data) &&
    data.length % 4 === 0 &&
    Number.isSafeInteger(size) &&
    size >= 1 &&
    size <= SCREENS_SNAPSHOT_MAX_BYTES &&
    /^[0-9a-f]{64}$/.test(sha256)
  );
}

/** Stops at the declared size, because a small gzip file could unpack to more data than fits in memory. */
async function unpack({ data, uncompressed_bytes }: ScreensSnapshotEnvelope) {
  const packed = Uint8Array.from(atob(data), (character) => character.charCodeAt(0));
  const reader = new Blob([packed]).stream().pipeThrough(new DecompressionStream('gzip')).getReader();
  const bytes = new Uint8Array(uncompressed_bytes);
  let size = 0;
  try {
    for (let chunk = await reader.read(); !chunk.done; chunk = await reader.read()) {
      // Compared before copying, so the first chunk that goes beyond the declared size ends the
      // unpacking.
      if (size + chunk.value.length > bytes.length) throw invalidEnvelope();
      bytes.set(chunk.value, size);
      size += chunk.value.length;
    }
  } finally {
    // Releases the stream if the loop ended early. Its own rejection is dropped, because it would
    // replace the error that is already on its way.
    await reader.cancel().catch(() => undefined);
  }
  // Too little data would leave zeros at the end of the buffer.
  if (size !== bytes.length) throw invalidEnvelope();
  return bytes;
}
