/*
 * Decides how a cloud device is labelled in the picker and why a device or camera may be refused.
 * The chip and the refusal are separate decisions over the same fields, so a change to one usually
 * needs a look at the other. In each function the first matching condition wins, which makes the
 * order of the checks part of the rules.
 */
import type { ChipProps } from '@mui/material/Chip';
import type { CompanyCloudDevice } from '../../domain/generated/records';
import { deviceCode } from '../../domain/rules/deviceRecord';
import type { VistrelDeviceRow } from '../camera/inventory/cameraRows';
import { describeVistrelError } from '../camera/service/vistrelErrors';
import { isSharedIn } from '../device-cards/deviceSharing';

export function cloudDeviceShareChip(
  device: CompanyCloudDevice,
  eventToken: string,
): { label: string; color: ChipProps['color'] } {
  // `deviceCode` normalizes the value, so ' reserved ' is compared as 'RESERVED'.
  const shareState = deviceCode(device.share_state);
  if (device.event_token === eventToken) return { label: 'In event', color: 'info' };
  if (shareState === 'RESERVED') return { label: 'Reserved', color: 'warning' };
  // A device that others share with this account may have the state SHARED as well, so it is
  // excluded here and gets its label further down.
  if (shareState === 'SHARED' && !isSharedIn(device)) return { label: 'Shared out', color: 'secondary' };
  // Comes before the check for 'Shared', so a shared-in device that is busy reads 'In use'.
  if (device.event_token || device.in_use) return { label: 'In use', color: 'warning' };
  if (isSharedIn(device)) return { label: 'Shared', color: 'secondary' };
  return { label: 'Available', color: 'success' };
}

export function cloudDeviceRefusal(device: CompanyCloudDevice, eventToken: string): string | null {
  const shareState = deviceCode(device.share_state);
  if (device.event_token === eventToken) return 'Selected device is in use in this event (In event).';
  // Has to precede the checks below: a shared-in device without an event can be added even if its
  // state is SHARED or `in_use` is set. With an event token it falls through and is refused.
  if (!device.event_token && isSharedIn(device)) return null;
  if (shareState === 'RESERVED') return 'Selected device is reserved for sharing.';
  if (shareState === 'SHARED') return 'Selected device is currently shared with another account.';
  return device.event_token || device.in_use ? 'Selected device is in use in another event (In use).' : null;
}

/**
 * Why the camera cannot be added to the event, or null if it can. `error` is set if the cameras could not be refreshed.
 */
export function cameraRefusal(row: VistrelDeviceRow, eventToken: string, error: unknown): string | null {
  // A load error takes precedence, because the rights in the row may then be out of date. Without
  // one, missing rights are described through an access error.
  if (error || !row.camera.canManage)
    return describeVistrelError(error ?? new Error('VISTREL_ACCESS_DENIED'));
  // Checked before the general device rules, so a camera that is recording gets this message even
  // if it is also in use elsewhere.
  if (row.camera.activeRecording) return 'Finish recording before changing the camera assignment.';
  return cloudDeviceRefusal(row, eventToken);
}
