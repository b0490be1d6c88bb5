import type { Device } from '../../renderer/domain/generated/records';
import { isCloudDevice } from '../../renderer/domain/rules/deviceRecord';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { CloudClient } from '../cloud/cloudClient';
import type { Log } from '../log';
import type { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { Timing } from '../timing/timing';

const FETCH_MS = 3000;

const ATTACH = `mutation AttachDevice($event_token: ID!, $device_token: ID!) {
  attachDevice(event_token: $event_token, device_token: $device_token) {
    device_name device_model device_type device_serial_number pexla_public_id
  }
}`;

const EXCHANGE = `mutation ExchangeReadings($event_token: ID!, $devices: [AttachedDeviceInput!]!, $stored: [ID!]!) {
  exchangeReadings(event_token: $event_token, devices: $devices, stored: $stored) {
    has_detached
    readings { passing_token device_token chip timestamp }
  }
}`;

interface Exchange {
  has_detached: boolean;
  readings: { passing_token: string; device_token: string; chip: string; timestamp: string }[];
}

interface Services {
  cloud: CloudClient;
  timing: Timing;
  publisher: Publisher;
  log: Log;
  flushed(): Promise<void>;
}

const cloudDevicesOf = (store: EventStore) => [...store.devices.values()].filter(isCloudDevice);

/**
 * Keeps the cloud devices of each open event in sync with the cloud. The cloud keeps each reading until this computer
 * confirms that it is stored, so readings that the page's socket missed still arrive.
 */
export class CloudDeviceSync {
  readonly #timers = new Map<string, NodeJS.Timeout>();
  #lastWork: Promise<unknown> = Promise.resolve();
  #isClosed = false;

  constructor(private readonly services: Services) {}

  /** Polls until the event is closed, or until the cloud knows that the event has no devices left. */
  follow(store: EventStore): void {
    const hadDevices = store.formerDevices.size > 0 || cloudDevicesOf(store).length > 0;
    if (!hadDevices || this.#isClosed || this.#timers.has(store.token)) return;
    const fetchNext = async () => {
      const isInStep = await this.exchange(store);
      if (this.#timers.get(store.token) !== timer) return;
      if (isInStep && cloudDevicesOf(store).length === 0) this.leave(store.token);
      else timer.refresh();
    };
    const timer = setTimeout(() => void fetchNext(), FETCH_MS);
    this.#timers.set(store.token, timer);
  }

  leave(eventToken: string): void {
    clearTimeout(this.#timers.get(eventToken));
    this.#timers.delete(eventToken);
  }

  /** Attaches a device in the cloud and then stores it here. An `exchange` in between would send a list without it. */
  attach(
    store: EventStore,
    device_token: string,
    idToken: string,
    storeDevice: (device: Device) => Promise<unknown>,
  ) {
    return this.#inTurn(async () => {
      const variables = { event_token: store.token, device_token };
      await storeDevice(await this.services.cloud.request<Device>(ATTACH, variables, { idToken }));
      this.follow(store);
    });
  }

  /** Sends the event's list of devices, and stores the waiting readings. Returns false if this has to be retried. */
  async exchange(store: EventStore, idToken?: string): Promise<boolean> {
    let stored: string[] = [];
    do {
      const response = await this.#inTurn(() => this.#request(store, stored, idToken)).catch(() => null);
      if (!response || this.#isClosed || !(await this.#storeReadings(store, response))) return false;
      stored = response.readings.map((reading) => reading.passing_token);
    } while (stored.length > 0);
    return true;
  }

  close(): void {
    this.#isClosed = true;
    for (const eventToken of [...this.#timers.keys()]) this.leave(eventToken);
  }

  #request(store: EventStore, stored: string[], idToken: string | undefined) {
    const devices = cloudDevicesOf(store).map(({ device_token, process_passings, switches }) => ({
      device_token,
      process_passings: process_passings === true,
      switched_at: switches?.at(-1)?.at,
    }));
    const variables = { event_token: store.token, devices, stored };
    return this.services.cloud.request<Exchange>(EXCHANGE, variables, { idToken });
  }

  async #storeReadings(store: EventStore, { readings, has_detached }: Exchange): Promise<boolean> {
    const { timing, publisher, log, flushed } = this.services;
    if (has_detached) {
      const changes = [{ table: 'devices', action: 'update' }];
      const change = { type: 'row-updated', collection: 'Events', source: 'cloud', changes };
      publisher.publish('realmChanged', { ...change, last_sync: new Date().toISOString() });
    }
    if (readings.length === 0) return true;
    try {
      // Includes readings that are already stored, because their race may have been opened since then.
      const sent = readings.map(({ passing_token, ...reading }) => ({
        ...reading,
        source_token: passing_token,
        type: PASSING_TYPE.CLOUD,
      }));
      timing.addLiveReadings(store, sent);
      await flushed();
      return true;
    } catch (error) {
      log.error('readings of the cloud were not stored', error);
      return false;
    }
  }

  /** An older list of devices must not overtake a newer one. */
  #inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = this.#lastWork.then(work);
    this.#lastWork = result.catch(() => {});
    return result;
  }
}
