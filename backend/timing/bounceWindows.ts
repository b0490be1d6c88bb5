import { MINUTE } from '../../renderer/domain/formats/calendar';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { FormerDevice, StoredCheckpoint } from '../storage/records';

const DEVICE_BOUNCE_SECONDS = 10;
const CHECKPOINT_BOUNCE_SECONDS = 60;
/** Who crosses a mat is read there no longer. */
const CROSSING_MS = 5000;
/** Of somebody who stays beside a mat at least one reading a minute is stored. */
const STAY_MS = 61_000;

/** At the very same time it is the same passing, read by another device or imported once more. */
export const bounceMillis = (checkpoint: StoredCheckpoint | undefined): number =>
  Math.max(1, (checkpoint?.bounce_time ?? CHECKPOINT_BOUNCE_SECONDS) * 1000);

/** Within the bounce time nobody passes a checkpoint twice. */
export const isOneCrossing = (
  checkpoint: StoredCheckpoint | undefined,
  at: number,
  otherAt: number,
): boolean => Math.abs(at - otherAt) < bounceMillis(checkpoint);

interface CountedReading {
  deviceToken: string | null;
  checkpointToken: string | null;
  at: number;
}

/** Tells readings that follow a counted one too soon: a chip is often read several times on its way over the mat. */
export class BounceWindows {
  /** In the order of time; a participant has few. */
  readonly #counted: CountedReading[] = [];
  /** When each checkpoint was last read without counting. */
  readonly #readAt = new Map<string | null, number>();

  constructor(
    private readonly devices: ReadonlyMap<string, FormerDevice>,
    private readonly checkpoints: ReadonlyMap<string, StoredCheckpoint>,
  ) {}

  open(deviceToken: string | null, checkpointToken: string | null, at: number): void {
    this.#counted.push({ deviceToken, checkpointToken, at });
  }

  see(checkpointToken: string | null, at: number): void {
    this.#readAt.set(checkpointToken, at);
  }

  /**
   * Whether he has stayed beside the mat since he crossed it, however long ago. Nobody can tell where a shorter bounce time
   * says that he may come round within a minute.
   */
  isStillThere(checkpointToken: string, at: number): boolean {
    const readAt = this.#readAt.get(checkpointToken);
    const crossed = readAt === undefined ? undefined : this.#lastAt(checkpointToken);
    const isLongWay = bounceMillis(this.checkpoints.get(checkpointToken)) >= MINUTE;
    if (!isLongWay || !crossed || readAt === undefined) return false;
    return readAt - crossed.at > CROSSING_MS && at - readAt < STAY_MS;
  }

  #lastAt(checkpointToken: string): CountedReading | undefined {
    return this.#counted.findLast((reading) => reading.checkpointToken === checkpointToken);
  }

  isOpenAt(checkpointToken: string, at: number): boolean {
    const last = this.#lastAt(checkpointToken);
    return last !== undefined && at < last.at + bounceMillis(this.checkpoints.get(checkpointToken));
  }

  /** The checkpoint that was passed last, while a reading there would still bounce. */
  justPassed(at: number): string | null {
    const token = this.#counted.at(-1)?.checkpointToken;
    return token && this.isOpenAt(token, at) ? token : null;
  }

  statusOf(deviceToken: string | null, checkpointToken: string, at: number): string | null {
    if (deviceToken !== null && this.#isOpenBy(deviceToken, at)) return PASSING_STATUS.BOUNCED_BY_DEVICE;
    return this.isOpenAt(checkpointToken, at) ? PASSING_STATUS.BOUNCED_BY_CHECKPOINT : null;
  }

  #isOpenBy(deviceToken: string, at: number): boolean {
    const last = this.#counted.findLast((reading) => reading.deviceToken === deviceToken);
    if (!last) return false;
    const seconds = this.devices.get(deviceToken)?.bounce_time ?? DEVICE_BOUNCE_SECONDS;
    return at < last.at + seconds * 1000;
  }
}
