/*
 * Packs real gzip envelopes with Node and passes them to the decoder. Each rejection case replaces
 * one field of a valid envelope, so the other fields still agree with the data.
 */
import { createHash } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { decodeScreensSnapshot } from './decodeScreensSnapshot';

/**
 * The text has about 400,000 bytes. Ł takes two bytes in UTF-8, so a size counted in characters
 * would not match.
 */
const PAYLOAD = { views: { a: { name: 'Łukasz '.repeat(50_000) } } };
const TEXT = Buffer.from(JSON.stringify(PAYLOAD));

/**
 * The size and the digest describe the bytes before compression, because the decoder compares them
 * after unpacking.
 */
const envelopeOf = (bytes: Buffer) => ({
  schema: 'tvk-screens-gzip-v1',
  encoding: 'gzip-base64',
  data: gzipSync(bytes).toString('base64'),
  uncompressed_bytes: bytes.length,
  sha256: createHash('sha256').update(bytes).digest('hex'),
});
const validEnvelope = envelopeOf(TEXT);

test('decodes a snapshot with or without an envelope', async () => {
  expect(await decodeScreensSnapshot(JSON.stringify(validEnvelope))).toEqual(PAYLOAD);
  expect(await decodeScreensSnapshot('{"views":{}}')).toEqual({ views: {} });
  expect(await decodeScreensSnapshot({ schema: 'other-v1' })).toEqual({ schema: 'other-v1' });
});

// The values are chosen to break one rule at a time. 3,584,004 is divisible by four, so only the
// length limit rejects it. `AA==AAAA` has a valid length but fails the pattern, and `AAAAAA` does
// the reverse.
test.each([
  ['another version', { schema: 'tvk-screens-gzip-v2' }],
  ['another encoding', { encoding: 'base64' }],
  ['too much data', { data: 'A'.repeat(3_584_004) }],
  ['padding in the middle', { data: 'AA==AAAA' }],
  ['an invalid Base64 length', { data: 'AAAAAA' }],
  ['no size', { uncompressed_bytes: 0 }],
  ['a size beyond the limit', { uncompressed_bytes: 67_108_865 }],
  ['more data than declared', { uncompressed_bytes: 100 }],
  ['less data than declared', { uncompressed_bytes: TEXT.length + 1 }],
  ['a digest in capital letters', { sha256: validEnvelope.sha256.toUpperCase() }],
  ['the digest of other data', { sha256: '0'.repeat(64) }],
])('rejects an envelope with %s', async (_name, change) => {
  await expect(decodeScreensSnapshot({ ...validEnvelope, ...change })).rejects.toThrow(
    'SCREENS_SNAPSHOT_ENCODING_INVALID',
  );
});

test('rejects data that is not valid gzip or UTF-8', async () => {
  await expect(decodeScreensSnapshot({ ...validEnvelope, data: 'AAAA' })).rejects.toThrow();
  // The byte 0xff never occurs in UTF-8. A lenient decoder would replace it, and the two quotes
  // around it would then make a valid JSON string.
  await expect(decodeScreensSnapshot(envelopeOf(Buffer.from([0x22, 0xff, 0x22])))).rejects.toThrow();
});
