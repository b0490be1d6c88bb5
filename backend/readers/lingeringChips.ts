import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { CROSSING_MS, STAY_READING_INTERVAL_MS } from '../timing/crossings';

/**
 * Nobody takes longer than this to cross a mat. All readings are kept for this long after a chip has arrived and before
 * it leaves, because participants who wait on the start mat leave it right after the gun.
 */
export const KEEP_ALL_MS = 10_000;
/** During a rewind, readings from a chip's earlier stays on the mat arrive while its current stay continues. */
const MAX_STAYS_PER_CHIP = 4;

export interface KeptReading extends ChipReading {
  is_staying?: true;
}

interface Stay {
  /** `first` and `last` are times by the reader's clock. */
  first: number;
  last: number;
  /** The readings of the last ten seconds that are not stored yet. */
  heldBack: KeptReading[];
  /** When the latest reading arrived, by this computer's monotonic clock. */
  heardAt: number;
}

const slotOf = (millis: number) => Math.floor(millis / STAY_READING_INTERVAL_MS);

/**
 * Reduces the readings of chips that stay beside the mat. Of each stay, it keeps all readings of the first and the last
 * ten seconds, and one every 20 seconds in between. Only the times of the readings matter, so a rewind keeps the same
 * readings.
 */
export class LingeringChips {
  /** By chip. The stay whose reading arrived last is at the end. */
  readonly #stays = new Map<string, Stay[]>();

  /** Returns the readings to store when the given reading arrives. */
  take(reading: ChipReading, now: number): KeptReading[] {
    const at = wallClockMillis(reading.timestamp)!;
    const stays = this.#stays.get(reading.chip) ?? [];
    const known = stays.findLast(({ last }) => Math.abs(at - last) <= CROSSING_MS);
    const stay = known ?? { first: at, last: at, heldBack: [], heardAt: now };
    const others = stays.filter((other) => other !== stay);
    const ended = others.length >= MAX_STAYS_PER_CHIP ? others.shift()!.heldBack : [];
    this.#stays.set(reading.chip, [...others, stay]);

    const isKept = at - stay.first < KEEP_ALL_MS || slotOf(at) > slotOf(stay.last);
    const kept: KeptReading = at > stay.first ? { ...reading, is_staying: true } : reading;
    stay.heardAt = now;
    if (at > stay.last) {
      stay.last = at;
      if (!isKept) stay.heldBack.push(kept);
      while (stay.heldBack[0] && at - wallClockMillis(stay.heldBack[0].timestamp)! >= KEEP_ALL_MS)
        stay.heldBack.shift();
    }
    return isKept ? [...ended, kept] : ended;
  }

  takeDeparted(now: number): KeptReading[] {
    const last: KeptReading[] = [];
    for (const [chip, stays] of this.#stays) {
      while (stays[0] && now - stays[0].heardAt > CROSSING_MS) last.push(...stays.shift()!.heldBack);
      if (stays.length === 0) this.#stays.delete(chip);
    }
    return last;
  }
}
