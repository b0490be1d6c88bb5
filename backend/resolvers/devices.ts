import type { DevicePassingsStatistics } from '../../renderer/domain/generated/records';
import { isCloudDevice, isLocalReader } from '../../renderer/domain/rules/deviceRecord';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { changedFields } from '../storage/recordChanges';
import type { StoredDevice } from '../storage/records';
import { withFormerPlaces } from '../storage/readerPlaces';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf, type BackendContext } from './backendContext';

const MAX_TEXT_LENGTH = 200;
const MAX_ANTENNAS = 256;

function announceDevice(
  context: BackendContext,
  store: EventStore,
  deviceToken: string,
  changed: string[] = [],
) {
  const path = `devices.${deviceToken}`;
  announceConfiguration(context.backend, store, {
    fields: changed.length > 0 ? changed.map((field) => `${path}.${field}`) : [path],
    devices: [deviceToken],
  });
}

export function deviceOf(
  store: EventStore,
  deviceToken: string,
  isOfKind: (device: StoredDevice) => boolean,
): StoredDevice {
  const device = store.devices.get(deviceToken);
  if (!device || !isOfKind(device)) throw new Refusal('DeviceNotFound');
  return device;
}

export function hasValidSettings(store: EventStore, device: StoredDevice): boolean {
  const checkpoints = device.checkpoints ?? [];
  return (
    checkpoints.length <= store.checkpoints.size &&
    checkpoints.every((token) => store.checkpoints.has(token)) &&
    (device.llrp_antennas?.length ?? 0) <= MAX_ANTENNAS &&
    Object.values(device).every((value) => typeof value !== 'string' || value.length <= MAX_TEXT_LENGTH)
  );
}

/** A new bounce time also applies to stored readings. */
async function storeDevice({ backend }: BackendContext, store: EventStore, next: StoredDevice) {
  const old = store.devices.get(next.device_token) ?? store.formerDevices.get(next.device_token);
  // Readers are only moved while they are disconnected. A new checkpoint for a connected reader corrects a mistake, so
  // it also applies to readings that the reader sends again.
  const isUpToDate = backend.readers.isUpToDate(store, next.device_token);
  const device = old && !isUpToDate ? withFormerPlaces(store, old, next) : next;
  if (!old || old.bounce_time === device.bounce_time) return store.save({ put: { devices: [device] } });
  const draft = new TimingDraft(store);
  draft.putDevice(device);
  await backend.timing.saveSettings(draft);
}

export async function attachDevice(
  context: BackendContext,
  store: EventStore,
  device: StoredDevice,
): Promise<'SUCCESS'> {
  await storeDevice(context, store, device);
  announceDevice(context, store, device.device_token);
  return 'SUCCESS';
}

export async function changeDevice(
  context: BackendContext,
  store: EventStore,
  device: StoredDevice,
): Promise<void> {
  const changed = changedFields(store.devices.get(device.device_token)!, device);
  if (changed.length === 0) return;
  await storeDevice(context, store, device);
  announceDevice(context, store, device.device_token, changed);
}

/** The device's readings are kept and still count. */
export function detachDevice(
  context: BackendContext,
  store: EventStore,
  deviceToken: string,
  isOfKind: (device: StoredDevice) => boolean,
): 'SUCCESS' {
  const device = store.devices.get(deviceToken);
  if (!device) return 'SUCCESS';
  if (!isOfKind(device)) throw new Refusal('DeviceNotFound');
  context.backend.readers.disconnect(store, deviceToken);
  const { device_token, bounce_time, checkpoints, stood } = device;
  const formerDevices = [{ device_token, bounce_time, checkpoints, stood }];
  store.save({ remove: { devices: [deviceToken] }, put: { formerDevices } });
  announceDevice(context, store, deviceToken);
  return 'SUCCESS';
}

/** Whether a device represents an imported file. The page uses the same rule. */
const isFileDevice = (device: StoredDevice) => !isLocalReader(device) && !isCloudDevice(device);

function passingsStatistics(store: EventStore): DevicePassingsStatistics[] {
  const statistics = new Map<string, DevicePassingsStatistics & { total_passings: number }>();
  for (const { device_token, device_name, timestamp } of store.passings.values()) {
    if (!device_token) continue;
    const device = statistics.get(device_token);
    if (!device) {
      const first = { device_token, device_name, total_passings: 1, last_passing_timestamp: timestamp };
      statistics.set(device_token, first);
      continue;
    }
    device.total_passings += 1;
    if (timestamp > (device.last_passing_timestamp ?? '')) device.last_passing_timestamp = timestamp;
  }
  return [...statistics.values()];
}

export const deviceResolvers: Resolvers = {
  Query: {
    getEventDevicesList: (_root, { event_token }, context) => {
      const { readers, cloudDeviceSync } = context.backend;
      const store = eventOf(context, event_token);
      // Pages request this list when they open the event.
      cloudDeviceSync.follow(store);
      if (!context.caller.isWeb) readers.open(store);
      return [...store.devices.values()].map((device) => ({
        ...device,
        ...readers.telemetryOf(store, device),
      }));
    },
    getDevicesPassingsStatisticsByEvent: (_root, { event_token }, context) =>
      passingsStatistics(eventOf(context, event_token)),
  },
  Mutation: {
    addFileDevice: (_root, { event_token, device_token, device }, context) => {
      const store = eventOf(context, event_token);
      if (store.devices.has(device_token)) throw new Refusal('The device is already in the event.');
      return attachDevice(context, store, { ...device, device_token, process_passings: true });
    },
    removeFileDevice: (_root, { event_token, device_token }, context) =>
      detachDevice(context, eventOf(context, event_token), device_token, isFileDevice),
  },
};
