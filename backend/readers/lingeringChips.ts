import { MINUTE } from '../../renderer/domain/formats/calendar';
import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';

/** A chip that is not read for so long has left the mat. */
const BREAK_MS = 3000;
/** Nobody takes longer to cross a mat. */
const CROSSING_MS = 10_000;
/** A rewind brings earlier stays of a chip in between its present one. */
const STAYS_OF_A_CHIP = 4;

interface Stay {
  /** By the reader's clock. */
  first: number;
  last: number;
  /** The newest reading, while it is not stored. */
  heldBack: ChipReading | null;
  /** By this computer's clock. */
  heardAt: number;
}

const minuteOf = (millis: number) => Math.floor(millis / MINUTE);

/**
 * Thins the readings of chips that lie beside the mat. Of a stay without a break are kept: its first ten seconds, the
 * first reading of every minute, and its last one. The reader's times decide, so a rewind keeps the same ones.
 */
export class LingeringChips {
  /** The stay that was heard of last comes last. */
  readonly #stays = new Map<string, Stay[]>();

  /** The readings to store for this one. */
  take(reading: ChipReading, now: number): ChipReading[] {
    const at = wallClockMillis(reading.timestamp)!;
    const stays = this.#stays.get(reading.chip) ?? [];
    const known = stays.findLast(({ last }) => Math.abs(at - last) <= BREAK_MS);
    const stay = known ?? { first: at, last: at, heldBack: null, heardAt: now };
    const others = stays.filter((other) => other !== stay);
    const ended = others.length >= STAYS_OF_A_CHIP ? others.shift()!.heldBack : null;
    this.#stays.set(reading.chip, [...others, stay]);

    const isKept = at - stay.first < CROSSING_MS || minuteOf(at) > minuteOf(stay.last);
    stay.heardAt = now;
    if (at > stay.last) {
      stay.last = at;
      stay.heldBack = isKept ? null : reading;
    }
    return [ended, isKept ? reading : null].filter((kept) => kept !== null);
  }

  /** The last readings of the chips that have left. */
  takeDeparted(now: number): ChipReading[] {
    const last: ChipReading[] = [];
    for (const [chip, stays] of this.#stays) {
      while (stays[0] && now - stays[0].heardAt > BREAK_MS) {
        const { heldBack } = stays.shift()!;
        if (heldBack) last.push(heldBack);
      }
      if (stays.length === 0) this.#stays.delete(chip);
    }
    return last;
  }
}
