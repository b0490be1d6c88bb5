import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { isLocalReader } from '../../renderer/domain/rules/deviceRecord';
import type { EventStore } from '../storage/eventStore';
import { memoryOf } from '../storage/readerMemories';
import { readingKeys } from '../storage/readingIndex';
import type { StoredPassing } from '../storage/records';
import { withMove } from '../storage/stays';

const chipsIn = (readings: readonly { chip: string | null }[]) =>
  new Set(readings.map(({ chip }) => chip)).size;

/**
 * Tells when the reader of a device has come from another mat, where it was another device's: then it sends again what
 * that one has stored.
 */
export class FormerPlace {
  /** When the line was opened, by the reader's clock. */
  #metAt = '';
  /** The device whose reader it was; undefined as long as nothing tells. */
  #formerDevice: string | undefined;
  /** So many chips have told nothing. */
  #unknown = 0;

  constructor(
    private readonly store: EventStore,
    private readonly deviceToken: string,
    /** Whether another device's reader is there, and so cannot be this one. */
    private readonly isConnected: (deviceToken: string) => boolean,
  ) {}

  meet(time: string): void {
    this.#metAt = time;
    this.#formerDevice = undefined;
    this.#unknown = 0;
  }

  /** Call it first with all readings that came together. */
  learn(readings: readonly ChipReading[]): void {
    if (this.#formerDevice !== undefined) return;
    const older = readings.filter(({ timestamp }) => timestamp < this.#metAt);
    const stored = older.flatMap((reading) => this.#storedOf(reading));
    const first = stored.find((passing) => this.#mayBeThisReaders(passing));
    if (first?.device_token === this.deviceToken) this.#formerDevice = this.deviceToken;
    else if (first && this.#isFrom(first.device_token!, older, stored)) this.#noteMove(first);
    this.#unknown += chipsIn(older);
  }

  /** The device that made a reading. */
  deviceOf(reading: ChipReading): string {
    const former = this.#formerDevice ?? this.deviceToken;
    if (former === this.deviceToken || reading.timestamp >= this.#metAt) return this.deviceToken;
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

  /** Two mats side by side read a chip in the same millisecond now and then, but not most of the chips. */
  #isFrom(device: string, older: readonly ChipReading[], stored: readonly StoredPassing[]): boolean {
    const known = stored.filter(({ device_token }) => device_token === device);
    const until = [this.#heardAt(device), ...known.map(({ timestamp }) => timestamp)].sort().at(-1)!;
    const all = this.#unknown + chipsIn(older.filter(({ timestamp }) => timestamp <= until));
    return chipsIn(known) * 2 > all;
  }

  #heardAt(device: string): string {
    return memoryOf(this.store, device).heard.at(-1)?.heard_at ?? '';
  }

  #noteMove({ device_token, checkpoint_token }: StoredPassing) {
    this.#formerDevice = device_token!;
    const device = this.store.devices.get(this.deviceToken);
    const from = device?.checkpoints;
    if (!from || !checkpoint_token || from.includes(checkpoint_token)) return;
    const heardAt = this.#heardAt(device_token!);
    const isNoted = device.stood?.some(
      ({ until, checkpoints }) => until > heardAt && checkpoints.includes(checkpoint_token),
    );
    if (isNoted) return;
    const stood = withMove(device.stood, { from, to: [checkpoint_token], until: this.#metAt });
    this.store.save({ put: { devices: [{ ...device, stood }] }, mayWait: true });
  }
}
