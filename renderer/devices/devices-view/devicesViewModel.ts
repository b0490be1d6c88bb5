import type { Device } from '../../domain/generated/records';
import { isDeviceOnline, isDeviceReading } from '../../domain/rules/deviceRecord';
import { settings } from '../../settings';

export const DEVICES_HELP = `${settings.helpUrl}/timing-devices-integration/introduction-to-timing-devices`;

export function sortedByName<Row extends Pick<Device, 'device_name' | 'device_token'>>(
  rows: readonly Row[],
): Row[] {
  const compare = (a?: string | null, b?: string | null) => (a ?? '').localeCompare(b ?? '');
  return rows.toSorted(
    (a, b) => compare(a.device_name, b.device_name) || compare(a.device_token, b.device_token),
  );
}

export function countDevices(devices: readonly Device[]) {
  return {
    assigned: devices.length,
    processing: devices.filter((device) => device.process_passings).length,
    online: devices.filter(isDeviceOnline).length,
    reading: devices.filter(isDeviceReading).length,
    checkpoints: new Set(devices.flatMap((device) => device.checkpoints ?? [])).size,
  };
}
