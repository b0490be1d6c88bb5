import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { isLocalReader } from '../../renderer/domain/rules/deviceRecord';
import type { EventStore } from '../storage/eventStore';
import { readerMemoryOf } from '../storage/readerMemories';
import { readingKeys } from '../storage/readingIndex';
import type { StoredPassing } from '../storage/records';
import { withMove } from '../storage/readerPlaces';

const chipsIn = (readings: readonly { chip: string | null }[]) =>
  new Set(readings.map(({ chip }) => chip)).size;

/**
 * Detects a reader that belonged to another device before. Such a reader sends its old readings again, although they
 * are already stored for that device.
 */
export class ReaderMoveDetector {
  /** By the reader's clock. */
  #connectedAt = '';
  #formerDevice: string | undefined;
  /** The number of chips in earlier batches that did not reveal the former device. */
  #unknownChips = 0;

  constructor(
    private readonly store: EventStore,
    private readonly deviceToken: string,
    /** A device whose reader is connected cannot be the former device of this reader. */
    private readonly isConnected: (deviceToken: string) => boolean,
  ) {}

  startConnection(time: string): void {
    this.#connectedAt = time;
    this.#formerDevice = undefined;
    this.#unknownChips = 0;
  }

  /** Call this with all readings that arrived together, before you call `deviceOf` for any of them. */
  addReadings(readings: readonly ChipReading[]): void {
    if (this.#formerDevice !== undefined) return;
    const older = readings.filter(({ timestamp }) => timestamp < this.#connectedAt);
    const stored = older.flatMap((reading) => this.#storedOf(reading));
    const first = stored.find((passing) => this.#mayBeThisReaders(passing));
    if (first?.device_token === this.deviceToken) this.#formerDevice = this.deviceToken;
    else if (first && this.#isFrom(first.device_token!, older, stored)) this.#recordMove(first);
    this.#unknownChips += chipsIn(older);
  }

  deviceOf(reading: ChipReading): string {
    const former = this.#formerDevice ?? this.deviceToken;
    if (former === this.deviceToken || reading.timestamp >= this.#connectedAt) return this.deviceToken;
    const isFormers = this.#storedOf(reading).some(({ device_token }) => device_token === former);
    return isFormers ? former : this.deviceToken;
  }

  #storedOf(reading: ChipReading): StoredPassing[] {
    const [key] = readingKeys({ bib: null, chip: chipKey(reading.chip), timestamp: reading.timestamp });
    return this.store.passingsOfReading(key!).flatMap((token) => this.store.passings.get(token) ?? []);
  }

  #mayBeThisReaders({ device_token, device_interface }: StoredPassing): boolean {
    if (device_token === this.deviceToken) return true;
    return isLocalReader({ device_interface }) && !this.isConnected(device_token!);
  }

  /**
   * Whether most of the chips also have a stored reading of that device at the same time. Two adjacent mats would read
   * only a few chips in the same millisecond.
   */
  #isFrom(device: string, older: readonly ChipReading[], stored: readonly StoredPassing[]): boolean {
    const known = stored.filter(({ device_token }) => device_token === device);
    const until = [this.#lastContactOf(device), ...known.map(({ timestamp }) => timestamp)].sort().at(-1)!;
    const all = this.#unknownChips + chipsIn(older.filter(({ timestamp }) => timestamp <= until));
    return chipsIn(known) * 2 > all;
  }

  #lastContactOf(device: string): string {
    return readerMemoryOf(this.store, device).heard.at(-1)?.heard_at ?? '';
  }

  #recordMove({ device_token, checkpoint_token }: StoredPassing) {
    this.#formerDevice = device_token!;
    const device = this.store.devices.get(this.deviceToken);
    const from = device?.checkpoints;
    if (!from || !checkpoint_token || from.includes(checkpoint_token)) return;
    const heardAt = this.#lastContactOf(device_token!);
    const isNoted = device.stood?.some(
      ({ until, checkpoints }) => until > heardAt && checkpoints.includes(checkpoint_token),
    );
    if (isNoted) return;
    const stood = withMove(device.stood, { from, to: [checkpoint_token], until: this.#connectedAt });
    this.store.save({ put: { devices: [{ ...device, stood }] }, mayWait: true });
  }
}
