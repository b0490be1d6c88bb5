/*
 * Holds the logic of the device page that needs no React: the help address, the row order and the
 * counters.
 */
import type { Device } from '../../domain/generated/records';
import { isDeviceOnline, isDeviceReading } from '../../domain/rules/deviceRecord';
import { settings } from '../../settings';
import type { VistrelCamera } from '../camera/service/vistrelRecords';

export const DEVICES_HELP = `${settings.helpUrl}/timing-devices-integration/introduction-to-timing-devices`;

/**
 * Numeric comparison puts "Mat 2" before "Mat 10". Base sensitivity treats "mat" and "MAT" as
 * equal, so such rows move on to the checkpoint comparison.
 */
const byName = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/**
 * Backup files all have the same name, so rows with equal names are sorted by checkpoint. `course` lists the checkpoint
 * tokens in course order.
 */
export function sortedByName<Row extends Pick<Device, 'device_name' | 'device_token' | 'checkpoints'>>(
  rows: readonly Row[],
  course: readonly unknown[] = [],
): Row[] {
  // A row without a checkpoint, or with one that is not in the course, gets -1 and so sorts before
  // its namesakes.
  const placeOf = (row: Row) => course.indexOf(row.checkpoints?.[0]);
  // toSorted returns a new array, so the caller's readonly rows keep their order.
  return rows.toSorted(
    (a, b) =>
      byName.compare(a.device_name ?? '', b.device_name ?? '') ||
      placeOf(a) - placeOf(b) ||
      (a.device_token ?? '').localeCompare(b.device_token ?? ''),
  );
}

export function countDevices(devices: readonly Device[], cameras: readonly VistrelCamera[]) {
  // An empty array makes flatMap drop cameras that have no checkpoint.
  const filmed = cameras.flatMap(({ assignment }) => assignment?.checkpointToken ?? []);
  // The Set counts a checkpoint once, even if a device and a camera share it.
  return {
    assigned: devices.length + cameras.length,
    processing: devices.filter((device) => device.process_passings).length,
    online: devices.filter(isDeviceOnline).length,
    reading: devices.filter(isDeviceReading).length,
    checkpoints: new Set([...devices.flatMap((device) => device.checkpoints ?? []), ...filmed]).size,
  };
}
