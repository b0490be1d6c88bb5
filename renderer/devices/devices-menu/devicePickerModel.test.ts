/*
 * Checks the chip and the refusal for the same devices, always from the view of event E1, since
 * the two functions test their conditions in a different order.
 */
import { expect, test } from 'vitest';
import type { CompanyCloudDevice } from '../../domain/generated/records';
import { cloudDeviceShareChip, cloudDeviceRefusal } from './devicePickerModel';

// The label alone does not tell whether a device can be added: the last case reads 'In use' and is
// still accepted. The reserved case in lower case with spaces shows that codes are normalized.
test.each<[CompanyCloudDevice, string, string | null]>([
  [{}, 'Available', null],
  [{ event_token: 'E1', share_state: 'RESERVED' }, 'In event', 'in this event'],
  [{ event_token: 'E2', access_mode: 'SHARED_IN' }, 'In use', 'in another event'],
  [{ in_use: true }, 'In use', 'in another event'],
  [{ share_state: ' reserved ' }, 'Reserved', 'reserved for sharing'],
  [{ share_state: 'SHARED' }, 'Shared out', 'with another account'],
  [{ share_state: 'SHARED', access_mode: 'SHARED_IN' }, 'Shared', null],
  [{ in_use: true, access_mode: 'SHARED_IN' }, 'In use', null],
])('shows whether a cloud device can be added: %j → "%s"', (device, label, refusal) => {
  expect(cloudDeviceShareChip(device, 'E1').label).toBe(label);
  // A null refusal stays null and has to match exactly; a text only has to occur in the message.
  expect(cloudDeviceRefusal(device, 'E1')).toEqual(refusal && expect.stringContaining(refusal));
});
