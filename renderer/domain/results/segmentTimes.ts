import { formatWallClock } from '../formats/wallClock';
import type { Passing, Segment } from '../generated/records';
import { CHECKPOINT_TOKEN } from '../rules/domainConstants';
import { getGroupOffsetMillisForInterval } from '../rules/raceTimeCalculation';
import { participantStartMillis, type ResultParticipant } from './builderPrimitives';
import type { Contenders } from './contenders';
import { KeptReadings, type ReadingPoint } from './keptReadings';

export interface SegmentInterval {
  /** Wall-clock texts of the readings that open and close the segment. */
  start_timestamp: string | null;
  end_timestamp: string | null;
  /** Without penalty or reward; may be negative. */
  millis: number | null;
}

/** Times the participants over segments, each from the earliest valid reading at either end. */
export class SegmentClock {
  private readonly readings: KeptReadings;
  private readonly raceStartText: string;
  /** For each segment the numbers of its points, none for the gun. */
  private readonly ends: ReadonlyMap<Segment, { from: number | null; to: number }>;

  constructor(
    private readonly raceStart: number,
    segments: readonly Segment[],
    contenders: Contenders,
  ) {
    this.raceStartText = formatWallClock(raceStart);
    const points: ReadingPoint[] = [];
    const numbers = new Map<string, number>();
    const pointOf = (checkpoint: Segment['checkpoint_to'], lap: Segment['lap_to']) => {
      const key = JSON.stringify([checkpoint, lap]);
      if (!numbers.has(key)) {
        numbers.set(key, points.length);
        points.push({ isReadBy: (token, lapId) => token === checkpoint && lapId === lap });
      }
      return numbers.get(key)!;
    };
    this.ends = new Map(
      segments.map((segment) => {
        const from = isGun(segment.checkpoint_from)
          ? null
          : pointOf(segment.checkpoint_from, segment.lap_from);
        return [segment, { from, to: pointOf(segment.checkpoint_to, segment.lap_to) }];
      }),
    );
    this.readings = new KeptReadings(points, contenders);
  }

  /** Takes over the list of passings; tells whose intervals may differ now. */
  update(passings: readonly Passing[]): Set<number> {
    return this.readings.update(passings);
  }

  /** The interval of a participant over each of some segments. */
  intervalsOf(
    segments: readonly Segment[],
    contender: number,
    participant: ResultParticipant,
    groupOffsetSec: number,
  ): SegmentInterval[] {
    const individualStartTime = participant.individual_start_time;
    const start = individualStartTime
      ? participantStartMillis(this.raceStart, individualStartTime)
      : this.raceStart;
    const startText = individualStartTime ? formatWallClock(start) : this.raceStartText;
    return segments.map((segment) => {
      const { from, to } = this.ends.get(segment)!;
      const opened = from === null ? start : this.readings.instantAt(from, contender);
      const closed = this.readings.instantAt(to, contender);
      const start_timestamp = from === null ? startText : this.readings.textAt(from, contender);
      const end_timestamp = this.readings.textAt(to, contender);
      if (opened === null || closed === null) return { start_timestamp, end_timestamp, millis: null };

      const offset =
        groupOffsetSec &&
        getGroupOffsetMillisForInterval({
          groupOffsetSec,
          fromGun: from === null,
          fromPassing: from === null ? null : this.readings.passingAt(from, contender),
          individualStartTime,
        });
      return { start_timestamp, end_timestamp, millis: closed - opened + offset };
    });
  }
}

function isGun(checkpoint: Segment['checkpoint_from']): boolean {
  return checkpoint === CHECKPOINT_TOKEN.GUNSHOT;
}
