/*
 * Checks which grants the playback access accepts, how long it reuses them, and what it does when
 * a request is refused. `accessWith` builds an access from a valid grant with some properties
 * changed, and a fake fetcher that answers with the given statuses. Fake timers make the moment of
 * renewal exact.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { VistrelPlaybackGrant } from '../service/vistrelRecords';
import { createVistrelPlaybackAccess } from './playbackAccess';

const GRANT: VistrelPlaybackGrant = {
  recordingId: 'r1',
  baseUrl: 'https://example.org/r1/',
  token: 'secret',
  serverTime: '2001-01-01T00:00:00Z',
  expiresAt: '2001-01-01T00:05:00Z',
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

function accessWith(changes: Partial<VistrelPlaybackGrant> = {}, statuses: number[] = []) {
  const requestGrant = vi.fn(async () => ({ ...GRANT, ...changes }));
  const access = createVistrelPlaybackAccess(requestGrant, 'r1', {
    // Each request takes the next status from the list. Once the list is empty, the status is
    // undefined and the response gets the default, 200.
    fetcher: async () => Response.json('read', { status: statuses.shift() }),
    page: 'file:///index.html',
    standInOrigin: 'http://localhost:7000',
  });
  return { access, requestGrant };
}

// The first grant is valid for 301 seconds, one more than allowed, and the second for 0 seconds.
it.each([
  { expiresAt: '2001-01-01T00:05:01Z' },
  { expiresAt: GRANT.serverTime },
  { expiresAt: 'never' },
  { token: '' },
  { recordingId: 'r2' },
  { baseUrl: 'https://example.org/r2/' },
  { baseUrl: 'https://example.org/r1/?a' },
  { baseUrl: 'https://me@example.org/r1/' },
  { baseUrl: 'http://example.org/r1/' },
  { baseUrl: 'http://localhost:7001/r1/' },
  { baseUrl: 'r1/' },
])('refuses an invalid or unsafe playback grant: %j', async (changes) => {
  await expect(accessWith(changes).access.get()).rejects.toThrow('VISTREL_PLAYBACK_UNAVAILABLE');
});

it('reuses a grant until 45 seconds before it expires', async () => {
  const { access, requestGrant } = accessWith();
  // Both reads start before there is a grant, so they wait for the same request.
  await Promise.all([access.json('timeline.json'), access.json('seek.json?utc=1')]);
  // This leaves 46 of the 300 seconds. One more second leaves exactly 45, which is no longer
  // enough.
  vi.advanceTimersByTime(254_000);
  await access.get();
  expect(requestGrant).toHaveBeenCalledTimes(1);

  vi.advanceTimersByTime(1000);
  // The grant for another folder is refused, but the earlier one stays stored, so `resource` can
  // still be tested below.
  requestGrant.mockResolvedValueOnce({ ...GRANT, baseUrl: 'https://example.net/r1/' });
  await expect(access.get()).rejects.toThrow('UNAVAILABLE');
  for (const path of ['../r2/0.ts', '%2e%2e/0.ts', '//example.net/r1/0.ts', '0.ts#a']) {
    expect(() => access.resource(path)).toThrow('UNAVAILABLE');
  }
  access.close();
  await expect(access.json('timeline.json')).rejects.toThrow('PLAYBACK_CLOSED');
});

it.each([
  [[401, 200], 'read', 2],
  [[401, 401], 'VISTREL_PLAYBACK_DENIED', 2],
  [[403], 'VISTREL_PLAYBACK_DENIED', 1],
  [[404], 'VISTREL_PLAYBACK_UNAVAILABLE', 1],
])(
  'requests a new grant once if playback is refused: responses %j → %s, %i grants',
  async (statuses, outcome, grants) => {
    const { access, requestGrant } = accessWith({}, statuses);
    expect(await access.json('timeline.json').catch((error: Error) => error.message)).toBe(outcome);
    expect(requestGrant).toHaveBeenCalledTimes(grants);
  },
);
