import type { ChipReading } from '../../renderer/domain/formats/readingLine';
import type { LocalDeviceUpdate } from '../../renderer/domain/generated/records';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { Log } from '../log';
import type { Publisher } from '../messages/publisher';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isSameValue } from '../storage/recordChanges';
import type { StoredDevice } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import type { Timing } from '../timing/timing';
import { letReadingsIn } from '../turns';
import { LingeringChips } from './lingeringChips';
import { ReaderLine } from './readerLine';
import type { ReaderProtocol, TrafficUnit } from './readerProtocol';

const SWEEP_MS = 1000;
/** What a full disk refuses waits here; more has to be rewound. */
const MOST_UNSTORED = 20_000;

export interface ReaderServices {
  publisher: Publisher;
  timing: Timing;
  log: Log;
  /** The tokens of the readers whose traffic is shown. */
  spied: ReadonlySet<string>;
}

/** One reader from "Connect" on: stores what it reads, and tells the pages its state and its traffic. */
export class ReaderSession {
  readonly #line: ReaderLine;
  readonly #lingering = new LingeringChips();
  readonly #sweeps = setInterval(
    () => this.#store(this.#lingering.takeDeparted(performance.now())),
    SWEEP_MS,
  );
  #unstored: ChipReading[] = [];
  #told: LocalDeviceUpdate | null = null;
  #isClosed = false;

  constructor(
    private readonly services: ReaderServices,
    readonly store: EventStore,
    readonly device: StoredDevice,
    private readonly protocol: ReaderProtocol,
  ) {
    this.#line = new ReaderLine({
      host: device.ip_address!,
      port: device.port!,
      protocol,
      onTraffic: (units) => this.#take(units),
      onChange: () => this.#tell(),
    });
    this.#tell();
  }

  get isConnected(): boolean {
    return this.#line.state.status !== null;
  }

  /** All present values: the page takes one that is missing for one that is gone. */
  get telemetry() {
    const closed = { device_status: 'DISCONNECTED', error: null, status: null };
    const { device_status, error, status } = this.#isClosed ? closed : this.#line.state;
    return {
      device_status,
      error: this.#unstored.length > 0 ? 'Readings cannot be stored. The disk may be full.' : error,
      battery_percentage: status?.battery ?? null,
      voltage: status?.voltage ?? null,
      temperature_celsius: status?.temperature ?? null,
      charging: status?.charging ?? null,
      reader_status: status?.detail ?? null,
    };
  }

  /** False: the reader takes its time from a time server, and the operator has been told. */
  send(command: string): boolean {
    const { status } = this.#line.state;
    if (!status) throw new Refusal('The reader is not connected.');
    if (command === 'SYNC_CLOCK' && status.ntp) {
      this.services.publisher.publish('systemNotification', { type: 'INFO', message: 'NTPACTIVE' });
      return false;
    }
    const bytes = this.protocol.encode(command);
    this.#line.send(bytes);
    this.#showInSpy('TX', [{ text: bytes.toString() }]);
    return true;
  }

  close(): void {
    clearInterval(this.#sweeps);
    this.#line.close();
    this.#isClosed = true;
    this.#store(this.#lingering.takeDeparted(Infinity));
  }

  async #take(units: TrafficUnit[]) {
    const now = performance.now();
    this.#store(units.flatMap(({ reading }) => (reading ? this.#lingering.take(reading, now) : [])));
    this.#showInSpy('RX', units);
    // A rewind comes as fast as it is read: other readers and the pages get their turn in between.
    await letReadingsIn();
    if (units.length > 100) await this.services.publisher.letClientsRead();
  }

  #store(readings: ChipReading[]) {
    const waiting = [...this.#unstored, ...readings];
    const { device_token } = this.device;
    try {
      const asLocal = waiting.map((reading) => ({ ...reading, device_token, type: PASSING_TYPE.LOCAL }));
      if (asLocal.length > 0) this.services.timing.addLiveReadings(this.store, asLocal);
      this.#unstored = [];
    } catch (error) {
      if (this.#unstored.length === 0) this.services.log.error('readings were not stored', error);
      this.#unstored = waiting.slice(0, MOST_UNSTORED);
    }
    this.#tell();
  }

  #tell() {
    const event_token = this.store.token;
    const update = { event_token, device_token: this.device.device_token, ...this.telemetry };
    if (isSameValue(update, this.#told)) return;
    this.#told = update;
    this.services.publisher.publish('localDeviceUpdated', update, { event_token });
  }

  #showInSpy(direction: 'RX' | 'TX', units: TrafficUnit[]) {
    const { publisher, spied } = this.services;
    const { device_token, device_model, device_interface } = this.device;
    if (!spied.has(device_token) || !publisher.isHeard('deviceSpyEvent', { device_token })) return;
    const origin = { device_token, device_model, device_interface, timestamp: wallClockNow(), direction };
    for (const { text, reading, status } of units) {
      const protocol = direction === 'TX' || reading || status ? this.protocol.name : 'unknown';
      publisher.publish('deviceSpyEvent', { ...origin, protocol, payload: text }, { device_token });
    }
  }
}
