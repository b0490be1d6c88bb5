/*
 * Reads routes from stored courses and GeoJSON positions, converts them back, and measures and
 * searches them. Points carry named latitude and longitude; only the GeoJSON side uses
 * longitude-first pairs. Cumulative distances form an array parallel to the route, so both must
 * come from the same list of points. Unusable input leads to an empty route or null instead of an
 * error.
 */
import { toFiniteNumberOrNull } from '../rules/recordValues';

export interface RoutePoint {
  lat: number;
  lng: number;
}

/** Ordered from the start to the finish. */
export type Route = readonly RoutePoint[];

/**
 * The geometry may be an object or JSON text.
 */
type StoredCourse = { geometry?: unknown } | null | undefined;

const EARTH_DIAMETER_METERS = 12_742_000;
/**
 * About 5.6 m of latitude; the same angle of longitude covers less ground towards the poles.
 */
const ROUTE_JOIN_TOLERANCE_DEGREES = 0.00005;
/** The route passes a checkpoint if one of the route's points is at most this far away from the checkpoint. */
export const LIVE_TRACKING_SNAP_RADIUS_METERS = 35;

/** A latitude or longitude of 0 means an empty field. */
export function readLocation(latitude: unknown, longitude: unknown): RoutePoint | null {
  const lat = toFiniteNumberOrNull(latitude);
  const lng = toFiniteNumberOrNull(longitude);
  return lat && lng ? { lat, lng } : null;
}

export const isOnEarth = ({ lat, lng }: RoutePoint) => Math.abs(lat) <= 90 && Math.abs(lng) <= 180;

function readPositions(positions: unknown): RoutePoint[] {
  if (!Array.isArray(positions)) return [];
  return positions.flatMap((position: unknown) => {
    if (!Array.isArray(position)) return [];
    const lng = toFiniteNumberOrNull(position[0]);
    const lat = toFiniteNumberOrNull(position[1]);
    // Compares with null, so 0 is a valid coordinate here, unlike in `readLocation`.
    return lat === null || lng === null ? [] : [{ lat, lng }];
  });
}

/**
 * Removes only direct repeats: A, A, B, A becomes A, B, A. A circuit thus keeps its closing point.
 */
export function withoutRepeats(route: Route): RoutePoint[] {
  return route.filter(
    ({ lat, lng }, index) => lat !== route[index - 1]?.lat || lng !== route[index - 1]?.lng,
  );
}

/** Parses GeoJSON positions, which have the longitude first. */
export function parseRoutePositions(positions: unknown): RoutePoint[] {
  return withoutRepeats(readPositions(positions));
}

/** Includes repeated points, because the placements of checkpoints refer to point indexes. */
export function readCourseRoutePoints(course: StoredCourse): RoutePoint[] {
  try {
    const geometry: unknown =
      typeof course?.geometry === 'string' ? JSON.parse(course.geometry) : course?.geometry;
    const line = geometry as { type?: unknown; coordinates?: unknown } | null | undefined;
    return line?.type === 'LineString' ? readPositions(line.coordinates) : [];
  } catch {
    // Malformed JSON text counts as a course without a route.
    return [];
  }
}

/** Returns the route for editing, without repeated points. */
export function readCourseRoute(course: StoredCourse): RoutePoint[] {
  return withoutRepeats(readCourseRoutePoints(course));
}

export function toLineStringGeometry(route: Route) {
  return { type: 'LineString', coordinates: route.map(({ lat, lng }) => [lng, lat]) };
}

/**
 * Haversine formula for the great-circle distance. One degree of latitude gives about 111,195 m.
 */
export function haversineDistanceMeters(a: RoutePoint, b: RoutePoint): number {
  const radians = Math.PI / 180;
  const h =
    Math.sin(((b.lat - a.lat) * radians) / 2) ** 2 +
    Math.cos(a.lat * radians) * Math.cos(b.lat * radians) * Math.sin(((b.lng - a.lng) * radians) / 2) ** 2;
  return EARTH_DIAMETER_METERS * Math.atan2(Math.sqrt(h), Math.sqrt(1 - h));
}

/** In metres, not rounded. */
export function cumulativeRouteDistances(route: Route): number[] {
  let sum = 0;
  // The first point is measured against itself and gets 0. Legs of 100 m and 50 m give 0, 100,
  // 150.
  return route.map((point, index) => (sum += haversineDistanceMeters(route[index - 1] ?? point, point)));
}

export function routeLengthMeters(route: Route): number {
  return Math.round(cumulativeRouteDistances(route).at(-1) ?? 0);
}

/**
 * Interpolates linearly between the two route points around the distance. With cumulative
 * distances 0, 100 and 300, a distance of 150 lies a quarter of the way from the second point to
 * the third. Distances outside the route give its first or last point.
 */
export function pointAtCourseDistance(
  route: Route,
  cumulative: readonly number[],
  meters: number,
): RoutePoint | null {
  if (meters <= 0) return route[0] ?? null;
  const index = firstIndexAtLeast(cumulative, meters);
  const [from, to] = [route[index - 1], route[index]];
  if (!from || !to) return route.at(-1) ?? null;

  // The divisor cannot be 0: the search returns the first index that reaches `meters`, so the
  // distance before it is strictly smaller, even among repeated points.
  const share = (meters - cumulative[index - 1]!) / (cumulative[index]! - cumulative[index - 1]!);
  return { lat: from.lat + (to.lat - from.lat) * share, lng: from.lng + (to.lng - from.lng) * share };
}

/**
 * Binary search that needs ascending values. Returns the lowest matching index among equal values,
 * and the array's length if all values are smaller.
 */
function firstIndexAtLeast(ascending: readonly number[], value: number): number {
  let [low, high] = [0, ascending.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (ascending[middle]! < value) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function routeBounds(route: Route) {
  if (route.length === 0) return null;
  const bounds = { north: -Infinity, south: Infinity, east: -Infinity, west: Infinity };
  for (const { lat, lng } of route) {
    bounds.north = Math.max(bounds.north, lat);
    bounds.south = Math.min(bounds.south, lat);
    bounds.east = Math.max(bounds.east, lng);
    bounds.west = Math.min(bounds.west, lng);
  }
  return bounds;
}

/**
 * The middle of the bounding box, which need not lie on the route.
 */
export function routeBoundsCenter(route: Route): RoutePoint | null {
  const bounds = routeBounds(route);
  return bounds && { lat: (bounds.north + bounds.south) / 2, lng: (bounds.east + bounds.west) / 2 };
}

/**
 * Tests each axis separately in degrees, so the area is a box, not a circle in metres.
 */
export function isNearPoint(a: RoutePoint, b: RoutePoint): boolean {
  return Math.max(Math.abs(a.lat - b.lat), Math.abs(a.lng - b.lng)) <= ROUTE_JOIN_TOLERANCE_DEGREES;
}

/**
 * The strict comparison keeps the earliest index on a tie: 5, 2, 2 gives 1.
 */
export function indexOfSmallest(values: readonly number[]): number | null {
  if (values.length === 0) return null;
  return values.reduce((best, value, index) => (value < values[best]! ? index : best), 0);
}

/**
 * Squared differences in degrees only rank the points; they are not distances in metres.
 */
export function nearestRoutePointIndex(point: RoutePoint, route: Route): number | null {
  return indexOfSmallest(route.map(({ lat, lng }) => (lat - point.lat) ** 2 + (lng - point.lng) ** 2));
}

/**
 * Returns several indexes if the route passes the point more than once.
 */
export function routePointIndexesNear(point: RoutePoint, route: Route): number[] {
  return route.flatMap((other, index) => (isNearPoint(point, other) ? [index] : []));
}
