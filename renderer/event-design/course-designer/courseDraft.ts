/*
 * Builds the editable draft of a race's course from stored records and answers questions about it.
 * Reading a draft merges the race's checkpoint entries with the event's checkpoints into one list
 * without duplicates, and replaces missing course values with defaults. The remaining functions
 * leave the draft unchanged: they find checkpoints near a position, match checkpoints to route
 * points, choose which points get a handle, and format labels.
 */
import {
  haversineDistanceMeters,
  indexOfSmallest,
  isNearPoint,
  LIVE_TRACKING_SNAP_RADIUS_METERS,
  nearestRoutePointIndex,
  readCourseRoute,
  readLocation,
  type Route,
  type RoutePoint,
} from '../../domain/course/route';
import { decimalText } from '../../domain/formats/pageLocale';
import type { Checkpoint, Race } from '../../domain/generated/records';
import { clamp } from '../../domain/rules/clamp';
import { normalizeEnumToken, toFiniteNumberOrNull, trimToNull } from '../../domain/rules/recordValues';
import { MAX_MAP_ZOOM } from '../../ui/map/mapView';

export const MAX_ROUTE_HANDLES = 200;
const SOURCE_TYPES = ['DRAWN', 'GPX', 'KML'] as const;

export interface CourseCheckpointDraft {
  checkpoint_token: string;
  name: string;
  /**
   * True exactly when `raceCheckpointIds` has at least one entry.
   */
  usedInSelectedRace: boolean;
  /** One entry for each time that the race passes the checkpoint. `checkpoint_types` has the same order. */
  raceCheckpointIds: string[];
  checkpoint_types: string[];
  location: RoutePoint | null;
}

export interface CourseDraft {
  routePoints: Route;
  sourceType: (typeof SOURCE_TYPES)[number];
  sourceFilename: string;
  defaultLocation: string;
  defaultCenter: RoutePoint | null;
  /**
   * A whole number from 1 to `MAX_MAP_ZOOM`, or null if none is stored.
   */
  defaultZoom: number | null;
  /** The checkpoints of the race come first, in race order. */
  checkpoints: readonly CourseCheckpointDraft[];
}

export function readCourseDraft(
  race: Race | undefined,
  eventCheckpoints: readonly Checkpoint[],
): CourseDraft {
  // May be undefined, as may the race. Each value below then gets its default: source type
  // `DRAWN`, empty texts, and null for center and zoom.
  const course = race?.course;
  const lat = toFiniteNumberOrNull(course?.default_center?.latitude);
  const lng = toFiniteNumberOrNull(course?.default_center?.longitude);
  const zoom = toFiniteNumberOrNull(course?.default_zoom);
  return {
    routePoints: readCourseRoute(course),
    sourceType: SOURCE_TYPES.find((type) => type === normalizeEnumToken(course?.source_type)) ?? 'DRAWN',
    sourceFilename: course?.source_filename ?? '',
    defaultLocation: course?.default_location ?? '',
    defaultCenter: lat === null || lng === null ? null : { lat, lng },
    defaultZoom: zoom === null ? null : clamp(Math.round(zoom), 1, MAX_MAP_ZOOM),
    checkpoints: race ? buildCourseCheckpointDrafts(race, eventCheckpoints) : [],
  };
}

export function buildCourseCheckpointDrafts(
  race: Race,
  eventCheckpoints: readonly Checkpoint[],
): CourseCheckpointDraft[] {
  // Remembers each entry's position in the race before entries are filtered by checkpoint, because
  // fallback names and ids are built from it.
  const entries = (race.checkpoints ?? []).map((entry, index) => ({ ...entry, index }));
  // Race entries come first, and the set below keeps the first occurrence of each token, which
  // gives the promised order. `|| []` drops entries without a token. For example, race entries
  // line, km, line and event checkpoints spare, line, km give line, km, spare.
  const tokens = [...entries, ...eventCheckpoints].flatMap((each) => each.checkpoint_token || []);
  return [...new Set(tokens)].map((checkpoint_token) => {
    const passes = entries.filter((entry) => entry.checkpoint_token === checkpoint_token);
    // Gives -1 for a checkpoint that only the race knows. `stored` is then undefined, and the
    // values have to come from the race entry.
    const index = eventCheckpoints.findIndex((each) => each.checkpoint_token === checkpoint_token);
    const stored = eventCheckpoints[index];
    const snapped = passes.map(({ placement }) =>
      readLocation(placement?.snapped_latitude, placement?.snapped_longitude),
    );
    // An unnamed checkpoint is numbered by its position in the event list, or by its first pass in
    // the race if the event does not have it. The checkpoint's own coordinates take priority over
    // a snapped placement. A pass without an id gets one from token and position, such as
    // `line:0`, so that two passes of one checkpoint stay distinct.
    return {
      checkpoint_token,
      name: stored?.name || `Checkpoint ${(stored ? index : passes[0]!.index) + 1}`,
      usedInSelectedRace: passes.length > 0,
      raceCheckpointIds: passes.map(
        (pass) => trimToNull(pass.race_checkpoint_id) ?? `${checkpoint_token}:${pass.index}`,
      ),
      checkpoint_types: passes.map((pass) => normalizeEnumToken(pass.checkpoint_type)),
      location: readLocation(stored?.latitude, stored?.longitude) ?? snapped.find(Boolean) ?? null,
    };
  });
}

export function formatCheckpointTypeLabel({ checkpoint_types: types }: CourseCheckpointDraft): string {
  // Blank types are ignored here but still count as passes below. START and FINISH give `START /
  // FINISH`, two INTERMEDIATE passes give `INTERMEDIATE x2`, and no type at all gives
  // `Checkpoint`.
  const distinct = [...new Set(types.filter(Boolean))];
  if (distinct.length > 1) return distinct.join(' / ');
  return `${distinct[0] ?? 'Checkpoint'}${types.length > 1 ? ` x${types.length}` : ''}`;
}

/**
 * Returns the route point nearest to the checkpoint, however far away it is. Returns null if the race does not use the
 * checkpoint.
 */
export function assignedPointIndex(
  { usedInSelectedRace, location }: CourseCheckpointDraft,
  route: Route,
): number | null {
  return usedInSelectedRace && location && route.length >= 2 ? nearestRoutePointIndex(location, route) : null;
}

/** Returns the nearest checkpoint's location if it is within the snap radius, otherwise the point itself. */
export function snapToCheckpoint(point: RoutePoint, { checkpoints }: CourseDraft): RoutePoint {
  const close = checkpoints
    .flatMap(({ location }) => location ?? [])
    .filter((location) => haversineDistanceMeters(point, location) <= LIVE_TRACKING_SNAP_RADIUS_METERS);
  // If nothing is in range, `close` is empty, so index 0 finds nothing and the point itself is
  // returned.
  return (
    close[indexOfSmallest(close.map((location) => haversineDistanceMeters(point, location))) ?? 0] ?? point
  );
}

export function checkpointsNear(point: RoutePoint, { checkpoints }: CourseDraft): CourseCheckpointDraft[] {
  return checkpoints.filter(({ location }) => location && isNearPoint(point, location));
}

/** Returns the route points that get a handle. On a long route, the handles are evenly spaced. */
export function sampleHandleIndexes(count: number): number[] {
  if (count <= MAX_ROUTE_HANDLES) return Array.from({ length: count }, (_, index) => index);
  // Spreads 200 handles from the first to the last point, both included. With 1000 points, step 1
  // gives 999 / 199, about 5.02, so point 5, and step 199 gives point 999.
  return Array.from({ length: MAX_ROUTE_HANDLES }, (_, step) =>
    Math.round((step * (count - 1)) / (MAX_ROUTE_HANDLES - 1)),
  );
}

export function formatCourseDistance(meters: number): string {
  // Rounds to whole metres before converting: 12345.6 m becomes 12346 m, then 12.346. Zero and NaN
  // both give `0 km`.
  return meters ? `${decimalText(Math.round(meters) / 1000, 2)} km` : '0 km';
}
