import { Standing } from './standing';
import type { TimeTrialLap } from './timeTrialLaps';

export type LapRanks = Pick<TimeTrialLap, 'lap_rank' | 'interval_millis' | 'gap_millis'>;

export class LapStanding {
  private readonly standing = new Standing();
  /** By contender number: how many milliseconds into a pause the lap ended. 0 if it did not end during a pause. */
  private readonly pausedMillis: number[] = [];
  /**
   * By contender number: the rank, the milliseconds behind the previous participant, and the milliseconds behind the
   * first participant. NaN if there is no value.
   */
  private ranks: readonly number[] = [];
  private intervals: readonly number[] = [];
  private gaps: readonly number[] = [];

  place(contender: number, time: number | null, pausedMillisAtEnd = 0): void {
    this.standing.place(contender, time);
    this.pausedMillis[contender] = pausedMillisAtEnd;
  }

  /**
   * Calls `onChange` for contenders whose rank, interval or gap changed. `compareTies` decides the order of equal
   * results.
   */
  update(compareTies: (a: number, b: number) => number, onChange: (contender: number) => void): void {
    const { standing, pausedMillis } = this;
    standing.update();
    const ordered = standing.inOrder((a, b) => pausedMillis[a]! - pausedMillis[b]! || compareTies(a, b));
    const ranks = new Array<number>(standing.size).fill(NaN);
    const intervals = new Array<number>(standing.size).fill(NaN);
    const gaps = new Array<number>(standing.size).fill(NaN);
    ordered.forEach((contender, place) => {
      ranks[contender] = place + 1;
      if (place > 0) {
        const before = ordered[place - 1]!;
        const time = standing.valueOf(contender);
        intervals[contender] = time - standing.valueOf(before);
        gaps[contender] = time - standing.valueOf(ordered[0]!);
        const isTied = intervals[contender] === 0 && pausedMillis[contender] === pausedMillis[before];
        if (isTied) ranks[contender] = ranks[before]!;
      }
      const isSame =
        ranks[contender] === this.ranks[contender] &&
        Object.is(intervals[contender], this.intervals[contender]) &&
        Object.is(gaps[contender], this.gaps[contender]);
      if (!isSame) onChange(contender);
    });
    this.ranks = ranks;
    this.intervals = intervals;
    this.gaps = gaps;
  }

  ranksOf(contender: number): LapRanks {
    return {
      lap_rank: numberOrNull(this.ranks[contender]),
      interval_millis: numberOrNull(this.intervals[contender]),
      gap_millis: numberOrNull(this.gaps[contender]),
    };
  }
}

function numberOrNull(value = NaN): number | null {
  return Number.isNaN(value) ? null : value;
}
