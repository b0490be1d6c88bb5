/*
 * Joins the lines of a GeoJSON document into one ordered route, or throws if that is impossible.
 * Lines are collected from nested features and collections, and a single usable line is returned
 * directly. With several, the line ends are first grouped by place to detect branches and pick a
 * start. The remaining lines are then chained end to end, whatever their direction or order.
 */
import { isNearPoint, parseRoutePositions, withoutRepeats, type RoutePoint } from './route';

const NO_LINE = 'The imported file does not contain a valid route line.';
const BRANCHED = 'The imported file has branched segments. Please upload or draw a single linear course.';
const DISCONNECTED =
  'The imported file contains disconnected route segments. Please upload one continuous course.';
const AMBIGUOUS = 'The imported file is ambiguous. Please simplify it to one ordered route before importing.';

type Line = RoutePoint[];

interface LineEnd {
  line: Line;
  point: RoutePoint;
  isStart: boolean;
}

/** Throws an error with a message for the operator if the lines do not form one route. */
export function buildRouteFromGeoJson(document: unknown): RoutePoint[] {
  // Repeats are already removed, so a line of two identical positions has one point left and is
  // dropped.
  const lines = linesOf(document).filter((line) => line.length >= 2);
  if (lines.length === 0) throw new Error(NO_LINE);
  if (lines.length === 1) return lines[0]!;

  const first = firstEndOf(lines);
  // Copies before reversing, because `reverse` changes the array in place. The pool finds used
  // lines by identity.
  const pieces = [first.isStart ? first.line : [...first.line].reverse()];
  let pool = lines.filter((line) => line !== first.line);
  while (pool.length > 0) {
    const end = pieces.at(-1)!.at(-1)!;
    // A second line that touches the current end leaves no single way to continue.
    const [next, rival] = pool.filter((line) => isNearPoint(line[0]!, end) || isNearPoint(line.at(-1)!, end));
    if (!next) throw new Error(DISCONNECTED);
    if (rival) throw new Error(AMBIGUOUS);
    // Drops the joint, which the previous piece already contains. The two points may differ within
    // the tolerance, so `withoutRepeats` might not catch them. A-B-C and E-D-C become A, B, C, D,
    // E.
    pieces.push((isNearPoint(next[0]!, end) ? next : [...next].reverse()).slice(1));
    pool = pool.filter((line) => line !== next);
  }
  return withoutRepeats(pieces.flat());
}

function linesOf(node: unknown): Line[] {
  const { type, features, geometry, geometries, coordinates } = (node ?? {}) as Record<string, unknown>;
  const list = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);
  switch (type) {
    case 'FeatureCollection':
      return list(features).flatMap(linesOf);
    case 'Feature':
      return linesOf(geometry);
    case 'GeometryCollection':
      return list(geometries).flatMap(linesOf);
    case 'LineString':
      return [parseRoutePositions(coordinates)];
    case 'MultiLineString':
      return list(coordinates).map(parseRoutePositions);
    default:
      return [];
  }
}

/**
 * Returns the first line end that touches no other line. A circuit has no such end, so the start of the first line is
 * returned.
 */
function firstEndOf(lines: readonly Line[]): LineEnd {
  const ends = lines.flatMap((line) => [
    { line, point: line[0]!, isStart: true },
    { line, point: line.at(-1)!, isStart: false },
  ]);
  const junctions: LineEnd[][] = [];
  for (const end of ends) {
    const junction = junctions.find(([first]) => isNearPoint(first!.point, end.point));
    if (junction) junction.push(end);
    else junctions.push([end]);
  }
  // Two ends at one place form a joint; a third makes a fork.
  if (junctions.some((junction) => junction.length > 2)) throw new Error(BRANCHED);

  const freeEnds = junctions.filter((junction) => junction.length === 1).flat();
  // One open chain has two free ends, while two separate chains have four. A separate circuit adds
  // none and is only noticed during chaining.
  if (freeEnds.length > 2) throw new Error(DISCONNECTED);
  return freeEnds[0] ?? ends[0]!;
}
