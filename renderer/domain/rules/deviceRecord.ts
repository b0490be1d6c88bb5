/*
 * Answers questions about a device record: what kind it is, what state it is in and how to label
 * it. The checks compare codes through `deviceCode`, so case and surrounding spaces do not matter.
 * Readers on the local network also need a usable address before they count as configured.
 */
import type { Device } from '../generated/records';

/**
 * Must match `device_model` in the device catalog exactly, because `isDrelixCloudBox` compares it
 * without normalizing.
 */
export const DRELIX_MODEL = 'Drelix ONE';
export const LLRP_MODEL = 'LLRP Reader';
export const FEIBOT_MODEL = 'Feibot F800';
export const MAX_PORT = 65_535;

export function deviceCode(value: string | null | undefined): string {
  return (value ?? '').trim().toUpperCase();
}

/** Adds the names of the checkpoints, because most events use several readers with the same name. */
export function nameWithPlaces(name: string, places: readonly string[] | null | undefined): string {
  return places?.length ? `${name} (${places.join(', ')})` : name;
}

/** Returns a string such as "Drelix 192.168.1.12:10000". */
export const nameWithAddress = (name: string, address: string | undefined) =>
  name && address ? `${name} ${address}` : name;

export const addressOf = ({ ip_address, port }: Device) => `${ip_address}:${port}`;

/** Returns the addresses by device token. */
export function addressesOfSameNamedReaders(devices: readonly Device[]): Record<string, string> {
  // Pending readers are left out, because they may have no address to tell them apart.
  const readers = devices.filter((device) => isLocalReader(device) && !isDeviceConfigPending(device));
  // Compares by identity, so a reader is not its own namesake. Names must match exactly, including
  // case.
  const isNamesake = (device: Device) =>
    readers.some((other) => other !== device && other.device_name === device.device_name);
  return Object.fromEntries(
    readers.filter(isNamesake).map((device) => [device.device_token ?? '', addressOf(device)]),
  );
}

export const isLocalReader = (device: Device) => deviceCode(device.device_interface) === 'TCPSOCKET';
export const isCloudDevice = (device: Device) => deviceCode(device.device_interface) === 'CLOUD';
export const isFileDevice = (device: Device) => deviceCode(device.device_interface) === 'FILE';

export function isDrelixCloudBox(device: Device): boolean {
  return isCloudDevice(device) && device.device_model === DRELIX_MODEL;
}

export function isPexlaApp(device: Device): boolean {
  // A missing model or type becomes the text "undefined", which does not match the pattern.
  return isCloudDevice(device) && /pexla/i.test(`${device.device_model} ${device.device_type}`);
}

export function isDeviceReading({ device_status }: Device): boolean {
  return ['READING', 'START', 'PLAY', 'PLAYING'].includes(deviceCode(device_status));
}

export function isDeviceOnline({ device_status }: Device): boolean {
  return ['ONLINE', 'CONNECTED'].includes(deviceCode(device_status));
}

/**
 * Only local readers can be pending; cloud and file devices need no address here.
 */
export function isDeviceConfigPending(device: Device): boolean {
  if (!isLocalReader(device)) return false;
  // `Number.isInteger` rejects a missing port, which is why the `!` after it holds. `MAX_PORT` is
  // not checked here.
  const hasAddress = Boolean(device.ip_address?.trim()) && Number.isInteger(device.port) && device.port! > 0;
  return deviceCode(device.device_status) === 'CONFIG_PENDING' || !hasAddress;
}

/**
 * Removes leading zeros, because operating systems read numbers with a leading zero as octal. Returns null if the text
 * is not an IPv4 address.
 */
export function readIpAddress(text: string): string | null {
  // Surrounding spaces make the text invalid, so callers must trim it first.
  if (!/^\d{1,3}(\.\d{1,3}){3}$/.test(text)) return null;
  const numbers = text.split('.').map(Number);
  return numbers.every((number) => number <= 255) ? numbers.join('.') : null;
}
