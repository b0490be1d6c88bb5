/*
 * Turns the known segment lengths of a race into an estimated arrival time for each checkpoint.
 * Segments become stretches with a duration, known times spread along these stretches, and the
 * places that remain are guessed from left to right. The result has one time for each place, in
 * the order of the places, which must be the order of the course.
 */
import type { Segment } from '../../renderer/domain/generated/records';
import { segmentDistanceMeters } from '../../renderer/domain/results/pace';
import { CHECKPOINT_TYPE, SEGMENT_DISCIPLINE } from '../../renderer/domain/rules/domainConstants';
import { GUNSHOT_CHECKPOINT } from '../../renderer/domain/rules/segmentRecord';

const MINUTE = 60_000;
/** Used if the distance between two checkpoints is unknown. */
const LEG = 10 * MINUTE;
const TRANSITION = 2 * MINUTE;

/**
 * A discipline that is not listed has no speed, so its segments are ignored.
 */
const AVERAGE_METERS_PER_SECOND: Readonly<Record<string, number>> = {
  [SEGMENT_DISCIPLINE.RUNNING]: 3,
  [SEGMENT_DISCIPLINE.WALKING]: 1.6,
  [SEGMENT_DISCIPLINE.CYCLING]: 8.5,
  [SEGMENT_DISCIPLINE.SWIMMING]: 0.9,
  [SEGMENT_DISCIPLINE.WHEELCHAIR]: 5,
  [SEGMENT_DISCIPLINE.MOTOR_SPORT]: 20,
};

interface RacePlace {
  checkpoint_token: string;
  checkpoint_type?: string | null;
  lap_id?: number | null;
}

/**
 * Here from and to are positions in the list of places, and from is -1 for the gun.
 */
interface Stretch {
  from: number;
  to: number;
  millis: number;
}

/** Estimates when the average participant reaches each checkpoint, in milliseconds after the start. */
export function averageTimes(places: readonly RacePlace[], segments: readonly Segment[]): number[] {
  const stretches = segments.flatMap((segment) => stretchOf(segment, places));
  const times: (number | undefined)[] = places.map(({ checkpoint_type }) =>
    checkpoint_type === CHECKPOINT_TYPE.START ? 0 : undefined,
  );
  propagate(stretches, times);
  // Going in ascending order guarantees that the previous time is known when a place is guessed.
  // Spreading again after each guess lets a real segment length decide the next place before it
  // would be guessed too.
  for (const index of places.keys()) {
    if (times[index] !== undefined) continue;
    times[index] = estimate(times, index, stretches);
    propagate(stretches, times);
  }
  return times as number[];
}

function stretchOf(segment: Segment, places: readonly RacePlace[]): Stretch[] {
  const speed = AVERAGE_METERS_PER_SECOND[segment.discipline ?? ''];
  const meters = segmentDistanceMeters(segment.distance, segment.units);
  // A missing lap counts as lap 0 on both sides. The result is -1 if no place matches.
  const placeOf = (token: unknown, lap: unknown) =>
    places.findIndex((place) => place.checkpoint_token === token && (place.lap_id ?? 0) === (lap ?? 0));
  const isFromGun = segment.checkpoint_from === GUNSHOT_CHECKPOINT.checkpoint_token;
  const from = isFromGun ? -1 : placeOf(segment.checkpoint_from, segment.lap_from);
  const to = placeOf(segment.checkpoint_to, segment.lap_to);
  // The value -1 for from is valid only for the gun. Requiring to > from also drops a segment
  // whose end was not found, since -1 is never greater than from.
  const isKnown = speed && meters > 0 && to > from && (isFromGun || from >= 0);
  return isKnown ? [{ from, to, millis: (meters / speed) * 1000 }] : [];
}

/** Fills in the missing times from the known times and the durations of the stretches. */
function propagate(stretches: readonly Stretch[], times: (number | undefined)[]): void {
  const timeAt = (place: number) => (place < 0 ? 0 : times[place]);
  // Repeats until a pass adds nothing, because a time found late in the list may unlock an earlier
  // stretch. It ends because a known time is never overwritten.
  for (let isNew = true; isNew;) {
    isNew = false;
    for (const { from, to, millis } of stretches) {
      const [start, end] = [timeAt(from), timeAt(to)];
      if (start !== undefined && end === undefined) times[to] = start + millis;
      else if (end !== undefined && start === undefined) times[from] = Math.max(0, end - millis);
      else continue;
      isNew = true;
    }
  }
}

function estimate(
  times: readonly (number | undefined)[],
  index: number,
  stretches: readonly Stretch[],
): number {
  const before = times[index - 1] ?? 0;
  const next = times.findIndex((time, place) => place > index && time !== undefined);
  // Spreads the open places evenly up to the next known time. With 0 before and 50 minutes two
  // places after this one, the result is 0 + 50 / 3, about 17 minutes.
  if (next >= 0) return before + (times[next]! - before) / (next - index + 1);
  // The next discipline starts here, after a transition of unknown length.
  const isAfterTransition = index > 0 && stretches.some(({ from }) => from === index);
  return before + (isAfterTransition ? TRANSITION : LEG);
}
