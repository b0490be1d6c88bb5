import { randomBytes } from 'node:crypto';
import {
  isDeviceConfigPending,
  isLocalReader,
  readIpAddress,
} from '../../renderer/domain/rules/deviceRecord';
import type { Resolvers } from '../generated/resolvers';
import { Refusal, type RefusalReason } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { withFields } from '../storage/recordChanges';
import type { StoredDevice } from '../storage/records';
import { eventOf } from './backendContext';
import { attachDevice, changeDevice, detachDevice, deviceOf, hasValidSettings } from './devices';

const SECOND = String.raw`\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d`;
const COMMAND = new RegExp(
  `^(SYNC_CLOCK|(START|STOP)(_READER_[12]|_BOTH_READERS)?|REWIND;${SECOND};${SECOND})$`,
);

/** Short, because notifications name the reader by this token. */
function newReaderToken(store: EventStore): string {
  const token = `R${randomBytes(2).toString('hex').toUpperCase()}`;
  return store.devices.has(token) || store.formerDevices.has(token) ? newReaderToken(store) : token;
}

function readerToStore(store: EventStore, sent: StoredDevice): StoredDevice | null {
  const reader = { ...sent, device_interface: 'TCPSOCKET' };
  if (!hasValidSettings(store, reader)) return null;
  if (isDeviceConfigPending(reader)) {
    return {
      ...reader,
      device_status: 'CONFIG_PENDING',
      process_passings: false,
      ip_address: null,
      port: null,
    };
  }
  const ip_address = readIpAddress(reader.ip_address!.trim());
  if (!ip_address) return null;
  return {
    ...reader,
    ip_address,
    device_status: 'NOT_SET',
    process_passings: reader.process_passings ?? false,
  };
}

export const localReaderResolvers: Resolvers = {
  Mutation: {
    addLocalDevice: (_root, { event_token, device }, context) => {
      const store = eventOf(context, event_token);
      const reader = readerToStore(store, { ...device, device_token: newReaderToken(store) });
      return reader ? attachDevice(context, store, reader) : ('FailedToAddDevice' satisfies RefusalReason);
    },

    saveLocalDevice: async (_root, { event_token, device_token, device }, context) => {
      const store = eventOf(context, event_token);
      const old = deviceOf(store, device_token, isLocalReader);
      // A reader starts to process passings once its settings are complete.
      const opening = isDeviceConfigPending(old) ? { process_passings: true } : {};
      const reader = readerToStore(store, withFields(old, { ...opening, ...device }));
      if (!reader) return 'FailedToAddDevice' satisfies RefusalReason;
      await changeDevice(context, store, reader);
      context.backend.readers.reconfigure(store, reader);
      return 'SUCCESS';
    },

    removeLocalDevice: (_root, { event_token, device_token }, context) =>
      detachDevice(context, eventOf(context, event_token), device_token, isLocalReader),

    // The stored address of the reader is used, not the address that the page sends.
    handleLocalDevice: (_root, { event_token, device, command }, context) => {
      const { readers } = context.backend;
      const store = eventOf(context, event_token);
      const reader = deviceOf(store, device.device_token, isLocalReader);
      if (isDeviceConfigPending(reader)) return 'CONFIG_PENDING';
      if (command === 'CONNECT') {
        readers.connect(store, reader);
        return 'SUCCESS';
      }
      if (command === 'DISCONNECT') {
        readers.disconnect(store, reader.device_token);
        return 'SUCCESS';
      }
      if (!COMMAND.test(command)) throw new Refusal('The device does not support this command.');
      if (!readers.send(store, reader.device_token, command)) return 'NTPACTIVE';
      return command.startsWith('REWIND') ? 'SUCCESS_REWIND' : 'SUCCESS';
    },

    disconnectLocalDevices: (_root, { event_token }, { backend }) => {
      backend.readers.leave(event_token);
      backend.cloudDeviceSync.leave(event_token);
      return 'SUCCESS';
    },

    setDeviceSpySession: (_root, { device_token, active }, { backend }) => {
      backend.readers.setSpied(device_token, active);
      return 'SUCCESS';
    },
  },
};
