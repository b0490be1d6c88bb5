import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { PassingStatus } from '../../renderer/domain/rules/statuses';
import { isTyped } from '../storage/readingIndex';
import type { FormerDevice, StoredCheckpoint, StoredPassing } from '../storage/records';
import { isFloating, sharedPlace, type Reading } from './course';
import { choiceOfStored } from './gates';

/** Two readers of one mat see whoever crosses it within this time of each other; so does one that sees him again. */
export const CROSSING_MS = 3000;
/** Of somebody who stays at a mat a reader's session keeps a reading so often. */
export const STAY_KEPT_EVERY_MS = 20_000;

const DEVICE_BOUNCE_SECONDS = 10;
const CHECKPOINT_BOUNCE_SECONDS = 60;

type Checkpoints = ReadonlyMap<string, StoredCheckpoint>;

/** At the very same time it is the same crossing, whatever bounce time is set. */
export const bounceMillis = (checkpoint: StoredCheckpoint | undefined): number =>
  Math.max(1, (checkpoint?.bounce_time ?? CHECKPOINT_BOUNCE_SECONDS) * 1000);

/**
 * The readings that all readers of a mat made of one crossing, by their index: from each to the next no more than a
 * moment. What comes later is one of its own, also within the bounce time.
 */
export function readingsOfCrossing(
  readings: readonly Pick<Reading, 'places' | 'at'>[],
  index: number,
): number[] {
  const found = [index];
  for (const step of [-1, 1]) {
    let { at, places } = readings[index]!;
    for (let next = index + step; next in readings; next += step) {
      const reading = readings[next]!;
      if (Math.abs(reading.at - at) > CROSSING_MS) break;
      if (sharedPlace(reading.places, places) === null) continue;
      found.push(next);
      ({ at, places } = reading);
    }
  }
  return found;
}

/** What is stored of the crossing to which one of a participant's passings belongs. */
export function passingsOfCrossing(
  passings: readonly StoredPassing[],
  passing: StoredPassing,
): StoredPassing[] {
  const readings = passings
    .map((each) => ({
      passing: each,
      at: wallClockMillis(each.timestamp) ?? NaN,
      places: choiceOfStored(each) ?? [],
    }))
    .sort((a, b) => a.at - b.at);
  const index = readings.findIndex((each) => each.passing.passing_token === passing.passing_token);
  return readingsOfCrossing(readings, index).map((other) => readings[other]!.passing);
}

/** One person passing one place once, whatever is read of him there. */
interface Crossing {
  /** The first of its readings. */
  reading: Reading;
  /** When he was last read there, as long as he was so without a long pause. */
  seenAt: number;
}

/** Tells a participant's readings that are of a crossing which began before them. */
export class Crossings {
  /** In the order of time. */
  #begun: Crossing[] = [];
  readonly #checkpoints: Checkpoints;
  readonly #devices: ReadonlyMap<string, FormerDevice>;

  constructor(checkpoints: Checkpoints, devices: ReadonlyMap<string, FormerDevice>) {
    this.#checkpoints = checkpoints;
    this.#devices = devices;
  }

  begin(reading: Reading): void {
    this.#begun.push({ reading, seenAt: reading.at });
  }

  forget(): void {
    this.#begun = [];
  }

  /** The first reading of the crossing that this one tells again, with the status that says so; null: he crosses anew. */
  repeated(reading: Reading): { first: Reading; status: PassingStatus } | null {
    const { passing, at } = reading;
    const crossing = this.#lastWhere(reading);
    const isSame = crossing !== undefined && this.#isSame(crossing, reading);
    const byDevice = this.#lastOfDevice(passing, at);
    if (byDevice) return { first: byDevice.reading, status: PASSING_STATUS.BOUNCED_BY_DEVICE };
    return isSame ? { first: crossing.reading, status: PASSING_STATUS.BOUNCED_BY_CHECKPOINT } : null;
  }

  #isSame(crossing: Crossing, { passing, places, at, isStaying }: Reading): boolean {
    const place = sharedPlace(crossing.reading.places, places);
    const bounce = bounceMillis(this.#checkpoints.get(place ?? ''));
    const isWithoutPause = at - crossing.seenAt < bounce / 2;
    if (isWithoutPause) crossing.seenAt = at;
    return at < crossing.reading.at + bounce || (!isTyped(passing) && (isWithoutPause || isStaying));
  }

  #lastWhere({ passing, places }: Reading): Crossing | undefined {
    // Who types a bib, wherever that is, has seen the passing that was just read.
    if (isFloating(passing) && typeof places !== 'string') return this.#begun.at(-1);
    return this.#begun.findLast(({ reading }) => sharedPlace(reading.places, places) !== null);
  }

  #lastOfDevice({ device_token }: StoredPassing, at: number): Crossing | undefined {
    if (device_token === null) return undefined;
    const last = this.#begun.findLast(({ reading }) => reading.passing.device_token === device_token);
    const seconds = this.#devices.get(device_token)?.bounce_time ?? DEVICE_BOUNCE_SECONDS;
    return last && at < last.reading.at + seconds * 1000 ? last : undefined;
  }
}
