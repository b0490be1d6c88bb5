/*
 * Turns typed text into a named point, and a point into a name. Both directions look in a shared
 * in-memory map first, then ask the configured place service through `requestJson` and store the
 * answer with `cachePlace`. Typed coordinates are answered without a request. Service failures and
 * unusable answers surface as errors whose messages can be shown as they are, and nothing is
 * stored for them.
 */
import { isOnEarth, type RoutePoint } from '../../domain/course/route';
import { toFiniteNumberOrNull, trimToNull } from '../../domain/rules/recordValues';
import { settings } from '../../settings';

export interface PlaceResult {
  label: string;
  point: RoutePoint;
}

type PlaceResponse = { lat?: unknown; lon?: unknown; display_name?: unknown } | null | undefined;

/**
 * Anchored at both ends, so a name that merely contains numbers is searched as a name. Only a
 * minus sign is accepted, and the comma is required.
 */
const COORDINATES = /^(-?\d+(?:\.\d+)?)\s*,\s*(-?\d+(?:\.\d+)?)$/;
const TIMEOUT_MS = 10_000;
const UNAVAILABLE = 'The location service is temporarily unavailable.';

/** Keyed by search text and by label, both in lower case. Public services ask their clients not to repeat requests. */
const knownPlaces = new Map<string, PlaceResult>();

/**
 * Serves as the label and as the cache key of a point. Points that agree to six decimals, about a
 * tenth of a metre, therefore share one entry.
 */
const coordinatesText = ({ lat, lng }: RoutePoint) => `${lat.toFixed(6)}, ${lng.toFixed(6)}`;

/**
 * Accepts a name or "latitude, longitude", which needs no internet connection. If nothing is found, throws an error
 * with a message for the operator.
 */
export async function searchPlace(typed: string): Promise<PlaceResult> {
  const text = typed.trim();
  if (!text) throw new Error('Enter a location before searching.');
  const known = knownPlaces.get(text.toLowerCase());
  if (known) return known;

  // Without a match, both values are undefined and no point results. Coordinates out of range,
  // such as "91, 10", also continue to the service as an ordinary search text.
  const [, lat, lng] = COORDINATES.exec(text) ?? [];
  const typedPoint = pointOf(lat, lng);
  if (typedPoint) return { label: coordinatesText(typedPoint), point: typedPoint };

  const answer = await requestJson(settings.map.placeSearchUrl, { limit: '1', q: text });
  const first = (Array.isArray(answer) ? answer[0] : null) as PlaceResponse;
  const point = pointOf(first?.lat, first?.lon);
  if (!point) throw new Error('The location could not be found. Try a more complete place name.');
  return cachePlace(text, first, point);
}

/**
 * The stored place keeps the requested point, not the position in the service's answer. If the
 * answer has no name, the coordinates become the label. Request errors reach the caller.
 */
export async function reversePlace(point: RoutePoint): Promise<PlaceResult> {
  const text = coordinatesText(point);
  const query = { lat: String(point.lat), lon: String(point.lng) };
  return (
    knownPlaces.get(text) ??
    cachePlace(text, (await requestJson(settings.map.placeReverseUrl, query)) as PlaceResponse, point)
  );
}

function pointOf(latitude: unknown, longitude: unknown): RoutePoint | null {
  const [lat, lng] = [toFiniteNumberOrNull(latitude), toFiniteNumberOrNull(longitude)];
  return lat !== null && lng !== null && isOnEarth({ lat, lng }) ? { lat, lng } : null;
}

function cachePlace(text: string, answer: PlaceResponse, point: RoutePoint): PlaceResult {
  const place = { label: trimToNull(answer?.display_name) ?? text, point };
  // Searching "Town" with the answer "Town, Land" stores both texts, so searching for the returned
  // label later needs no request.
  knownPlaces.set(text.toLowerCase(), place).set(place.label.toLowerCase(), place);
  return place;
}

async function requestJson(address: string, query: Record<string, string>): Promise<unknown> {
  const url = new URL(address);
  for (const [name, value] of Object.entries({ format: 'jsonv2', ...query }))
    url.searchParams.set(name, value);
  const headers = { Accept: 'application/json', 'Accept-Language': navigator.language || 'en' };
  // Covers a failed connection and a timeout before the response starts. If time runs out while
  // the body is being read, the JSON step fails instead and the service is reported as
  // unavailable.
  const response = await fetch(url, { headers, signal: AbortSignal.timeout(TIMEOUT_MS) }).catch(() => {
    throw new Error(
      'The location service could not be reached. Try again in a moment or enter "latitude, longitude".',
    );
  });
  // A venue's network may respond with its sign-in page, which is not JSON.
  const answer: unknown = response.ok ? await response.json().catch(() => undefined) : undefined;
  // Parsed JSON is never undefined, so this value can stand for an error status or an unreadable
  // body. A valid `null` passes and later counts as no result.
  if (answer === undefined) throw new Error(UNAVAILABLE);
  return answer;
}
