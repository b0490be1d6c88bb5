import { formatWallClock, wallClockMillis } from '../formats/wallClock';
import type { Passing } from '../generated/records';
import { isValidPassingStatus } from '../rules/statuses';
import type { Contenders } from './contenders';
import { differenceBetween } from './listDifference';

export interface ReadingPoint {
  isReadBy(checkpoint: Passing['checkpoint_token'], lap: Passing['lap_id']): boolean;
}

/**
 * By contender number: the reading that counts, and its wall-clock time. The time is NaN if the timestamp is invalid.
 */
interface ReadingColumns {
  passings: (Passing | undefined)[];
  instants: number[];
  texts: (string | null)[];
}

/**
 * Finds the earliest valid reading of each participant at each point of a course.
 * - If readings have the same time, the first one in the list counts.
 * - A reading with an invalid timestamp is treated as the earliest.
 * - If passings were only added at one end of the list, only the added passings are processed.
 */
export class CourseReadings {
  private readonly columns: readonly ReadingColumns[];
  private readonly pointsByLap = new Map<unknown, Map<unknown, number[]>>();
  private known: readonly Passing[] = [];

  constructor(
    readonly points: readonly ReadingPoint[],
    private readonly contenders: Contenders,
  ) {
    this.columns = points.map(() => ({ passings: [], instants: [], texts: [] }));
  }

  passingAt(point: number, contender: number): Passing | undefined {
    return this.columns[point]!.passings[contender];
  }

  instantAt(point: number, contender: number): number | null {
    const instant = this.columns[point]!.instants[contender];
    return instant === undefined || Number.isNaN(instant) ? null : instant;
  }

  textAt(point: number, contender: number): string | null {
    return this.columns[point]!.texts[contender] ?? null;
  }

  /** Adds a contender to `changed` if a different reading now counts for them. */
  update(passings: readonly Passing[], changed: Set<number>): void {
    const { removed, added, isAtStart, isAtEnd } = differenceBetween(this.known, passings);
    // A copy, because the caller may add to its list later.
    this.known = [...passings];
    this.makeRoom();
    if (removed.length === 0 && isAtEnd) {
      added.forEach((passing) => this.read(passing, false, changed));
      return;
    }
    if (removed.length === 0 && isAtStart) {
      added.toReversed().forEach((passing) => this.read(passing, true, changed));
      return;
    }

    const touched = new Set([...removed, ...added].map((passing) => passing?.participant_token));
    for (const token of touched) this.forget(this.contenders.numberOf(token), changed);
    for (const passing of passings) {
      if (touched.has(passing?.participant_token)) this.read(passing, false, changed);
    }
  }

  /** Sets the full length of the arrays first. Otherwise, filling them in random order is slow. */
  private makeRoom(): void {
    const { count } = this.contenders;
    for (const { passings, instants, texts } of this.columns) {
      passings.length = instants.length = texts.length = count;
    }
  }

  private forget(contender: number, changed: Set<number>): void {
    changed.add(contender);
    for (const { passings, instants, texts } of this.columns) {
      passings[contender] = undefined;
      instants[contender] = NaN;
      texts[contender] = null;
    }
  }

  private read(passing: Passing, isAtStart: boolean, changed: Set<number>): void {
    if (!passing?.participant_token || !isValidPassingStatus(passing.status)) return;
    const points = this.pointsOf(passing);
    if (points.length === 0) return;

    const contender = this.contenders.numberOf(passing.participant_token);
    const instant = wallClockMillis(passing.timestamp) ?? NaN;
    for (const point of points) {
      const { passings, instants, texts } = this.columns[point]!;
      if (passings[contender]) {
        const later = (instant || 0) - (instants[contender] || 0);
        if (later > 0 || (later === 0 && !isAtStart)) continue;
      }
      passings[contender] = passing;
      instants[contender] = instant;
      texts[contender] = wallClockText(passing.timestamp, instant);
      changed.add(contender);
    }
  }

  private pointsOf({ checkpoint_token, lap_id }: Passing): number[] {
    let byLap = this.pointsByLap.get(checkpoint_token);
    if (!byLap) this.pointsByLap.set(checkpoint_token, (byLap = new Map<unknown, number[]>()));
    let numbers = byLap.get(lap_id);
    if (!numbers) {
      numbers = this.points.flatMap((point, number) =>
        point.isReadBy(checkpoint_token, lap_id) ? [number] : [],
      );
      byLap.set(lap_id, numbers);
    }
    return numbers;
  }
}

const USUAL_TIMESTAMP = /^\d{4}-\d\d-\d\dT(?:[01]\d|2[0-3]):\d\d:\d\d\.\d{3}$/;

/** Most timestamps already have the format of the results and are returned unchanged. */
function wallClockText(timestamp: Passing['timestamp'], instant: number): string | null {
  if (Number.isNaN(instant)) return null;
  return timestamp && USUAL_TIMESTAMP.test(timestamp) ? timestamp : formatWallClock(instant);
}
