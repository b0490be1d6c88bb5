/*
 * Checks where the client sends the ID token, which code each failure produces, and which camera
 * links are built. The requests go to fake fetchers, so no network is needed. The address and the
 * token are passed in, which keeps the cases independent of the settings and the session.
 */
import { expect, it, vi } from 'vitest';
import { vistrelCameraPageUrl } from './vistrelAddresses';
import { createVistrelClient } from './vistrelClient';

const SERVICE = 'https://abc1.appsync-api.eu-west-1.amazonaws.com/graphql';
const STAND_IN = 'http://localhost:7000';

it.each([
  [SERVICE, null, true],
  [`${STAND_IN}/graphql`, STAND_IN, true],
  [`${STAND_IN}/graphql`, null, false],
  [`${STAND_IN}1/graphql`, STAND_IN, false],
  [SERVICE.replace('https', 'http'), STAND_IN, false],
  [SERVICE.replace('.com', '.com:8443'), null, false],
  [SERVICE.replace('.com', '.com.example.org'), null, false],
])(
  'sends the ID token only to the service or the configured stand-in: %s (stand-in: %s) → %s',
  async (url, standInOrigin, isSent) => {
    const fetcher = vi.fn(async () => Response.json({ data: { vistrels: {} } }));
    const answer = createVistrelClient({ url, standInOrigin, fetcher, token: async () => 'id' }).list();
    // The caught message lets one expectation cover both outcomes. An empty object is a valid
    // page, because only null or a missing field counts as a failure.
    expect(await answer.catch((error: Error) => error.message)).toEqual(isSent ? {} : 'VISTREL_UNAVAILABLE');
    // A refused address must cause no request at all, hence 0 calls rather than a failed one.
    expect(fetcher).toHaveBeenCalledTimes(Number(isSent));
  },
);

it.each([
  ['', 200, { data: { vistrels: {} } }, 'VISTREL_SIGN_IN_REQUIRED'],
  ['id', 403, { errors: [{ message: 'No.' }] }, 'VISTREL_SIGN_IN_REQUIRED'],
  ['id', 500, {}, 'VISTREL_UNAVAILABLE'],
  ['id', 200, { errors: [{ message: 'Failed: VISTREL_REVISION_CONFLICT.' }] }, 'VISTREL_REVISION_CONFLICT'],
  ['id', 200, { data: { vistrels: null } }, 'VISTREL_UNAVAILABLE'],
])(
  'reports each failure with an error code: token "%s", response %i %j → %s',
  async (token, status, body, code) => {
    // In the first case the response would be valid, but the empty token stops the client before
    // it is requested.
    const fetcher = async () => Response.json(body, { status });
    const client = createVistrelClient({ url: SERVICE, fetcher, token: async () => token });
    await expect(client.list()).rejects.toEqual(new Error(code));
  },
);

it("links to a camera's page only if the link is safe", () => {
  const id = `cam_${'a'.repeat(32)}`;
  expect(vistrelCameraPageUrl(id, 'https://example.org')).toBe(`https://example.org/vistrels/${id}`);
  expect(vistrelCameraPageUrl('cam_../..', 'https://example.org')).toBe('');
  // The origin must match its parsed form exactly, so even a trailing slash gives no link.
  for (const origin of ['https://example.org/', 'http://example.org', ''])
    expect(vistrelCameraPageUrl(id, origin)).toBe('');
});
