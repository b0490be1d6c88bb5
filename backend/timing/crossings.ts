import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { PassingStatus } from '../../renderer/domain/rules/statuses';
import { isTyped } from '../storage/readingIndex';
import type { FormerDevice, StoredCheckpoint, StoredPassing } from '../storage/records';
import { isRecordRefused, isAnywhere, isDecidedByHand, sharedPlace, type Reading } from './course';

/** Readings that are this close together belong to one crossing, even if two readers at one mat sent them. */
export const CROSSING_MS = 3000;
/** While a participant stays at a mat, only one reading is stored in each interval of this length. */
export const STAY_READING_INTERVAL_MS = 20_000;

const DEVICE_BOUNCE_SECONDS = 10;
const CHECKPOINT_BOUNCE_SECONDS = 60;

type Checkpoints = ReadonlyMap<string, StoredCheckpoint>;

/** The bounce time is at least as long as a crossing, because two readers may report the same crossing. */
export const bounceMillis = (checkpoint: StoredCheckpoint | undefined): number =>
  Math.max(CROSSING_MS, (checkpoint?.bounce_time ?? CHECKPOINT_BOUNCE_SECONDS) * 1000);

type Sighting = Pick<Reading, 'passing' | 'places' | 'at'>;

/**
 * Whether another reader detected the participant without a break from before this reading until after it. The
 * participant was then still at the mat, even if this reading's own reader only detects them occasionally.
 */
function isAmidStay(readings: readonly Sighting[], index: number): boolean {
  const { places, at } = readings[index]!;
  for (let next = index + 1; next < readings.length; next += 1) {
    const later = readings[next]!;
    if (later.at > at + CROSSING_MS + STAY_READING_INTERVAL_MS) return false;
    if (!later.passing.is_staying || sharedPlace(later.places, places) === null) continue;
    const isFirstSince = !readings
      .slice(index, next)
      .some(({ passing }) => passing.device_token === later.passing.device_token);
    if (isFirstSince) return true;
  }
  return false;
}

/** Returns the index of the participant's previous reading at the same place, or -1 if they have left the mat since. */
export function seenJustBefore(readings: readonly Sighting[], index: number): number {
  const { passing, places, at } = readings[index]!;
  const isThinned = passing.is_staying || isAmidStay(readings, index);
  const since = at - CROSSING_MS - (isThinned ? STAY_READING_INTERVAL_MS : 0);
  for (let before = index - 1; before >= 0 && readings[before]!.at >= since; before -= 1) {
    const earlier = readings[before]!;
    // This record was processed again, and a newer copy replaces it.
    if (earlier.passing.status === PASSING_STATUS.RE_PROCESSED) continue;
    if (sharedPlace(earlier.places, places) !== null) return before;
  }
  return -1;
}

/**
 * Groups the indexes of readings between which the participant never left the mat. If they leave the mat and return, a
 * new group starts, even within the bounce time.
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
 * Sorts the readings by time, with one exception. If a bib was typed just before its chip was read, the typed bib is
 * moved behind the chip reading and gets its time. Both belong to the same crossing, and the reader knows the exact
 * time.
 */
export function moveTypedAfterRead(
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

const isRepeat = (status: string | undefined): boolean => REPEATS.has(status ?? '');

/** Returns all passings of the given passing's crossing, or none if a gate refused the given passing. */
export function passingsOfCrossing(
  passings: readonly StoredPassing[],
  { checkpoint_token, passing_token }: StoredPassing,
): StoredPassing[] {
  const there = passings.filter(
    (other) => other.checkpoint_token === checkpoint_token && !isRecordRefused(other.status),
  );
  there.sort((a, b) => (a.timestamp < b.timestamp ? -1 : 1));
  const timeAt = (index: number) => wallClockMillis(there[index]?.timestamp) ?? NaN;
  // A reading right after another one belongs to the same crossing, even if it is not marked as a repeat. This does not
  // apply to participants who wait on the mat: they only cross it once their wave has started.
  const isTooEarly = (index: number) => there[index]?.status === PASSING_STATUS.TIME_INVALID;
  const followsAtOnce = (index: number) =>
    timeAt(index) - timeAt(index - 1) <= CROSSING_MS && isTooEarly(index) === isTooEarly(index - 1);
  const continues = (index: number) => isRepeat(there[index]?.status) || followsAtOnce(index);
  let first = there.findIndex((other) => other.passing_token === passing_token);
  if (first === -1) return [];
  let next = first + 1;
  while (continues(first)) first -= 1;
  while (continues(next)) next += 1;
  return there.slice(Math.max(0, first), next);
}

interface KnownCrossing {
  reading: Reading;
  /** The time of the last reading that followed the previous one without a long pause. */
  seenAt: number;
  /** The time of the last reading, even if it followed a long pause. */
  readAt: number;
}

export class Crossings {
  /** Sorted by time. */
  #known: KnownCrossing[] = [];
  readonly #checkpoints: Checkpoints;
  readonly #devices: ReadonlyMap<string, FormerDevice>;

  constructor(checkpoints: Checkpoints, devices: ReadonlyMap<string, FormerDevice>) {
    this.#checkpoints = checkpoints;
    this.#devices = devices;
  }

  begin(reading: Reading): void {
    this.#known.push({ reading, seenAt: reading.at, readAt: reading.at });
  }

  forget(): void {
    this.#known = [];
  }

  /** Returns the first reading of the crossing that this reading repeats. Returns null if a new crossing begins. */
  repeated(reading: Reading): { first: Reading; status: PassingStatus } | null {
    const { passing, at } = reading;
    const crossing = this.#lastWhere(reading);
    const isSame = crossing !== undefined && this.#continues(crossing, reading);
    const byDevice = this.#lastOfDevice(passing, at);
    if (byDevice) return { first: byDevice.reading, status: PASSING_STATUS.BOUNCED_BY_DEVICE };
    return isSame ? { first: crossing.reading, status: PASSING_STATUS.BOUNCED_BY_CHECKPOINT } : null;
  }

  /** Adds the reading to the crossing. Returns whether the reading still belongs to this crossing. */
  #continues(crossing: KnownCrossing, { passing, places, at, isStaying }: Reading): boolean {
    const place = sharedPlace(crossing.reading.places, places);
    const bounce = bounceMillis(this.#checkpoints.get(place ?? ''));
    const isWithoutPause =
      at - crossing.seenAt < bounce / 2 || (isStaying && crossing.readAt === crossing.seenAt);
    if (isWithoutPause) crossing.seenAt = at;
    crossing.readAt = at;
    return at < crossing.reading.at + bounce || (!isTyped(passing) && (isWithoutPause || isStaying));
  }

  #lastWhere(reading: Reading): KnownCrossing | undefined {
    // An operator who types a bib without a checkpoint means the crossing that was just read.
    if (isAnywhere(reading)) return this.#known.at(-1);
    return this.#known.findLast((crossing) => sharedPlace(crossing.reading.places, reading.places) !== null);
  }

  #lastOfDevice({ device_token }: StoredPassing, at: number): KnownCrossing | undefined {
    if (device_token === null) return undefined;
    const last = this.#known.findLast(({ reading }) => reading.passing.device_token === device_token);
    const seconds = this.#devices.get(device_token)?.bounce_time ?? DEVICE_BOUNCE_SECONDS;
    return last && at < last.reading.at + seconds * 1000 ? last : undefined;
  }
}
