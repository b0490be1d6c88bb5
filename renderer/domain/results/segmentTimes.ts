/*
 * Measures how long a contender takes between the two ends of a segment. The constructor turns the
 * segment ends into numbered reading points and hands them to one shared `CourseReadings`, which
 * `update` feeds with passings. `startOf` works out when a participant starts, and `intervalOver`
 * takes that result for segments that begin at the gun. For other segments, both ends come from
 * the readings.
 */
import { formatWallClock } from '../formats/wallClock';
import type { Passing, Segment } from '../generated/records';
import { CHECKPOINT_TOKEN } from '../rules/domainConstants';
import { getGroupOffsetMillisForInterval } from '../rules/raceTimeCalculation';
import { participantStartMillis, type ResultParticipant } from './builderPrimitives';
import type { Contenders } from './contenders';
import { CourseReadings, type ReadingPoint } from './courseReadings';

export interface SegmentInterval {
  start_timestamp: string | null;
  end_timestamp: string | null;
  /** Does not include penalty or reward. Can be negative. */
  millis: number | null;
}

interface OwnStart {
  instant: number;
  text: string;
  /** Undefined for participants who start at the gun. */
  individualStartTime?: string;
}

/** The earliest valid reading at each end of a segment counts. */
export class SegmentClock {
  private readonly readings: CourseReadings;
  private readonly gun: OwnStart;
  /** The point numbers of the start and end of each segment. `from` is null if the segment begins at the gun. */
  private readonly ends: ReadonlyMap<Segment, { from: number | null; to: number }>;

  constructor(raceStart: number, segments: readonly Segment[], contenders: Contenders) {
    this.gun = { instant: raceStart, text: formatWallClock(raceStart) };
    const points: ReadingPoint[] = [];
    const numbers = new Map<string, number>();
    // Segments that share a checkpoint and lap share one point. If one segment ends where the next
    // begins, both get the same number.
    const pointOf = (checkpoint: Segment['checkpoint_to'], lap: Segment['lap_to']) => {
      const key = JSON.stringify([checkpoint, lap]);
      if (!numbers.has(key)) {
        // The number is taken before the push, so it equals the index of the point in `points`.
        numbers.set(key, points.length);
        points.push({ isReadBy: (token, lapId) => token === checkpoint && lapId === lap });
      }
      return numbers.get(key)!;
    };
    // The key is the segment object itself, so `intervalOver` must get the same objects as the
    // constructor. An equal copy is not found and the destructuring there throws.
    this.ends = new Map(
      segments.map((segment) => {
        const from = isGun(segment.checkpoint_from)
          ? null
          : pointOf(segment.checkpoint_from, segment.lap_from);
        return [segment, { from, to: pointOf(segment.checkpoint_to, segment.lap_to) }];
      }),
    );
    // This must come after `ends` is built, because `pointOf` fills `points` during that step.
    this.readings = new CourseReadings(points, contenders);
  }

  /** Adds contenders to `changed` if their times may be different now. */
  update(passings: readonly Passing[], changed: Set<number>): void {
    this.readings.update(passings, changed);
  }

  startOf({ individual_start_time }: ResultParticipant): OwnStart {
    if (!individual_start_time) return this.gun;
    const instant = participantStartMillis(this.gun.instant, individual_start_time);
    return { instant, text: formatWallClock(instant), individualStartTime: individual_start_time };
  }

  intervalOver(
    segment: Segment,
    contender: number,
    start: OwnStart,
    groupOffsetSec: number,
  ): SegmentInterval {
    const { from, to } = this.ends.get(segment)!;
    const opened = from === null ? start.instant : this.readings.instantAt(from, contender);
    const closed = this.readings.instantAt(to, contender);
    const start_timestamp = from === null ? start.text : this.readings.textAt(from, contender);
    const end_timestamp = this.readings.textAt(to, contender);
    // If one end is missing there is no duration, but the timestamp of the other end is still
    // returned.
    if (opened === null || closed === null) return { start_timestamp, end_timestamp, millis: null };

    // An offset of 0 skips the calculation and is added as 0. With readings at 1000 and 61000,
    // `millis` is then 60000.
    const offset =
      groupOffsetSec &&
      getGroupOffsetMillisForInterval({
        groupOffsetSec,
        fromGun: from === null,
        fromPassing: from === null ? null : this.readings.passingAt(from, contender),
        individualStartTime: start.individualStartTime,
      });
    return { start_timestamp, end_timestamp, millis: closed - opened + offset };
  }
}

function isGun(checkpoint: Segment['checkpoint_from']): boolean {
  return checkpoint === CHECKPOINT_TOKEN.GUNSHOT;
}
