/*
 * Lets a company list, attach, rewind and command its timing devices, and lets an event's page
 * collect their readings. Resolvers reach devices through timingDevices or ownDevice, which look
 * only among the devices of the company that companyOf yields and leave out cameras. Attachments
 * live in the cloud's devices, while one DeviceReadings object is shared with DeviceReports, which
 * answers the report route and holds status and commands. Whenever a device is detached here, its
 * readings are settled first.
 */
import { GraphQLError } from 'graphql';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { Cloud, CloudService } from '../cloudService';
import { companyOf, type CloudContext } from '../accounts/cloudContext';
import { CAMERA_MODEL, DEVICE_TYPES, JUDGES_APP_MODEL, type CloudDevice } from './cloudDevices';
import { DeviceReadings } from './deviceReadings';
import { DeviceReports } from './deviceReports';
import { createDevicesPage } from './devicesPage';

interface DeviceInEvent {
  event_token: string;
  device_token: string;
}

/**
 * The caller lists the devices it still wants, with the processing state it wants for each. An
 * attached device that is missing from the list gets detached.
 */
interface Exchange {
  event_token: string;
  devices: { device_token: string; process_passings: boolean; switched_at?: string | null }[];
  stored: string[];
}

type Rewind = DeviceInEvent & { start_timestamp: string; end_timestamp: string };

/**
 * The event token itself stays in the answer through the spread, and in_use is derived from it, so
 * the two cannot disagree.
 */
const describeDevice = (device: CloudDevice) => ({
  ...device,
  device_type: DEVICE_TYPES.get(device.device_model),
  in_use: device.event_token !== null,
  pexla_public_id: device.device_model === JUDGES_APP_MODEL ? device.device_serial_number : null,
});

/**
 * Compares with null instead of testing for a falsy value, because 0 is a valid number of
 * milliseconds.
 */
function timeOf(text: string): number {
  const millis = wallClockMillis(text);
  if (millis === null) throw new GraphQLError(`The time "${text}" is not valid.`);
  return millis;
}

export function createDevicesService(cloud: Cloud): CloudService {
  const { devices } = cloud;
  const readings = new DeviceReadings(cloud.database);
  const reports = new DeviceReports(cloud, readings);

  // Goes through devices.ofCompany directly and not through timingDevices, so cameras of the
  // deleted event are detached as well.
  cloud.eventLifecycle.on('deleted', (eventToken, company) => {
    for (const { device_token, event_token } of devices.ofCompany(company)) {
      if (event_token !== eventToken) continue;
      readings.settle(device_token, undefined);
      devices.attach(device_token, null);
    }
  });

  /** Cameras have their own service. */
  const timingDevices = (context: CloudContext, company?: string) =>
    devices.ofCompany(companyOf(context, company)).filter((device) => device.device_model !== CAMERA_MODEL);

  // A device of another company, a camera and an unknown device all give the same error, so the
  // answer does not reveal which case applies.
  function ownDevice(context: CloudContext, matches: (device: CloudDevice) => boolean): CloudDevice {
    const device = timingDevices(context).find(matches);
    if (!device) throw new GraphQLError('DeviceNotFound');
    return device;
  }

  function exchangeReadings(
    _: unknown,
    { event_token, stored, ...request }: Exchange,
    context: CloudContext,
  ) {
    // The list is taken before the loop detaches anything, because has_detached later compares
    // against its length. Requested devices that are not attached to this event are ignored.
    const attached = timingDevices(context).filter((device) => device.event_token === event_token);
    const kept: string[] = [];
    for (const { device_token, process_passings } of attached) {
      const wanted = request.devices.find((device) => device.device_token === device_token);
      // Passes the stored list for a device that stays, even if that list is empty, and undefined
      // for one that is about to be detached.
      readings.settle(device_token, wanted && stored);
      if (!wanted) {
        devices.attach(device_token, null);
        continue;
      }
      kept.push(device_token);
      // Boolean() turns an absent or numeric flag into a real boolean, as the strict comparison
      // would otherwise see a change on each exchange.
      if (wanted.process_passings === Boolean(process_passings)) continue;
      devices.attach(device_token, event_token, wanted.process_passings);
      // The backend may have been offline when the operator turned on processing.
      if (wanted.process_passings && wanted.switched_at) readings.sendAgain(device_token, wanted.switched_at);
    }
    // If devices A and B were attached and the request names only A, kept has 1 entry against 2,
    // so has_detached is true and only A's waiting readings are returned.
    return {
      has_detached: kept.length < attached.length,
      readings: kept.flatMap((token) => readings.waitingOf(token)),
    };
  }

  const Query = {
    getCompanyCloudDevicesList: (_: unknown, args: { company_api_token: string }, context: CloudContext) =>
      timingDevices(context, args.company_api_token).map(describeDevice),

    // Serial numbers that match no device are left out of the answer. A device without a status is
    // listed as not connected, with startMode false and no battery or temperature value.
    getDrelixStatus: (_: unknown, { serialNumbers }: { serialNumbers: string[] }, context: CloudContext) =>
      timingDevices(context)
        .filter((device) => serialNumbers.includes(device.device_serial_number))
        .map(({ device_token, device_serial_number }) => {
          const status = reports.statusOf(device_token);
          return {
            serialNumber: device_serial_number,
            connected: status !== null,
            startMode: status?.reading ?? false,
            batteryPercentage: status?.battery,
            cpuTemperature: status?.temperature,
          };
        }),
  };

  const Mutation = {
    exchangeReadings,

    attachDevice(_: unknown, { event_token, device_token }: DeviceInEvent, context: CloudContext) {
      const device = ownDevice(context, (own) => own.device_token === device_token);
      // A free device has a null token, which falls back to the requested event and passes.
      // Attaching again to the same event passes too; only a different event is refused.
      if ((device.event_token ?? event_token) !== event_token)
        throw new GraphQLError('DeviceInUseInAnotherEvent');
      devices.attach(device_token, event_token);
      return describeDevice(device);
    },

    rewindCloudDeviceV2(_: unknown, rewind: Rewind, context: CloudContext) {
      const { event_token, device_token } = rewind;
      // Called only for its error: the device must belong to the company and be attached to this
      // very event before anything is sent again.
      ownDevice(context, (own) => own.device_token === device_token && own.event_token === event_token);
      // An end of 10:00:05.400 has a remainder of 400, so the limit becomes 10:00:05.999. An end
      // of exactly 10:00:05 gives the same limit.
      const end = timeOf(rewind.end_timestamp);
      // Includes readings within the last second of the range.
      const to = formatWallClock(end - (end % 1000) + 999);
      return readings.sendAgain(device_token, formatWallClock(timeOf(rewind.start_timestamp)), to);
    },

    sendIoTCommand(_: unknown, args: { systemID: string; command: string }, context: CloudContext) {
      const device = ownDevice(context, (own) => own.device_serial_number === args.systemID);
      if (!['START', 'STOP'].includes(args.command))
        throw new GraphQLError('The device does not support this command.');
      reports.queueCommand(device.device_token, args.command);
      // Confirms that the command was handed to the reports, not that the device has carried it
      // out.
      return 'SUCCESS';
    },
  };

  return {
    routes: { ...createDevicesPage(cloud), 'POST /devices/report': reports.route },
    resolvers: { Query, Mutation },
  };
}
