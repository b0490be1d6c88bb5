import type { DevicePassingsStatistics } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { eventOf, type BackendContext } from './backendContext';

function announceDevice(context: BackendContext, store: EventStore, deviceToken: string) {
  announceConfiguration(context.backend, store, {
    fields: [`devices.${deviceToken}`],
    devices: [deviceToken],
  });
}

/** Its readings stay, and count as before. */
export function detachDevice(context: BackendContext, store: EventStore, deviceToken: string): 'SUCCESS' {
  const device = store.devices.get(deviceToken);
  if (!device) return 'SUCCESS';
  const { device_token, bounce_time } = device;
  store.save({ remove: { devices: [deviceToken] }, put: { formerDevices: [{ device_token, bounce_time }] } });
  announceDevice(context, store, deviceToken);
  return 'SUCCESS';
}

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
    getEventDevicesList: (_root, { event_token }, context) => [
      ...eventOf(context, event_token).devices.values(),
    ],
    getDevicesPassingsStatisticsByEvent: (_root, { event_token }, context) =>
      passingsStatistics(eventOf(context, event_token)),
  },
  Mutation: {
    addFileDevice: (_root, { event_token, device_token, device }, context) => {
      const store = eventOf(context, event_token);
      if (store.devices.has(device_token)) throw new Refusal('The device is already in the event.');
      store.save({ put: { devices: [{ ...device, device_token, process_passings: true }] } });
      announceDevice(context, store, device_token);
      return 'SUCCESS';
    },
    removeFileDevice: (_root, { event_token, device_token }, context) =>
      detachDevice(context, eventOf(context, event_token), device_token),
  },
};
