/*
 * Runs the real client against a test cloud, from assigning a camera to fetching its footage. Each
 * test starts its own cloud, and `film` prepares a camera at the checkpoint "finish" with a
 * recording and the requested segments. Footage is then read as the player would read it: the
 * client obtains a grant, and `get` uses its address and token for playlists and segments. Some
 * tests move the system clock to reach expiry limits.
 */
import { readFileSync } from 'node:fs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { beginRecording, readPlaylist } from '../../../../cloud/cameras/practice/practiceCamera';
import { CAMERA_MODEL } from '../../../../cloud/devices/cloudDevices';
import { startTestCloud, type TestCloud } from '../../../../cloud/testing/testCloud';
import { DAY } from '../../../domain/formats/calendar';
import { createVistrelClient } from './vistrelClient';
import type { VistrelPlaybackGrant } from './vistrelRecords';

/**
 * Segment times are counted from here and are independent of the system clock that the tests move.
 */
const START = Date.parse('2026-05-01T10:00:00Z');
/**
 * The same two-second file serves for every upload, so only the start time tells segments apart.
 */
const segment = readPlaylist('e2e/support/clock-footage/clock.m3u8')[0]!;

let cloud: TestCloud;
// Vitest treats a function returned from this hook as cleanup, so `void` discards the assigned
// value.
beforeEach(async () => void (cloud = await startTestCloud()));
// The real clock is restored first, so that a moved date does not reach the next test.
afterEach(() => {
  vi.useRealTimers();
  return cloud.stop();
});

/** The page's own client, so that its documents are tested against the service. */
const clientOf = ({ idToken } = cloud.owner) =>
  createVistrelClient({ url: `${cloud.url}/graphql`, standInOrigin: cloud.url, token: async () => idToken });

/** Each number is the second at which a two-second segment of footage starts. */
async function film(seconds: number[], account = cloud.owner) {
  const client = clientOf(account);
  const { key } = cloud.addDevice(CAMERA_MODEL, 'Finish', account.company_api_token);
  // Takes the first camera in the list, which is the new one only if the account had no camera
  // before.
  const { id, revision } = (await client.list()).items![0]!;
  const camera = await client.assign(id, 'event', 'finish', revision!);
  const recording = await beginRecording(cloud.url, key);
  for (const second of seconds) await recording.upload(segment, START + 1000 * second);
  // `grant` is a function because some tests need it to be refused, or requested only after the
  // clock has moved.
  return { client, camera, key, recording, grant: () => client.playback(recording.id, 'event') };
}

const get = ({ baseUrl, token }: VistrelPlaybackGrant, file: string) =>
  fetch(baseUrl + file, { headers: { Authorization: `Bearer ${token}`, Origin: 'file://' } });

it('lists all cameras of the company, or only those of a given event', async () => {
  cloud.addDevice('Drelix ONE', 'Box');
  // Adds 21 cameras, one more than a page holds, so "Camera 30" is alone on the second page. The
  // box added before them must not be listed.
  for (let number = 10; number < 31; number++) cloud.addDevice(CAMERA_MODEL, `Camera ${number}`);
  const client = clientOf();
  const first = await client.list();
  expect(first.items).toHaveLength(20);
  expect(await client.list(undefined, first.nextCursor!)).toMatchObject({
    items: [{ name: 'Camera 30', id: expect.stringMatching(/^cam_[0-9a-f]{32}$/) }],
    nextCursor: null,
  });
  expect((await client.list('event')).items).toEqual([]);
  await expect(clientOf({ ...cloud.owner, idToken: 'forged' }).list()).rejects.toThrow('SIGN_IN_REQUIRED');
});

it("refuses to change a camera's assignment while the camera is recording", async () => {
  const { client, camera, key, recording } = await film([0]);
  const { id } = camera;
  // The assignment in `film` raised the revision from 1 to 2, and the later calls depend on that
  // number.
  expect(camera.revision).toBe(2);
  await expect(client.unassign(id, 'event', 2)).rejects.toThrow('VISTREL_RECORDING_BUSY');
  expect(await client.finish(recording.id, 'event')).toMatchObject({
    phase: 'FINALIZED',
    recordedSeconds: 2,
  });
  await expect(recording.upload(segment, START + 2000)).rejects.toThrow('has been ended');

  // Revision 1 is outdated by now. Neither this refusal nor the next one raises the revision, so
  // the removal below still succeeds with 2 and returns 3.
  await expect(client.assign(id, 'event', 'start', 1)).rejects.toThrow('VISTREL_REVISION_CONFLICT');
  await expect(client.assign(id, 'other', 'start', 2)).rejects.toThrow('VISTREL_ASSIGNED_ELSEWHERE');
  expect(await client.unassign(id, 'event', 2)).toMatchObject({ revision: 3, assignment: null });
  await expect(client.get(id, 'event')).rejects.toThrow('VISTREL_NOT_ASSIGNED');
  await expect(beginRecording(cloud.url, key)).rejects.toThrow('assigned to no checkpoint');
  // Recordings keep the checkpoint at which they were made, even after the camera has been
  // unassigned.
  expect((await client.recordings(id, 'event')).items).toMatchObject([{ checkpointToken: 'finish' }]);
});

it('stores a segment only once if it is uploaded twice', async () => {
  const { client, camera, key, recording, grant } = await film([]);
  const active = async () => (await client.get(camera.id, 'event')).activeRecording;
  expect(await active()).toMatchObject({ phase: 'PREPARING', playbackAvailable: false });
  await expect(grant()).rejects.toThrow('VISTREL_PLAYBACK_NOT_READY');

  // The repeated start time is stored once, while the earlier one is a segment of its own. That
  // makes 2 × 2 = 4 recorded seconds, and the refused uploads below must not change this.
  await recording.upload(segment, START);
  await recording.upload(segment, START);
  await recording.upload(segment, START - 5000);
  await expect(recording.upload({ ...segment, seconds: 31 }, START + 2000)).rejects.toThrow(
    'up to 30 seconds',
  );
  await expect(recording.upload({ ...segment, file: 'package.json' }, START + 2000)).rejects.toThrow(
    'transport',
  );
  await expect(beginRecording(cloud.url, cloud.addDevice('Drelix ONE', 'Box').key)).rejects.toThrow(
    'No camera',
  );
  // Beginning again while a recording is active continues it instead of creating a second one.
  expect((await beginRecording(cloud.url, key)).id).toBe(recording.id);
  expect(await active()).toMatchObject({ phase: 'RECORDING', recordedSeconds: 4 });

  // Without fake timers, this changes only the date, so the network requests still run normally.
  // After 61 seconds without a report, the recording no longer counts as running.
  vi.setSystemTime(Date.now() + 61_000);
  expect(await active()).toMatchObject({ phase: 'UNCERTAIN' });
});

it('finds the footage for a given time', async () => {
  // The segments cover 0–2, 2.02–4.02, 60–62, 62–64 and 63–65 seconds. The 20 ms after the first
  // one are not reported as a gap, but the overlap of the last two separates them into different
  // intervals.
  const { recording, grant } = await film([0, 2.02, 60, 62, 63]);
  const held = await grant();
  const seek = async (second: number) =>
    (await get(held, `seek.json?utc=${new Date(START + 1000 * second).toISOString()}`)).json();

  expect(await (await get(held, 'timeline.json')).json()).toMatchObject({
    recordedSeconds: 10,
    gaps: [{ startUtcMs: START + 4000, endUtcMs: START + 60_000 }],
  });
  // Second 4 already belongs to the gap, 63.5 lies in two segments, and 65 is the end of the
  // footage so far, where more may still arrive.
  expect(await Promise.all([-1, 4, 63.5, 65].map(seek))).toEqual([
    { kind: 'before', nextUtcMs: START },
    { kind: 'gap', nextUtcMs: START + 60_000 },
    { kind: 'ambiguous' },
    { kind: 'pending' },
  ]);
  const { window } = await seek(62.5);
  // The interval begins at second 60, so the offset is 62.5 − 60 = 2.5.
  expect(window.offsetSeconds).toBe(2.5);
  // This interval is complete although the recording still runs, because the overlapping segment 4
  // began a new one.
  expect((await (await get(held, window.playlist)).text()).match(/^\d.*|.*ENDLIST/gm)).toEqual([
    '2.ts',
    '3.ts',
    '#EXT-X-ENDLIST',
  ]);
  expect(Buffer.from(await (await get(held, '2.ts')).arrayBuffer())).toEqual(readFileSync(segment.file));

  // Second 64.5 lies only in the last segment. Its interval is still open, so it has neither an
  // end time nor an end marker, and the next upload extends the same playlist.
  const last = (await seek(64.5)).window;
  const lastInterval = async () => (await (await get(held, last.playlist)).text()).match(/^\d.*|.*ENDLIST/gm);
  expect([last.endUtcMs, await lastInterval()]).toEqual([undefined, ['4.ts']]);
  await recording.upload(segment, START + 65_000);
  expect(await lastInterval()).toEqual(['4.ts', '5.ts']);

  const whole = async () => (await (await get(held, 'index.m3u8')).text()).match(/DISCONTINUITY|ENDLIST/g);
  // Three intervals are joined by two discontinuities.
  expect(await whole()).toEqual(['DISCONTINUITY', 'DISCONTINUITY']);
  await recording.end();
  expect(await whole()).toContain('ENDLIST');
  expect(await lastInterval()).toEqual(['4.ts', '5.ts', '#EXT-X-ENDLIST']);
  // The last segment ends at 65 + 2 = 67. Once the recording has ended, that time is "after"
  // rather than "pending".
  expect(await seek(67)).toEqual({ kind: 'after' });
  // A player that cannot set headers may pass the token in the address, so the playlist has to
  // repeat it for each segment.
  expect(await (await fetch(`${held.baseUrl}index.m3u8?token=${held.token}`)).text()).toContain(
    `0.ts?token=${held.token}`,
  );
});

it('plays a recording only for the company that owns it', async () => {
  const own = await film([0]);
  // Both companies use the same event and checkpoint names, so the refusals below can only result
  // from ownership.
  const other = await film([0], await cloud.signUp('other@example.org'));
  const grant = await own.grant();
  await expect(other.client.playback(own.recording.id, 'event')).rejects.toThrow('RECORDING_NOT_FOUND');
  await expect(other.client.finish(own.recording.id, 'event')).rejects.toThrow('RECORDING_NOT_FOUND');
  await expect(other.client.get(own.camera.id, 'event')).rejects.toThrow('VISTREL_NOT_FOUND');
  // A valid grant for another recording is forbidden (403), whereas an ID token is not accepted as
  // a playback token at all (401).
  expect((await get({ ...grant, token: (await other.grant()).token }, '0.ts')).status).toBe(403);
  expect((await get({ ...grant, token: cloud.owner.idToken }, '0.ts')).status).toBe(401);
  expect((await get(grant, '..%2F..%2Fkeys.json')).status).toBe(404);

  const now = Date.now();
  vi.setSystemTime(now + 301_000);
  // The grant has expired after 301 seconds. The refusal must still carry the CORS header, or a
  // browser page could not read the status.
  const late = await get(grant, '0.ts');
  expect([late.status, late.headers.get('Access-Control-Allow-Origin')]).toEqual([401, 'file://']);

  // Ending the recording with the clock set back makes it seven days old as soon as the clock is
  // restored.
  vi.setSystemTime(now - 7 * DAY);
  await own.recording.end();
  vi.setSystemTime(now);
  await expect(own.grant()).rejects.toThrow('VISTREL_PLAYBACK_EXPIRED');
  // The grant itself is valid again at this time, so the status 410 comes from the expired
  // footage.
  expect((await get(grant, '0.ts')).status).toBe(410);
});
