import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal, type RefusalReason } from '../refusals';
import { changedFields, withFields } from '../storage/recordChanges';
import { companyOf, eventOf } from './backendContext';
import { detachDevice } from './devices';

function unavailable(): never {
  throw new Refusal('CloudUnavailable');
}

/** Boxes that report to the cloud: without it there are none to find, and none to command. */
export const cloudDeviceResolvers: Resolvers = {
  Query: {
    getCompanyCloudDevicesList: (_root, { company_api_token }, context) => {
      companyOf(context, company_api_token);
      return [];
    },
    getDrelixStatus: () => [],
  },
  Mutation: {
    addCloudDevice: (_root, { event_token }, context) => {
      eventOf(context, event_token);
      return 'CloudEventNotReadyForDeviceBinding' satisfies RefusalReason;
    },

    saveCloudDevice: (_root, { event_token, device_token, device }, context) => {
      const store = eventOf(context, event_token);
      const old = store.devices.get(device_token);
      if (!old) throw new Refusal('DeviceNotFound');
      const next = withFields(old, device);
      const changed = changedFields(old, next);
      if (changed.length === 0) return 'SUCCESS';
      store.save({ put: { devices: [next] } });
      announceConfiguration(context.backend, store, {
        fields: changed.map((field) => `devices.${device_token}.${field}`),
        devices: [device_token],
      });
      return 'SUCCESS';
    },

    removeCloudDevice: (_root, { event_token, device_token }, context) =>
      detachDevice(context, eventOf(context, event_token), device_token),

    rewindCloudDeviceV2: (_root, { event_token }, context) => {
      eventOf(context, event_token);
      return 0;
    },
    sendIoTCommand: unavailable,
  },
};
