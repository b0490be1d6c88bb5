import { isDeviceConfigPending } from '../../renderer/domain/rules/deviceRecord';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isRecentContact, readerMemoryOf, saveReaderMemory } from '../storage/readerMemories';
import type { StoredDevice } from '../storage/records';
import type { TimingDatabase } from '../storage/timingDatabase';
import { lineProtocol } from './lineProtocol';
import { ReaderSession, type ReaderServices } from './readerSession';
import { TakenReaders } from './takenReaders';

const keyOf = (store: EventStore, deviceToken: string) => `${store.token} ${deviceToken}`;

/** Only the address from which the reader recently connected may connect again. */
const addressOfReader = (store: EventStore, deviceToken: string) =>
  readerMemoryOf(store, deviceToken).heard.findLast((heard) => isRecentContact(heard))?.address;

const TAKEN = 'Another event is using this reader and receives its readings. To use it here, choose Connect.';

interface ReadersOptions extends Pick<ReaderServices, 'publisher' | 'timing' | 'log'> {
  database: () => TimingDatabase;
}

/** The state of the readers is kept only in memory, but the event stores which readers to reconnect after a restart. */
export class Readers {
  readonly #sessions = new Map<string, ReaderSession>();
  #opened: string | null = null;
  readonly #spied = new Set<string>();
  readonly #services: ReaderServices;

  constructor({ database, ...services }: ReadersOptions) {
    this.#services = {
      ...services,
      spied: this.#spied,
      taken: new TakenReaders(database),
      isConnected: (store, deviceToken) =>
        this.#sessions.get(keyOf(store, deviceToken))?.isConnected ?? false,
    };
  }

  get isAnyConnected(): boolean {
    return [...this.#sessions.values()].some((session) => session.isConnected);
  }

  /** Whether the device's reader is connected and all its earlier readings are stored. */
  isUpToDate(store: EventStore, deviceToken: string): boolean {
    return this.#sessions.get(keyOf(store, deviceToken))?.isUpToDate ?? false;
  }

  telemetryOf(store: EventStore, device: StoredDevice) {
    const session = this.#sessions.get(keyOf(store, device.device_token));
    if (session) return session.telemetry;
    const isTaken = this.#isMissing(store, device) && this.#services.taken.isUsedElsewhere(store, device);
    return isTaken ? { device_status: 'DISCONNECTED', error: TAKEN } : undefined;
  }

  /** Keeps trying until `disconnect` is called, even after a restart (see `open`). */
  connect(store: EventStore, device: StoredDevice): void {
    const { device_token } = device;
    const session = this.#sessions.get(keyOf(store, device_token));
    if (session?.isConnected) return session.connectAgain();
    const holder = this.#otherDeviceAt(device);
    if (holder)
      throw new Refusal(
        'The reader "{{name}}" already has this address. Disconnect it first.',
        holder.device_name ?? holder.device_token,
      );
    this.#startSession(store, device, session?.rival ?? addressOfReader(store, device_token));
    if (!readerMemoryOf(store, device_token).is_called)
      saveReaderMemory(store, device_token, { is_called: true });
  }

  /** A reloaded page may not have reported that it left the previous event. */
  open(store: EventStore): void {
    for (const { store: left } of this.#sessions.values())
      if (left.token !== store.token) this.leave(left.token);
    this.#opened = store.token;
    this.reconnect(store);
  }

  /**
   * Reconnects to the event's readers after a restart. Does this only if a race is open, and skips readers that another
   * event is using.
   */
  reconnect(store: EventStore): void {
    for (const device of store.devices.values()) {
      if (!this.#isMissing(store, device) || this.#otherDeviceAt(device)) continue;
      if (!this.#services.taken.isUsedElsewhere(store, device))
        this.#startSession(store, device, addressOfReader(store, device.device_token));
    }
  }

  #isMissing(store: EventStore, device: StoredDevice): boolean {
    const { device_token } = device;
    return (
      this.#opened === store.token &&
      [...store.races.values()].some((race) => race.process_passings) &&
      readerMemoryOf(store, device_token).is_called &&
      !this.#sessions.has(keyOf(store, device_token)) &&
      !isDeviceConfigPending(device)
    );
  }

  /**
   * A reader accepts commands only over its latest connection. If two devices with the same address connected, both
   * would lose readings.
   */
  #otherDeviceAt({ device_token, ip_address, port }: StoredDevice): StoredDevice | undefined {
    const devices = [...this.#sessions.values()].map((session) => session.device);
    return devices.find(
      (other) =>
        other.device_token !== device_token && other.ip_address === ip_address && other.port === port,
    );
  }

  /** Only the address `owner` may connect. If `owner` is not set, the first address that connects becomes the owner. */
  #startSession(store: EventStore, device: StoredDevice, owner?: string | null) {
    this.#hangUp(store, device.device_token);
    this.#services.taken.take(store, device);
    // All models in the catalogue use the same protocol.
    const session = new ReaderSession(this.#services, store, device, lineProtocol, owner || null);
    this.#sessions.set(keyOf(store, device.device_token), session);
  }

  #hangUp(store: EventStore, deviceToken: string) {
    const key = keyOf(store, deviceToken);
    this.#sessions.get(key)?.close();
    this.#sessions.delete(key);
  }

  /** Returns false if the command was not sent. The operator has then been notified. */
  send(store: EventStore, deviceToken: string, command: string): boolean {
    const session = this.#sessions.get(keyOf(store, deviceToken));
    if (!session) throw new Refusal('The reader is not connected.');
    return session.send(command);
  }

  reconfigure(store: EventStore, device: StoredDevice): void {
    const old = this.#sessions.get(keyOf(store, device.device_token))?.device;
    if (!old || (old.ip_address === device.ip_address && old.port === device.port)) return;
    if (isDeviceConfigPending(device) || this.#otherDeviceAt(device))
      this.disconnect(store, device.device_token);
    else this.#startSession(store, device);
  }

  disconnect(store: EventStore, device_token: string): void {
    const session = this.#sessions.get(keyOf(store, device_token));
    this.#hangUp(store, device_token);
    if (session) this.#services.taken.release(store, session.device);
    if (!readerMemoryOf(store, device_token).is_called) return;
    saveReaderMemory(store, device_token, { is_called: false });
    if (session) return;
    const { token: event_token } = store;
    const update = { event_token, device_token, device_status: 'DISCONNECTED', error: null };
    this.#services.publisher.publish('localDeviceUpdated', update, { event_token, device_token });
  }

  leave(eventToken?: string): void {
    for (const { store, device } of [...this.#sessions.values()]) {
      if (eventToken === undefined || store.token === eventToken) this.#hangUp(store, device.device_token);
    }
    if (eventToken === this.#opened) this.#opened = null;
  }

  setSpied(deviceToken: string, isSpied: boolean): void {
    if (isSpied) this.#spied.add(deviceToken);
    else this.#spied.delete(deviceToken);
  }
}
