import type { Segment } from '../generated/records';
import { CHECKPOINT_TOKEN } from '../rules/domainConstants';
import { raceOrderOverrideGroupIds } from './builderPrimitives';

type SegmentEnds = Pick<Segment, 'checkpoint_from' | 'lap_from' | 'checkpoint_to' | 'lap_to'>;

const GUN = '-1 gun';
const pointOf = (lap: SegmentEnds['lap_to'], checkpoint: SegmentEnds['checkpoint_to']) =>
  `${lap ?? 0} ${checkpoint}`;
const lapOf = (point: string) => parseInt(point);

/**
 * The segments whose times the others do not tell when they are joined: those between neighbouring points, and where
 * these are missing, longer ones. The gun counts as a point of its own where nobody is read at the start.
 */
export function legsOf<Ends extends SegmentEnds>(segments: readonly Ends[]): Ends[] {
  const links = segments.map(({ checkpoint_from, lap_from, checkpoint_to, lap_to }) => ({
    from: checkpoint_from === CHECKPOINT_TOKEN.GUNSHOT ? GUN : pointOf(lap_from, checkpoint_from),
    to: pointOf(lap_to, checkpoint_to),
  }));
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
