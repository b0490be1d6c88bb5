import type { Checkpoint, RaceCheckpointInput, RaceSegmentDraftInput } from '../generated/records';
import { CFG } from '../rules/domainConstants';
import { normalizeEnumToken, toFiniteNumberOrNull, trimToNull } from '../rules/recordValues';

export type CoursePointEntry = RaceCheckpointInput & {
  name?: string | null;
  course_distance_meters?: number | null;
};

interface CoursePoint {
  checkpoint_token: string;
  lap_id: number;
  checkpoint_type: string;
  name: string;
  course_distance_meters: number | null;
}

const GUN: CoursePoint = {
  checkpoint_token: CFG.CHECKPOINT_TOKEN_GUNSHOT,
  lap_id: CFG.LAP_START,
  checkpoint_type: CFG.CHECKPOINT_TYPE_START,
  name: 'GUNSHOT',
  course_distance_meters: 0,
};

const MAX_NAME_LENGTH = 15;
const MAX_NAME_PART_LENGTH = 6;

/**
 * Creates a segment for each interval that can be timed. Exactly one of them is the race-order segment. Throws
 * "UnableToCreateUniqueSegmentName" if too many checkpoints have the same name.
 */
export function generateDefaultSegments({
  race,
  eventCheckpoints = [],
}: {
  race: { checkpoints?: readonly CoursePointEntry[] | null } | null | undefined;
  eventCheckpoints?: readonly Checkpoint[] | null;
}): RaceSegmentDraftInput[] {
  const points = coursePoints(race?.checkpoints, eventCheckpoints ?? []);
  const finish = points.find(
    (point) => point.checkpoint_type === 'FINISH' || point.lap_id === CFG.LAP_FINISH,
  );
  if (!finish) return [];

  const takenNames = new Set<string>();
  const segments = pointPairs(points).map(([from, to], index) =>
    buildDefaultSegment({
      name: uniqueName(segmentName(from, to, finish), takenNames),
      order: index + 1,
      fromCheckpoint: from,
      toCheckpoint: to,
    }),
  );
  const raceOrderSegment =
    segments.find((segment) => segment.name === 'chip-time') ??
    segments.find((segment) => segment.name === 'gun-time') ??
    segments.find((segment) => endsAt(segment, finish));
  if (raceOrderSegment) raceOrderSegment.race_order_segment = true;
  return segments;
}

function buildDefaultSegment({
  name,
  order,
  fromCheckpoint: from,
  toCheckpoint: to,
  race_order_segment = false,
}: {
  name: string;
  order: number;
  fromCheckpoint: CoursePoint;
  toCheckpoint: CoursePoint;
  race_order_segment?: boolean;
}): RaceSegmentDraftInput {
  const distance = distanceBetween(from, to);
  return {
    client_segment_id: [from.checkpoint_token, from.lap_id, to.checkpoint_token, to.lap_id].join('|'),
    name,
    order,
    checkpoint_from: from.checkpoint_token,
    lap_from: from.lap_id,
    checkpoint_to: to.checkpoint_token,
    lap_to: to.lap_id,
    discipline: 'NONE',
    distance,
    units: distance > 0 ? 'METERS' : 'NONE',
    race_order_segment,
    show_relative_positions: false,
    show_pace: false,
    show_accumulated_time: false,
  };
}

function distanceBetween(from: CoursePoint, to: CoursePoint): number {
  if (from.course_distance_meters === null || to.course_distance_meters === null) return 0;
  return Math.max(0, Math.round(to.course_distance_meters - from.course_distance_meters));
}

function coursePoints(
  entries: readonly CoursePointEntry[] | null | undefined,
  eventCheckpoints: readonly Checkpoint[],
): CoursePoint[] {
  if (!Array.isArray(entries)) return [];
  const points = (entries as CoursePointEntry[]).map((entry, index) => {
    const token = trimToNull(entry?.checkpoint_token) ?? '';
    const eventCheckpoint = eventCheckpoints.find(
      (checkpoint) => trimToNull(checkpoint.checkpoint_token) === token,
    );
    return {
      checkpoint_token: token,
      lap_id: Math.trunc(toFiniteNumberOrNull(entry?.lap_id) ?? index),
      checkpoint_type: normalizeEnumToken(entry?.checkpoint_type),
      name: trimToNull(entry?.name) ?? trimToNull(eventCheckpoint?.name) ?? token,
      course_distance_meters:
        toFiniteNumberOrNull(entry?.course_distance_meters) ??
        toFiniteNumberOrNull(entry?.placement?.course_distance_meters),
    };
  });
  return points.filter((point) => point.checkpoint_token !== '').sort((a, b) => a.lap_id - b.lap_id);
}

/** Returns the intervals from the gun to each point, and from each point to all later points. */
function pointPairs(points: CoursePoint[]): [CoursePoint, CoursePoint][] {
  const ends = points.filter((point) => ['INTERMEDIATE', 'FINISH'].includes(point.checkpoint_type));
  const starts = points.filter((point) => ['START', 'INTERMEDIATE'].includes(point.checkpoint_type));
  const position = (point: CoursePoint) => points.findIndex((other) => isSamePoint(point, other));
  return [
    ...ends.map((to): [CoursePoint, CoursePoint] => [GUN, to]),
    ...starts.flatMap((from) =>
      ends.filter((to) => position(to) > position(from)).map((to): [CoursePoint, CoursePoint] => [from, to]),
    ),
  ];
}

function isSamePoint(a: CoursePoint, b: CoursePoint): boolean {
  return a.checkpoint_token === b.checkpoint_token && a.lap_id === b.lap_id;
}

function endsAt(segment: RaceSegmentDraftInput, point: CoursePoint): boolean {
  return segment.checkpoint_to === point.checkpoint_token && segment.lap_to === point.lap_id;
}

function segmentName(from: CoursePoint, to: CoursePoint, finish: CoursePoint): string {
  const isToFinish = isSamePoint(to, finish);
  if (isToFinish && from === GUN) return 'gun-time';
  if (isToFinish && from.checkpoint_type === 'START' && from.lap_id === CFG.LAP_START) return 'chip-time';

  const fromPart = from === GUN ? 'gun' : shortForm(from.name, 'from');
  return `${fromPart}-${isToFinish ? 'finish' : shortForm(to.name, 'to')}`;
}

/** "Intermediate 1" becomes "intrmd". */
function shortForm(name: string, fallback: string): string {
  const text = withDashes(name || fallback, /[^a-z0-9]+/g);
  if (text.length <= MAX_NAME_PART_LENGTH) return text || fallback;

  const words = text.split('-').map((word) => {
    return word.length <= 3 ? word : word.charAt(0) + word.slice(1).replace(/[aeiou]/g, '');
  });
  return withoutEndDashes(words.join('-').slice(0, MAX_NAME_PART_LENGTH)) || fallback;
}

function uniqueName(name: string, taken: Set<string>): string {
  const base =
    withoutEndDashes(withDashes(name || 'segment', /[^a-z0-9-]+/g).slice(0, MAX_NAME_LENGTH)) || 'segment';
  for (let attempt = 1; attempt <= 999; attempt += 1) {
    const suffix = attempt === 1 ? '' : `-${attempt}`;
    const candidate = base.slice(0, MAX_NAME_LENGTH - suffix.length) + suffix;
    if (taken.has(candidate)) continue;
    taken.add(candidate);
    return candidate;
  }
  throw new Error('UnableToCreateUniqueSegmentName');
}

function withDashes(text: string, others: RegExp): string {
  return text.trim().toLowerCase().replace(others, '-').replace(/^-+/, '').replace(/-+$/, '');
}

function withoutEndDashes(text: string): string {
  return text.replace(/-+$/, '');
}
