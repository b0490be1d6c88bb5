/*
 * Turns a device's sharing fields into a label, chip colour, owner and remaining time, or null
 * when it is neither shared nor reserved. An incoming share is tested first, so it wins over
 * `share_state`.
 */
import { formatDistanceToNow, isValid } from 'date-fns';
import type { Device } from '../../domain/generated/records';
import { deviceCode } from '../../domain/rules/deviceRecord';

type Shared = Pick<Device, 'access_mode' | 'share_state' | 'share_expires_at' | 'shared_owner_name'>;

export function describeDeviceSharing(device: Shared) {
  // A missing expiry becomes NaN and so an invalid date, whereas `new Date(null)` would be a valid
  // date in 1970.
  const expiry = new Date(device.share_expires_at ?? NaN);
  const timeLeft = isValid(expiry) ? formatDistanceToNow(expiry) : null;
  const owner = sharingOwner(device);
  const state = deviceCode(device.share_state);
  if (isSharedIn(device)) return { label: 'Shared', color: 'secondary', owner, timeLeft } as const;
  if (state === 'SHARED') return { label: 'Shared out', color: 'secondary', owner, timeLeft } as const;
  if (state === 'RESERVED') return { label: 'Reserved', color: 'warning', owner, timeLeft } as const;
  return null;
}

/** Whether another account has shared this device with the current account. */
export function isSharedIn(device: Shared): boolean {
  return deviceCode(device.access_mode) === 'SHARED_IN';
}

export function sharingOwner(device: Shared): string | null {
  // A blank name gives null too.
  return (isSharedIn(device) && device.shared_owner_name?.trim()) || null;
}
