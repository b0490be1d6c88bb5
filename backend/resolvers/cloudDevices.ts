import { GraphQLError } from 'graphql';
import type { CompanyCloudDevice, DrelixStatus } from '../../renderer/domain/generated/records';
import { isCloudDevice } from '../../renderer/domain/rules/deviceRecord';
import { CloudUnavailable } from '../cloud/cloudClient';
import type { Resolvers } from '../generated/resolvers';
import type { RefusalReason } from '../refusals';
import { withFields } from '../storage/recordChanges';
import { companyOf, eventOf, type BackendContext } from './backendContext';
import { attachDevice, changeDevice, detachDevice, deviceOf, hasValidSettings } from './devices';

const LIST = `query GetCompanyCloudDevicesList($company_api_token: ID!) {
  getCompanyCloudDevicesList(company_api_token: $company_api_token) {
    device_token device_name device_icon_url device_type device_model event_token in_use
    access_mode share_state share_expires_at shared_owner_name
  }
}`;

const STATUS = `query GetDrelixStatus($serialNumbers: [ID!]!) {
  getDrelixStatus(serialNumbers: $serialNumbers) { serialNumber batteryPercentage cpuTemperature connected startMode }
}`;

const REWIND = `mutation RewindCloudDeviceV2(
  $event_token: ID!, $device_token: ID!, $start_timestamp: AWSDateTime!, $end_timestamp: AWSDateTime!
) {
  rewindCloudDeviceV2(
    event_token: $event_token, device_token: $device_token
    start_timestamp: $start_timestamp, end_timestamp: $end_timestamp
  )
}`;

const COMMAND = `mutation SendIoTCommand(
  $systemID: String!, $signature: String!, $command: String!, $piSerialNumber: String!
) {
  sendIoTCommand(systemID: $systemID, signature: $signature, command: $command, piSerialNumber: $piSerialNumber)
}`;

const BINDING_REFUSALS: readonly RefusalReason[] = [
  'DeviceInUseInAnotherEvent',
  'DeviceNotFound',
  'DeviceReservedForShare',
  'DeviceSharedWithAnotherAccount',
];

const forwardToCloud = <Value>({ backend, caller }: BackendContext, query: string, variables: object) =>
  backend.cloud.request<Value>(query, variables, { idToken: caller.idToken });

function emptyWithoutCloud(error: unknown): never[] {
  if (error instanceof CloudUnavailable) return [];
  throw error;
}

function bindingRefusal(error: unknown): RefusalReason {
  if (!(error instanceof GraphQLError)) throw error;
  if (error instanceof CloudUnavailable) return 'CloudEventNotReadyForDeviceBinding';
  return BINDING_REFUSALS.find((code) => code === error.message) ?? 'FailedToBindDevice';
}

/** Devices and apps that report to the cloud. Changes made without internet are sent to the cloud later. */
export const cloudDeviceResolvers: Resolvers = {
  Query: {
    getCompanyCloudDevicesList: (_root, variables, context) => {
      companyOf(context, variables.company_api_token);
      return forwardToCloud<CompanyCloudDevice[]>(context, LIST, variables).catch(emptyWithoutCloud);
    },
    getDrelixStatus: (_root, variables, context) =>
      forwardToCloud<DrelixStatus[]>(context, STATUS, variables).catch(emptyWithoutCloud),
  },
  Mutation: {
    addCloudDevice: (_root, { event_token, device_token, device }, context) => {
      const store = eventOf(context, event_token);
      if (store.devices.has(device_token)) return 'DeviceInUseInCurrentEvent' satisfies RefusalReason;
      const sent = { ...device, device_token, device_interface: 'CLOUD', process_passings: true };
      if (!hasValidSettings(store, sent)) return 'FailedToBindDevice' satisfies RefusalReason;
      return context.backend.cloudDeviceSync
        .attach(store, device_token, context.caller.idToken, (known) =>
          attachDevice(context, store, { ...sent, ...known, device_token }),
        )
        .then(() => 'SUCCESS', bindingRefusal);
    },

    saveCloudDevice: async (_root, { event_token, device_token, device }, context) => {
      const store = eventOf(context, event_token);
      const old = deviceOf(store, device_token, isCloudDevice);
      const next = withFields(old, device);
      await changeDevice(context, store, next);
      if (next.process_passings !== old.process_passings) {
        await context.backend.cloudDeviceSync.exchange(store, context.caller.idToken);
      }
      return 'SUCCESS';
    },

    removeCloudDevice: async (_root, { event_token, device_token }, context) => {
      const { cloudDeviceSync } = context.backend;
      const store = eventOf(context, event_token);
      if (store.devices.has(device_token)) deviceOf(store, device_token, isCloudDevice);
      // The device's readings up to now still belong to the event.
      const hasCloud = await cloudDeviceSync.exchange(store, context.caller.idToken);
      detachDevice(context, store, device_token, isCloudDevice);
      if (hasCloud) await cloudDeviceSync.exchange(store, context.caller.idToken);
      cloudDeviceSync.follow(store);
      return 'SUCCESS';
    },

    // Fails if the cloud is unavailable, because returning 0 would mean that the device has no readings.
    rewindCloudDeviceV2: async (_root, variables, context) => {
      const store = eventOf(context, variables.event_token);
      deviceOf(store, variables.device_token, isCloudDevice);
      const count = await forwardToCloud<number>(context, REWIND, variables);
      void context.backend.cloudDeviceSync.exchange(store, context.caller.idToken);
      return count;
    },

    sendIoTCommand: (_root, variables, context) => forwardToCloud<string>(context, COMMAND, variables),
  },
};
