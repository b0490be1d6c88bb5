import { isDeviceConfigPending } from '../../renderer/domain/rules/deviceRecord';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredDevice } from '../storage/records';
import { lineProtocol } from './lineProtocol';
import { ReaderSession, type ReaderServices } from './readerSession';

const keyOf = (store: EventStore, deviceToken: string) => `${store.token} ${deviceToken}`;

/** The readers on the local network. Their states live only here, so nothing shows as connected after a restart. */
export class Readers {
  readonly #sessions = new Map<string, ReaderSession>();
  readonly #spied = new Set<string>();
  readonly #services: ReaderServices;

  constructor(services: Omit<ReaderServices, 'spied'>) {
    this.#services = { ...services, spied: this.#spied };
  }

  get isAnyConnected(): boolean {
    return [...this.#sessions.values()].some((session) => session.isConnected);
  }

  telemetryOf(store: EventStore, deviceToken: string) {
    return this.#sessions.get(keyOf(store, deviceToken))?.telemetry;
  }

  /** A line that works is left alone: readings could fall into the gap. */
  connect(store: EventStore, device: StoredDevice): void {
    const key = keyOf(store, device.device_token);
    if (this.#sessions.get(key)?.isConnected) return;
    this.disconnect(store, device.device_token);
    // Every model of the catalogue is spoken to in the same way.
    this.#sessions.set(key, new ReaderSession(this.#services, store, device, lineProtocol));
  }

  /** False: it was not sent, and the operator has been told why. */
  send(store: EventStore, deviceToken: string, command: string): boolean {
    const session = this.#sessions.get(keyOf(store, deviceToken));
    if (!session) throw new Refusal('The reader is not connected.');
    return session.send(command);
  }

  /** The line follows a reader to its new address. */
  reconfigure(store: EventStore, device: StoredDevice): void {
    const old = this.#sessions.get(keyOf(store, device.device_token))?.device;
    if (!old || (old.ip_address === device.ip_address && old.port === device.port)) return;
    this.disconnect(store, device.device_token);
    if (!isDeviceConfigPending(device)) this.connect(store, device);
  }

  disconnect(store: EventStore, deviceToken: string): void {
    const key = keyOf(store, deviceToken);
    this.#sessions.get(key)?.close();
    this.#sessions.delete(key);
  }

  /** Those of one event, or all. */
  disconnectAll(eventToken?: string): void {
    for (const { store, device } of [...this.#sessions.values()]) {
      if (eventToken === undefined || store.token === eventToken) this.disconnect(store, device.device_token);
    }
  }

  setSpied(deviceToken: string, isSpied: boolean): void {
    if (isSpied) this.#spied.add(deviceToken);
    else this.#spied.delete(deviceToken);
  }
}
