import type { Segment } from '../generated/records';
import { CHECKPOINT_TOKEN } from '../rules/domainConstants';
import { raceOrderOverrideGroupIds } from './builderPrimitives';

type SegmentEnds = Pick<Segment, 'checkpoint_from' | 'lap_from' | 'checkpoint_to' | 'lap_to'>;

const GUN = 0;

/** The segments between neighbouring points of the course. The gun counts as one where nobody is read at the start. */
export function legsOf<Ends extends SegmentEnds>(segments: readonly Ends[]): Ends[] {
  const pointFrom = ({ checkpoint_from, lap_from }: Ends) => `${lap_from ?? 0} ${checkpoint_from}`;
  const pointTo = ({ checkpoint_to, lap_to }: Ends) => `${lap_to ?? 0} ${checkpoint_to}`;
  const isFromGun = (segment: Ends) => segment.checkpoint_from === CHECKPOINT_TOKEN.GUNSHOT;
  const points = segments.flatMap((segment) =>
    isFromGun(segment) ? [pointTo(segment)] : [pointFrom(segment), pointTo(segment)],
  );
  const course = [...new Set(points)].sort((a, b) => parseInt(a) - parseInt(b));
  const places = new Map(course.map((point, index) => [point, GUN + 1 + index]));
  return segments.filter((segment) => {
    const from = isFromGun(segment) ? GUN : places.get(pointFrom(segment))!;
    return places.get(pointTo(segment)) === from + 1;
  });
}

const MANY = 12;

/**
 * The segments that are told of everybody. The race dialog proposes one between any two points, 54 for a marathon with
 * eight splits: of so many only the legs and those that rank, which tell the rest.
 */
export function mainSegments(segments: Segment[]): Segment[] {
  if (segments.length <= MANY) return segments;
  const legs = new Set(legsOf(segments));
  return segments.filter(
    (segment) =>
      segment.race_order_segment || raceOrderOverrideGroupIds(segment).length > 0 || legs.has(segment),
  );
}
