/*
 * Covers `searchPlace` with a stubbed `fetch`, so no test touches the network. The remembered
 * places live at module level and survive from one test to the next. Searches that fail are not
 * remembered, and each test uses its own texts.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { searchPlace } from './places';

vi.mock('../../settings', () => ({ settings: { map: { placeSearchUrl: 'http://places.test/search' } } }));
afterEach(() => vi.unstubAllGlobals());

function mockPlaceService(answer: () => Promise<Response>) {
  const fetch = vi.fn(answer);
  vi.stubGlobal('fetch', fetch).stubGlobal('navigator', { language: 'en' });
  return fetch;
}

// Every request fails here, so an answer proves that the coordinates were read locally. The three
// other texts fall through to the request: 91 is no valid latitude, a plus sign is not accepted,
// and the comma is missing.
it('finds typed coordinates without sending a request', async () => {
  mockPlaceService(() => Promise.reject(new TypeError('Failed to fetch')));
  expect((await searchPlace(' -22.9068, -43.1729')).label).toBe('-22.906800, -43.172900');
  for (const text of ['91, 10', '+22.5, 10', '22.5 10'])
    await expect(searchPlace(text)).rejects.toThrow('could not be reached');
});

it.each([
  ['[]', 200, 'could not be found'],
  ['[]', 429, 'temporarily unavailable'],
  ['<html>', 200, 'temporarily unavailable'],
])('reports an error if the place service responds with %s and status %i', async (body, status, message) => {
  mockPlaceService(() => Promise.resolve(new Response(body, { status })));
  await expect(searchPlace('Atlantis')).rejects.toThrow(message);
});

it('requests each place at most once', async () => {
  const fetch = mockPlaceService(() =>
    Promise.resolve(Response.json([{ lat: '1.5', lon: '2', display_name: 'Town, Land' }])),
  );
  // The first search stores the place under "town" and "town, land". The other two texts match one
  // of these keys once they are trimmed and in lower case.
  for (const text of ['Town', 'TOWN ', 'town, land'])
    expect((await searchPlace(text)).point).toEqual({ lat: 1.5, lng: 2 });
  expect(fetch).toHaveBeenCalledOnce();
});
