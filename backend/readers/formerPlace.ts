import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import { isLocalReader } from '../../renderer/domain/rules/deviceRecord';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import type { EventStore } from '../storage/eventStore';
import { memoryOf } from '../storage/readerMemories';
import { readingKeys } from '../storage/readingIndex';
import type { StoredPassing } from '../storage/records';
import { withMove } from '../storage/stays';

/**
 * Tells when the reader of a device has come from another mat, where it was another device's: then it sends again what it
 * read there. The first reading that is stored already tells which.
 */
export class FormerPlace {
  /** When the line was opened, by the reader's clock. */
  #metAt = '';
  /** The device whose reader it was; undefined as long as nothing tells. */
  #formerDevice: string | undefined;

  constructor(
    private readonly store: EventStore,
    private readonly deviceToken: string,
    /** Whether another device's reader is there, and so cannot be this one. */
    private readonly isConnected: (deviceToken: string) => boolean,
  ) {}

  meet(time: string): void {
    this.#metAt = time;
    this.#formerDevice = undefined;
  }

  /** The device that made a reading. */
  deviceOf(reading: ChipReading): string {
    if (reading.timestamp >= this.#metAt) return this.deviceToken;
    const stored = this.#storedOf(reading);
    const isOwn = stored.some(({ device_token }) => device_token === this.deviceToken);
    const other = isOwn ? undefined : stored.find((passing) => this.#mayBeThisReaders(passing));
    if (isOwn) this.#formerDevice ??= this.deviceToken;
    if (other && !this.#formerDevice) this.#noteMove(other);
    return other && other.device_token === this.#formerDevice ? this.#formerDevice! : this.deviceToken;
  }

  #storedOf(reading: ChipReading): StoredPassing[] {
    const [key] = readingKeys({ bib: null, chip: chipKey(reading.chip), timestamp: reading.timestamp });
    return this.store.passingsOfReading(key!).flatMap((token) => this.store.passings.get(token) ?? []);
  }

  #mayBeThisReaders({ device_token, device_interface }: StoredPassing): boolean {
    return isLocalReader({ device_interface }) && !this.isConnected(device_token!);
  }

  #noteMove({ device_token, checkpoint_token }: StoredPassing) {
    this.#formerDevice = device_token!;
    const device = this.store.devices.get(this.deviceToken);
    const from = device?.checkpoints;
    if (!from || !checkpoint_token || from.includes(checkpoint_token)) return;
    const heard_at = memoryOf(this.store, device_token!).heard.at(-1)?.heard_at;
    const move = { from, to: [checkpoint_token], heard_at, until: this.#metAt };
    this.store.save({
      put: { devices: [{ ...device, stood: withMove(device.stood, move) }] },
      mayWait: true,
    });
  }
}
