import type { Race, Segment } from '../generated/records';
import { CHECKPOINT_TOKEN } from '../rules/domainConstants';
import { hasMissingEnd } from '../rules/segmentRecord';
import { raceOrderOverrideGroupIds } from './builderPrimitives';

type SegmentEnds = Pick<Segment, 'checkpoint_from' | 'lap_from' | 'checkpoint_to' | 'lap_to'>;

/**
 * Returns the legs of a course: one segment for each pair of neighbouring points. If there are no readings at the
 * start, the gun counts as the first point.
 */
export function legsOf<Ends extends SegmentEnds>(allSegments: readonly Ends[], race: Race): Ends[] {
  const segments = timedSegments(allSegments, race);
  const links = segments.map(linkOf);
  const points = new Set(links.flatMap(({ from, to }) => (from === GUN ? [to] : [from, to])));
  const course = [GUN, ...[...points].sort((a, b) => lapOf(a) - lapOf(b))];
  return segments.filter((_, index) => {
    const { from, to } = links[index]!;
    return course.indexOf(to) === course.indexOf(from) + 1;
  });
}

/**
 * Removes segments from or to a point that the race no longer passes, because they have no times. If several segments
 * have the same ends, for example because a split has become the new finish, only the first one is kept.
 */
function timedSegments<Ends extends SegmentEnds>(segments: readonly Ends[], race: Race): Ends[] {
  const timed = segments.filter((segment) => !hasMissingEnd(segment, race));
  const links = timed.map(linkOf);
  return timed.filter((_, index) => {
    const { from, to } = links[index]!;
    return index === links.findIndex((link) => link.from === from && link.to === to);
  });
}

const GUN = '-1 gun';
const pointOf = (lap: SegmentEnds['lap_to'], checkpoint: SegmentEnds['checkpoint_to']) =>
  `${lap ?? 0} ${checkpoint}`;
const lapOf = (point: string) => parseInt(point);
const linkOf = ({ checkpoint_from, lap_from, checkpoint_to, lap_to }: SegmentEnds) => ({
  from: checkpoint_from === CHECKPOINT_TOKEN.GUNSHOT ? GUN : pointOf(lap_from, checkpoint_from),
  to: pointOf(lap_to, checkpoint_to),
});

/**
 * Removes segments whose time is the sum of other segments. This leaves the legs. Where a leg is missing, it leaves
 * longer segments.
 */
function withoutCombined(segments: readonly Segment[]): Segment[] {
  const links = segments.map(linkOf);
  const ends = new Set(links.map(({ to }) => to));
  const start = links.find(({ from }) => lapOf(from) === 0 && !ends.has(from))?.from;
  const onwards = [...links, ...(start ? [{ from: GUN, to: start }] : [])]
    .filter(({ from, to }) => lapOf(from) < lapOf(to))
    .sort((a, b) => lapOf(a.from) - lapOf(b.from));

  return segments.filter((_, index) => {
    const { from, to } = links[index]!;
    const reached = new Set([from]);
    for (const link of onwards) {
      const isDirect = link.from === from && link.to === to;
      if (!isDirect && reached.has(link.from)) reached.add(link.to);
    }
    return from === to || !reached.has(to);
  });
}

const MAX_UNFILTERED_SEGMENTS = 12;

/**
 * Returns the segments that are shown for every participant. The race dialog proposes a segment between any two points,
 * which makes 54 for a marathon with eight splits. If there are so many segments, only these are shown:
 * - the legs, because all other segments are combinations of legs
 * - segments that are used for ranking
 * - segments with a distance, such as the bike leg of a triathlon with laps
 */
export function mainSegments(segments: Segment[], race: Race): Segment[] {
  const isForRanking = (segment: Segment) =>
    segment.race_order_segment || raceOrderOverrideGroupIds(segment).length > 0;
  // Segments with a distance come first, because only they have a pace.
  const preferred = [...segments.filter(({ distance }) => distance), ...segments.filter(isForRanking)];
  const timed = timedSegments([...preferred, ...segments], race);
  const uncombined = segments.length > MAX_UNFILTERED_SEGMENTS ? withoutCombined(timed) : timed;
  return segments.filter(
    (segment) =>
      isForRanking(segment) || uncombined.includes(segment) || (segment.distance && timed.includes(segment)),
  );
}
