import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { PassingStatus } from '../../renderer/domain/rules/statuses';
import { isTyped } from '../storage/readingIndex';
import type { FormerDevice, StoredCheckpoint, StoredPassing } from '../storage/records';
import { isRefusedWhereItStands, isAnywhere, isDecidedByHand, sharedPlace, type Reading } from './course';

/** Two readers of one mat see whoever crosses it within this time of each other; so does one that sees him again. */
export const CROSSING_MS = 3000;
/** Of somebody who stays at a mat a reader's session keeps a reading so often. */
export const STAY_KEPT_EVERY_MS = 20_000;

const DEVICE_BOUNCE_SECONDS = 10;
const CHECKPOINT_BOUNCE_SECONDS = 60;

type Checkpoints = ReadonlyMap<string, StoredCheckpoint>;

/** What two readers see of one crossing is one, whatever bounce time is set. */
export const bounceMillis = (checkpoint: StoredCheckpoint | undefined): number =>
  Math.max(CROSSING_MS, (checkpoint?.bounce_time ?? CHECKPOINT_BOUNCE_SECONDS) * 1000);

type Sighting = Pick<Reading, 'passing' | 'places' | 'at'>;

/**
 * Whether a reader had somebody in sight from before this reading until after it: so a second reader, which sees him only
 * now and then, makes no new crossing of it.
 */
function isAmidStay(readings: readonly Sighting[], index: number): boolean {
  const { places, at } = readings[index]!;
  for (let next = index + 1; next < readings.length; next += 1) {
    const later = readings[next]!;
    if (later.at > at + CROSSING_MS + STAY_KEPT_EVERY_MS) return false;
    if (!later.passing.is_staying || sharedPlace(later.places, places) === null) continue;
    const isFirstSince = !readings
      .slice(index, next)
      .some(({ passing }) => passing.device_token === later.passing.device_token);
    if (isFirstSince) return true;
  }
  return false;
}

/** The index of the reading since which somebody has not left the mat; -1: he has come anew. */
export function seenJustBefore(readings: readonly Sighting[], index: number): number {
  const { passing, places, at } = readings[index]!;
  const isThinned = passing.is_staying || isAmidStay(readings, index);
  const since = at - CROSSING_MS - (isThinned ? STAY_KEPT_EVERY_MS : 0);
  for (let before = index - 1; before >= 0 && readings[before]!.at >= since; before -= 1) {
    const earlier = readings[before]!;
    // A newer copy stands beside a record that was processed again.
    if (earlier.passing.status === PASSING_STATUS.RE_PROCESSED) continue;
    if (sharedPlace(earlier.places, places) !== null) return before;
  }
  return -1;
}

/**
 * The indexes of the readings that the readers of a mat made of somebody without losing him. What comes later is one of
 * its own, also within the bounce time.
 */
export function readingsWithoutBreak(readings: readonly Sighting[]): number[][] {
  const groups: number[][] = [];
  for (const index of readings.keys()) {
    const before = seenJustBefore(readings, index);
    groups[index] = before === -1 ? [] : groups[before]!;
    groups[index].push(index);
  }
  return [...new Set(groups)];
}

/**
 * Readings in the order of time, but that a bib which was typed before its chip was read stands behind it: both are one
 * crossing, and the reader knows its time.
 */
export function typedBehindRead(
  readings: readonly Reading[],
  checkpoints: Checkpoints,
  mayCount: (reading: Reading) => boolean,
): readonly Reading[] {
  const typed = readings.filter(({ passing }) => isTyped(passing) && !isDecidedByHand(passing));
  if (typed.length === 0) return readings;
  const read = readings.filter(
    (reading) => !isTyped(reading.passing) && !isDecidedByHand(reading.passing) && mayCount(reading),
  );
  const readAfter = new Map(typed.map((reading) => [reading, readJustAfter(read, reading, checkpoints)]));
  return readings.flatMap((reading) => {
    if (readAfter.get(reading)) return [];
    const behind = typed.filter((each) => readAfter.get(each) === reading);
    return [reading, ...behind.map((each) => ({ ...each, at: reading.at }))];
  });
}

/** The first reading of a crossing that somebody has typed within the bounce time before it. */
function readJustAfter(read: readonly Reading[], typed: Reading, checkpoints: Checkpoints) {
  const there = read.filter(({ places }) => sharedPlace(places, typed.places) !== null);
  const index = there.findIndex(({ at }) => at >= typed.at);
  const [before, next] = [there[index - 1], there[index]];
  if (!next) return undefined;
  const bounce = bounceMillis(checkpoints.get(sharedPlace(next.places, typed.places)!));
  const isNew = !before || next.at - before.at >= bounce;
  return isNew && next.at - typed.at < bounce ? next : undefined;
}

const REPEATS = new Set<string>([PASSING_STATUS.BOUNCED_BY_DEVICE, PASSING_STATUS.BOUNCED_BY_CHECKPOINT]);

/** Another reading told of its crossing before. */
const isRepeat = (status: string | undefined): boolean => REPEATS.has(status ?? '');

/** All that is stored of the crossing to which one of a participant's passings belongs; none if a gate refused it. */
export function passingsOfCrossing(
  passings: readonly StoredPassing[],
  { checkpoint_token, passing_token }: StoredPassing,
): StoredPassing[] {
  const there = passings.filter(
    (other) => other.checkpoint_token === checkpoint_token && !isRefusedWhereItStands(other.status),
  );
  there.sort((a, b) => (a.timestamp < b.timestamp ? -1 : 1));
  const timeAt = (index: number) => wallClockMillis(there[index]?.timestamp) ?? NaN;
  // What follows at once may have another reason not to count than to be a repeat.
  // But who waited on the mat crosses it only when his wave has started.
  const isTooEarly = (index: number) => there[index]?.status === PASSING_STATUS.TIME_INVALID;
  const followsAtOnce = (index: number) =>
    timeAt(index) - timeAt(index - 1) <= CROSSING_MS && isTooEarly(index) === isTooEarly(index - 1);
  const goesOn = (index: number) => isRepeat(there[index]?.status) || followsAtOnce(index);
  let first = there.findIndex((other) => other.passing_token === passing_token);
  if (first === -1) return [];
  let next = first + 1;
  while (goesOn(first)) first -= 1;
  while (goesOn(next)) next += 1;
  return there.slice(Math.max(0, first), next);
}

/** One person passing one place once, as far as it was read. */
interface BegunCrossing {
  /** The first of its readings. */
  reading: Reading;
  /** When he was last read there, as long as he was so without a long pause. */
  seenAt: number;
  /** When he was last read there at all. */
  readAt: number;
}

/** Tells a participant's readings that are of a crossing which began before them. */
export class Crossings {
  /** In the order of time. */
  #begun: BegunCrossing[] = [];
  readonly #checkpoints: Checkpoints;
  readonly #devices: ReadonlyMap<string, FormerDevice>;

  constructor(checkpoints: Checkpoints, devices: ReadonlyMap<string, FormerDevice>) {
    this.#checkpoints = checkpoints;
    this.#devices = devices;
  }

  begin(reading: Reading): void {
    this.#begun.push({ reading, seenAt: reading.at, readAt: reading.at });
  }

  forget(): void {
    this.#begun = [];
  }

  /** The first reading of the crossing that this one tells again, with the status that says so; null: he crosses anew. */
  repeated(reading: Reading): { first: Reading; status: PassingStatus } | null {
    const { passing, at } = reading;
    const crossing = this.#lastWhere(reading);
    const isSame = crossing !== undefined && this.#continues(crossing, reading);
    const byDevice = this.#lastOfDevice(passing, at);
    if (byDevice) return { first: byDevice.reading, status: PASSING_STATUS.BOUNCED_BY_DEVICE };
    return isSame ? { first: crossing.reading, status: PASSING_STATUS.BOUNCED_BY_CHECKPOINT } : null;
  }

  /** Notes in the crossing that he was read there again, and tells whether this is still a part of it. */
  #continues(crossing: BegunCrossing, { passing, places, at, isStaying }: Reading): boolean {
    const place = sharedPlace(crossing.reading.places, places);
    const bounce = bounceMillis(this.#checkpoints.get(place ?? ''));
    const isWithoutPause =
      at - crossing.seenAt < bounce / 2 || (isStaying && crossing.readAt === crossing.seenAt);
    if (isWithoutPause) crossing.seenAt = at;
    crossing.readAt = at;
    return at < crossing.reading.at + bounce || (!isTyped(passing) && (isWithoutPause || isStaying));
  }

  #lastWhere(reading: Reading): BegunCrossing | undefined {
    // Who types a bib, wherever that is, has seen the passing that was just read.
    if (isAnywhere(reading)) return this.#begun.at(-1);
    return this.#begun.findLast((crossing) => sharedPlace(crossing.reading.places, reading.places) !== null);
  }

  #lastOfDevice({ device_token }: StoredPassing, at: number): BegunCrossing | undefined {
    if (device_token === null) return undefined;
    const last = this.#begun.findLast(({ reading }) => reading.passing.device_token === device_token);
    const seconds = this.#devices.get(device_token)?.bounce_time ?? DEVICE_BOUNCE_SECONDS;
    return last && at < last.reading.at + seconds * 1000 ? last : undefined;
  }
}
