import type { StoredCheckpoint, StoredDevice } from '../storage/records';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';

const DEVICE_BOUNCE_SECONDS = 10;
const CHECKPOINT_BOUNCE_SECONDS = 60;

/** Tells readings that follow a counted one too soon: a chip is often read several times on its way over the mat. */
export class BounceWindows {
  readonly #devices: ReadonlyMap<string, StoredDevice>;
  readonly #checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  /** End of the window that the last counted reading opened, by device and by checkpoint. */
  readonly #deviceEnds = new Map<string, number>();
  readonly #checkpointEnds = new Map<string, number>();

  constructor(
    devices: ReadonlyMap<string, StoredDevice>,
    checkpoints: ReadonlyMap<string, StoredCheckpoint>,
  ) {
    this.#devices = devices;
    this.#checkpoints = checkpoints;
  }

  open(deviceToken: string | null, checkpointToken: string | null, at: number): void {
    if (deviceToken !== null) {
      const seconds = this.#devices.get(deviceToken)?.bounce_time ?? DEVICE_BOUNCE_SECONDS;
      this.#deviceEnds.set(deviceToken, at + seconds * 1000);
    }
    if (checkpointToken !== null) {
      const seconds = this.#checkpoints.get(checkpointToken)?.bounce_time ?? CHECKPOINT_BOUNCE_SECONDS;
      this.#checkpointEnds.set(checkpointToken, at + seconds * 1000);
    }
  }

  isOpenAt(checkpointToken: string, at: number): boolean {
    return at < (this.#checkpointEnds.get(checkpointToken) ?? -Infinity);
  }

  statusOf(deviceToken: string | null, checkpointToken: string, at: number): string | null {
    if (deviceToken !== null && at < (this.#deviceEnds.get(deviceToken) ?? -Infinity)) {
      return PASSING_STATUS.BOUNCED_BY_DEVICE;
    }
    return this.isOpenAt(checkpointToken, at) ? PASSING_STATUS.BOUNCED_BY_CHECKPOINT : null;
  }
}
