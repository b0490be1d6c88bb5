import { Standing } from './standing';
import type { TimeTrialLap } from './timeTrialLaps';

export type LapRanks = Pick<TimeTrialLap, 'lap_rank' | 'interval_millis' | 'gap_millis'>;

const NO_RANKS: LapRanks = { lap_rank: null, interval_millis: null, gap_millis: null };

/** The participants on one lap, ranked by their race time at its end. */
export class LapStanding {
  private readonly standing = new Standing();
  /** By contender: milliseconds behind the one before, and behind the first; NaN for the first. */
  private intervals: readonly number[] = [];
  private gaps: readonly number[] = [];

  place(contender: number, time: number | null): void {
    this.standing.place(contender, time);
  }

  /** Ranks anew and tells whose rank, interval or gap is another one now; `compareTies` orders equal times. */
  update(compareTies: (a: number, b: number) => number, onChange: (contender: number) => void): void {
    this.standing.update(onChange);
    const ordered = this.standing.inOrder(compareTies);
    const intervals = new Array<number>(this.standing.size).fill(NaN);
    const gaps = new Array<number>(this.standing.size).fill(NaN);
    ordered.forEach((contender, place) => {
      if (place > 0) {
        const time = this.standing.valueOf(contender);
        intervals[contender] = time - this.standing.valueOf(ordered[place - 1]!);
        gaps[contender] = time - this.standing.valueOf(ordered[0]!);
      }
      const isSame =
        Object.is(intervals[contender], this.intervals[contender]) &&
        Object.is(gaps[contender], this.gaps[contender]);
      if (!isSame) onChange(contender);
    });
    this.intervals = intervals;
    this.gaps = gaps;
  }

  ranksOf(contender: number): LapRanks {
    const lap_rank = this.standing.rankOf(contender);
    if (lap_rank === null) return NO_RANKS;
    return {
      lap_rank,
      interval_millis: numberOrNull(this.intervals[contender]!),
      gap_millis: numberOrNull(this.gaps[contender]!),
    };
  }
}

function numberOrNull(value: number): number | null {
  return Number.isNaN(value) ? null : value;
}
