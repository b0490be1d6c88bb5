import { isDeviceConfigPending } from '../../renderer/domain/rules/deviceRecord';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isHeardLately, memoryOf, remember } from '../storage/readerMemories';
import type { StoredDevice } from '../storage/records';
import type { TimingDatabase } from '../storage/timingDatabase';
import { lineProtocol } from './lineProtocol';
import { ReaderSession, type ReaderServices } from './readerSession';
import { TakenReaders } from './takenReaders';

const keyOf = (store: EventStore, deviceToken: string) => `${store.token} ${deviceToken}`;

/** Where a reader called from that is still in use: the place is kept for it. */
const addressOfReader = (store: EventStore, deviceToken: string) =>
  memoryOf(store, deviceToken).heard.findLast((heard) => isHeardLately(heard))?.address;

const TAKEN =
  'Another event has taken this reader, and gets what it reads. To time with it here, choose Connect.';

interface ReadersOptions extends Pick<ReaderServices, 'publisher' | 'timing' | 'log'> {
  database: () => TimingDatabase;
}

/** The readers on the local network. Their states live only here; who was called is remembered with the event. */
export class Readers {
  readonly #sessions = new Map<string, ReaderSession>();
  /** The event that is open in the page. */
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

  /** Whether the device's reader is there, and all that it read before is stored. */
  isUpToDate(store: EventStore, deviceToken: string): boolean {
    return this.#sessions.get(keyOf(store, deviceToken))?.isUpToDate ?? false;
  }

  telemetryOf(store: EventStore, device: StoredDevice) {
    const session = this.#sessions.get(keyOf(store, device.device_token));
    if (session) return session.telemetry;
    const isTaken = this.#isMissing(store, device) && this.#services.taken.isOthers(store, device);
    return isTaken ? { device_status: 'DISCONNECTED', error: TAKEN } : undefined;
  }

  /** Calls the reader until `disconnect`, also after a restart: see `open`. */
  connect(store: EventStore, device: StoredDevice): void {
    const { device_token } = device;
    const session = this.#sessions.get(keyOf(store, device_token));
    if (session?.isConnected) return session.connectAgain();
    const holder = this.#holderOfAddress(device);
    if (holder)
      throw new Refusal(
        'The reader "{{name}}" has this address already. Disconnect it first.',
        holder.device_name ?? holder.device_token,
      );
    this.#call(store, device, session?.rival ?? addressOfReader(store, device_token));
    if (!memoryOf(store, device_token).is_called) remember(store, device_token, { is_called: true });
  }

  /** The page has opened the event. It could not tell that it left another one when it was loaded anew. */
  open(store: EventStore): void {
    for (const { store: left } of this.#sessions.values())
      if (left.token !== store.token) this.leave(left.token);
    this.#opened = store.token;
    this.callAgain(store);
  }

  /**
   * Calls the readers that were connected before the event was left or this computer failed, while a race is open. Who
   * only looks at an older event takes none from the one that times with them now.
   */
  callAgain(store: EventStore): void {
    for (const device of store.devices.values()) {
      if (!this.#isMissing(store, device) || this.#holderOfAddress(device)) continue;
      if (!this.#services.taken.isOthers(store, device))
        this.#call(store, device, addressOfReader(store, device.device_token));
    }
  }

  #isMissing(store: EventStore, device: StoredDevice): boolean {
    const { device_token } = device;
    return (
      this.#opened === store.token &&
      [...store.races.values()].some((race) => race.process_passings) &&
      memoryOf(store, device_token).is_called &&
      !this.#sessions.has(keyOf(store, device_token)) &&
      !isDeviceConfigPending(device)
    );
  }

  /** The other device that has a line to the address. A reader obeys its newest line only, so both would lose readings. */
  #holderOfAddress({ device_token, ip_address, port }: StoredDevice): StoredDevice | undefined {
    const devices = [...this.#sessions.values()].map((session) => session.device);
    return devices.find(
      (other) =>
        other.device_token !== device_token && other.ip_address === ip_address && other.port === port,
    );
  }

  /** Without an owner the place is open to whoever calls first. */
  #call(store: EventStore, device: StoredDevice, owner?: string | null) {
    this.#hangUp(store, device.device_token);
    this.#services.taken.take(store, device);
    // Every model of the catalogue is spoken to in the same way.
    const session = new ReaderSession(this.#services, store, device, lineProtocol, owner || null);
    this.#sessions.set(keyOf(store, device.device_token), session);
  }

  #hangUp(store: EventStore, deviceToken: string) {
    const key = keyOf(store, deviceToken);
    this.#sessions.get(key)?.close();
    this.#sessions.delete(key);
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
    if (isDeviceConfigPending(device) || this.#holderOfAddress(device))
      this.disconnect(store, device.device_token);
    else this.#call(store, device);
  }

  disconnect(store: EventStore, device_token: string): void {
    const session = this.#sessions.get(keyOf(store, device_token));
    this.#hangUp(store, device_token);
    if (session) this.#services.taken.release(store, session.device);
    if (!memoryOf(store, device_token).is_called) return;
    remember(store, device_token, { is_called: false });
    if (session) return;
    const { token: event_token } = store;
    const update = { event_token, device_token, device_status: 'DISCONNECTED', error: null };
    this.#services.publisher.publish('localDeviceUpdated', update, { event_token, device_token });
  }

  /** Closes the lines of an event that is left, or all. */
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
