import type { Checkpoint, Race, RaceCheckpoint } from '../generated/records';
import { CFG } from '../rules/domainConstants';
import {
  indexCheckpointsByToken,
  normalizeEnumToken,
  toFiniteNumberOrNull,
  trimToNull,
} from '../rules/recordValues';
import {
  haversineDistanceMeters,
  LIVE_TRACKING_SNAP_RADIUS_METERS,
  nearestRoutePointIndex,
  pointAtCourseDistance,
  readLocation,
  type Route,
  type RoutePoint,
} from './route';

/** Minimum distance along the route between two crossings of the same mat. */
const MIN_LAP_METERS = 100;
/**
 * If a road is used in both directions, the recorded route has two lines along it. This is the maximum distance between
 * them.
 */
const ROAD_WIDTH_METERS = 10;

export type Translate = (key: string, values?: Record<string, unknown>) => string;
type SplitType = 'START' | 'INTERMEDIATE' | 'FINISH';

export interface MeasuredRoute {
  routePoints: Route;
  cumulativeDistances: readonly number[];
}

export interface CheckpointSources {
  race: Partial<Race> | null | undefined;
  eventCheckpoints?: readonly Checkpoint[];
  /** One row per checkpoint of the race, in the same order. */
  checkpointProgressRows?: readonly { crossedCount?: number | null; notCrossedCount?: number | null }[];
}

interface RaceEntry {
  id: string;
  raceCheckpointId: string;
  checkpointToken: string | null;
  checkpointName: string;
  splitType: SplitType;
  lapId: number | null;
  /** The checkpoint's index among all checkpoints of the race, including checkpoints that are not on the map. */
  order: number;
  crossedCount: number;
  notCrossedCount: number | null;
}

export interface CheckpointCandidate extends RaceEntry {
  point: RoutePoint | null;
  /** All distances at which the route passes the checkpoint, in ascending order. */
  candidateCourseDistances: number[];
  /**
   * The distances on the road where the operator placed the checkpoint. Does not include distances on parallel roads.
   */
  chosenCourseDistances: number[];
}

export interface LiveTrackingCheckpoint extends RaceEntry {
  point: RoutePoint;
  courseDistanceMeters: number;
}

export interface LiveTrackingCheckpointGroup {
  id: string;
  point: RoutePoint;
  checkpointToken: string | null;
  items: LiveTrackingCheckpoint[];
}

export const isFinish = ({ splitType, lapId }: RaceEntry) =>
  splitType === 'FINISH' || lapId === CFG.LAP_FINISH;

/** Returns the race's checkpoints in the order in which participants cross them. */
export function collectTrackingCheckpoints(
  { race, eventCheckpoints, checkpointProgressRows }: CheckpointSources,
  route: MeasuredRoute,
  t: Translate,
): CheckpointCandidate[] {
  const byToken = indexCheckpointsByToken(eventCheckpoints);
  const entries: readonly (RaceCheckpoint & { name?: string | null })[] = race?.checkpoints ?? [];
  return entries
    .map((entry, index) => ({ entry, index, lapId: toFiniteNumberOrNull(entry.lap_id) }))
    .sort((a, b) => (a.lapId ?? a.index) - (b.lapId ?? b.index))
    .map(({ entry, index, lapId }, order) => {
      const raceCheckpointId =
        trimToNull(entry.race_checkpoint_id) ?? `${trimToNull(race?.race_token) ?? 'race'}:${index}`;
      const checkpointToken = trimToNull(entry.checkpoint_token);
      const checkpoint = byToken.get(checkpointToken ?? '');
      const progress = checkpointProgressRows?.[index];
      return {
        id: `${raceCheckpointId}:${order}`,
        raceCheckpointId,
        checkpointToken,
        checkpointName:
          checkpoint?.name ||
          entry.name ||
          checkpointToken ||
          t('Checkpoint {{value}}', { value: index + 1 }),
        splitType: resolveSplitType(entry, order, entries.length),
        lapId,
        order,
        crossedCount: progress?.crossedCount ?? 0,
        notCrossedCount: progress?.notCrossedCount ?? null,
        ...locate(entry, checkpoint, route),
      };
    });
}

function resolveSplitType(entry: RaceCheckpoint, order: number, count: number): SplitType {
  const type = normalizeEnumToken(entry.checkpoint_type);
  if (type === 'START' || type === 'INTERMEDIATE' || type === 'FINISH') return type;
  if (entry.lap_id === CFG.LAP_START) return 'START';
  if (entry.lap_id === CFG.LAP_FINISH) return 'FINISH';
  if (order === 0) return 'START';
  return order === count - 1 ? 'FINISH' : 'INTERMEDIATE';
}

function locate({ placement }: RaceCheckpoint, checkpoint: Checkpoint | undefined, route: MeasuredRoute) {
  const { routePoints, cumulativeDistances } = route;
  const pin =
    readLocation(placement?.snapped_latitude, placement?.snapped_longitude) ??
    readLocation(checkpoint?.latitude, checkpoint?.longitude);
  const exact = assignedMeters(placement, pin, route);
  const point =
    pin ??
    (exact === undefined ? null : pointAtCourseDistance(routePoints, cumulativeDistances, Math.round(exact)));

  const passes = point ? routeDistancesNearPoint(point, route) : [];
  const nearest = Math.min(...passes.map(({ away }) => away));
  const chosen = passes.filter(({ away }) => away <= nearest + ROAD_WIDTH_METERS);
  const toDistances = (some: typeof passes) => {
    const meters = some.map((pass) => pass.meters).concat(exact ?? []);
    return [...new Set(meters.map(Math.round))].sort((a, b) => a - b);
  };
  return { point, candidateCourseDistances: toDistances(passes), chosenCourseDistances: toDistances(chosen) };
}

/**
 * Returns the checkpoint's distance that is stored with the course. If only the nearest route point is stored, searches
 * for the nearest point again, because the checkpoint may have been moved since then.
 */
function assignedMeters(
  placement: RaceCheckpoint['placement'],
  pin: RoutePoint | null,
  { routePoints, cumulativeDistances }: MeasuredRoute,
): number | undefined {
  const stored = toFiniteNumberOrNull(placement?.course_distance_meters);
  if (stored !== null && stored >= 0) return stored;
  const index = placement?.route_point_index ?? -1;
  const isPinned = pin !== null && routePoints[index] !== undefined;
  return cumulativeDistances[isPinned ? nearestRoutePointIndex(pin, routePoints)! : index];
}

function routeDistancesNearPoint(point: RoutePoint, { routePoints, cumulativeDistances }: MeasuredRoute) {
  return routePoints
    .map((other, index) => ({
      meters: cumulativeDistances[index]!,
      away: haversineDistanceMeters(point, other),
    }))
    .filter(({ away }) => away <= LIVE_TRACKING_SNAP_RADIUS_METERS);
}

/**
 * Places each checkpoint at the first point after the previous checkpoint where the route passes it.
 * - Some checkpoints are placed from the end of the route instead: see `isPlacedFromFinish`.
 * - A point on a parallel road is used only if the race uses the mat more than once, or if the order of the checkpoints
 *   requires it.
 */
export function placeTrackingCheckpoints(
  candidates: readonly CheckpointCandidate[],
): LiveTrackingCheckpoint[] {
  const latest = latestCourseDistances(candidates);
  const placed: LiveTrackingCheckpoint[] = [];
  for (const [index, candidate] of candidates.entries()) {
    const { candidateCourseDistances: distances, chosenCourseDistances, point, ...entry } = candidate;
    const before = placed.at(-1);
    const floor = before?.courseDistanceMeters ?? -Infinity;
    const atSameMat = candidates.filter(({ checkpointToken }) => checkpointToken === entry.checkpointToken);
    const fromFinish = isPlacedFromFinish(candidate, atSameMat, candidates)
      ? distances.find((meters) => meters >= floor && meters === latest[index])
      : undefined;
    const isSameMat = entry.checkpointToken !== null && entry.checkpointToken === before?.checkpointToken;
    const nextLap = isSameMat ? distances.find((meters) => meters > floor + MIN_LAP_METERS) : undefined;
    const isNamedOnce = atSameMat.length === 1;
    const chosen = isNamedOnce
      ? chosenCourseDistances.find((meters) => meters >= floor && meters <= latest[index]!)
      : undefined;
    const courseDistanceMeters =
      fromFinish ?? nextLap ?? chosen ?? distances.find((meters) => meters >= floor) ?? distances.at(-1);
    if (point && courseDistanceMeters !== undefined) placed.push({ ...entry, point, courseDistanceMeters });
  }
  return placed;
}

/**
 * Whether a checkpoint is placed from the end of the route. This applies to the finish, and to earlier laps over the
 * finish mat. Otherwise, a start close to the finish would be mistaken for a lap over the finish mat. If start and
 * finish use the same mat, laps are placed from the start.
 */
function isPlacedFromFinish(
  candidate: CheckpointCandidate,
  atSameMat: readonly CheckpointCandidate[],
  candidates: readonly CheckpointCandidate[],
): boolean {
  const finish = candidates.findLast(isFinish);
  const isStartMat = atSameMat.some(({ splitType }) => splitType === 'START');
  return candidate === finish || (!isStartMat && atSameMat.some((each) => each === finish));
}

/**
 * Returns the greatest distance at which each checkpoint can be placed so that all later checkpoints still fit on the
 * route.
 */
function latestCourseDistances(candidates: readonly CheckpointCandidate[]): number[] {
  const latest: number[] = [];
  let limit = Infinity;
  let next: CheckpointCandidate | undefined;
  for (const candidate of candidates.toReversed()) {
    const isLapBefore = next?.checkpointToken && next.checkpointToken === candidate.checkpointToken;
    const maxMeters = isLapBefore ? limit - MIN_LAP_METERS : limit;
    limit = candidate.candidateCourseDistances.findLast((meters) => meters <= maxMeters) ?? limit;
    latest.unshift(limit);
    next = candidate;
  }
  return latest;
}

export function groupCheckpointsByPoint(
  ordered: readonly LiveTrackingCheckpoint[],
): LiveTrackingCheckpointGroup[] {
  const groups = new Map<string, LiveTrackingCheckpointGroup>();
  for (const item of ordered) {
    const { point, checkpointToken } = item;
    const id = `${point.lat.toFixed(6)}:${point.lng.toFixed(6)}`;
    const group = groups.get(id) ?? { id, point, checkpointToken, items: [] };
    group.items.push(item);
    groups.set(id, group);
  }
  return [...groups.values()];
}
