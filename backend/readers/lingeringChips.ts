import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { CROSSING_MS, STAY_KEPT_EVERY_MS } from '../timing/crossings';

/** Nobody takes longer to cross a mat: so far all readings are kept. */
const ARRIVAL_MS = 10_000;
/** A rewind brings earlier stays of a chip in between its present one. */
const STAYS_OF_A_CHIP = 4;

/** A reading to store. */
export interface KeptReading extends ChipReading {
  /** The chip has not left the mat since the reading before. */
  is_staying?: true;
}

interface Stay {
  /** By the reader's clock. */
  first: number;
  last: number;
  /** The newest reading, while it is not stored. */
  heldBack: KeptReading | null;
  /** By this computer's clock. */
  heardAt: number;
}

const slotOf = (millis: number) => Math.floor(millis / STAY_KEPT_EVERY_MS);

/**
 * Thins the readings of chips that lie beside the mat. Of a stay without a break are kept: its first ten seconds, the
 * first reading of every 20 seconds, and its last one. The reader's times decide, so a rewind keeps the same ones.
 */
export class LingeringChips {
  /** The stay that was heard of last comes last. */
  readonly #stays = new Map<string, Stay[]>();

  /** The readings to store for this one. */
  take(reading: ChipReading, now: number): KeptReading[] {
    const at = wallClockMillis(reading.timestamp)!;
    const stays = this.#stays.get(reading.chip) ?? [];
    const known = stays.findLast(({ last }) => Math.abs(at - last) <= CROSSING_MS);
    const stay = known ?? { first: at, last: at, heldBack: null, heardAt: now };
    const others = stays.filter((other) => other !== stay);
    const ended = others.length >= STAYS_OF_A_CHIP ? others.shift()!.heldBack : null;
    this.#stays.set(reading.chip, [...others, stay]);

    const isKept = at - stay.first < ARRIVAL_MS || slotOf(at) > slotOf(stay.last);
    const kept: KeptReading = at > stay.first ? { ...reading, is_staying: true } : reading;
    stay.heardAt = now;
    if (at > stay.last) {
      stay.last = at;
      stay.heldBack = isKept ? null : kept;
    }
    return [ended, isKept ? kept : null].filter((each) => each !== null);
  }

  /** The last readings of the chips that have left. */
  takeDeparted(now: number): KeptReading[] {
    const last: KeptReading[] = [];
    for (const [chip, stays] of this.#stays) {
      while (stays[0] && now - stays[0].heardAt > CROSSING_MS) {
        const { heldBack } = stays.shift()!;
        if (heldBack) last.push(heldBack);
      }
      if (stays.length === 0) this.#stays.delete(chip);
    }
    return last;
  }
}
