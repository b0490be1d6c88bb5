/*
 * Gives Vistrel cameras the same field names as ordinary devices, so that both can be sorted and
 * listed together. Each such row keeps its whole camera and carries a `kind` by which it can be
 * told apart again. The checkpoint of an assignment is named separately, from the event's own
 * choices where possible.
 */
import type { Device } from '../../../domain/generated/records';
import type { Choice } from '../../../ui/dialogs/ChoiceField';
import { sortedByName } from '../../devices-view/devicesViewModel';
import type { VistrelAssignment, VistrelCamera } from '../service/vistrelRecords';

export interface VistrelDeviceRow {
  kind: 'vistrel';
  camera: VistrelCamera;
  device_token: string;
  device_name?: string | null;
  event_token?: string | null;
  in_use: boolean;
}

export function isVistrelDeviceRow(row: object): row is VistrelDeviceRow {
  return 'kind' in row && row.kind === 'vistrel';
}

/**
 * The camera's id takes the place of the device token, and any assignment counts as being in use.
 */
function toVistrelDeviceRow(camera: VistrelCamera): VistrelDeviceRow {
  const { id, name, assignment } = camera;
  return {
    kind: 'vistrel',
    camera,
    device_token: id,
    device_name: name,
    event_token: assignment?.eventToken,
    in_use: Boolean(assignment),
  };
}

export function mergeVistrelDeviceRows<
  Row extends Pick<Device, 'device_name' | 'device_token' | 'checkpoints'>,
>(
  devices: readonly Row[],
  cameras: readonly VistrelCamera[],
  course?: readonly unknown[],
): (Row | VistrelDeviceRow)[] {
  // Sorting happens after the merge, so cameras appear among the devices and not behind them.
  return sortedByName([...devices, ...cameras.map(toVistrelDeviceRow)], course);
}

/** The checkpoint's name in the cloud may be outdated, so it is used only if the event has no such checkpoint. */
export function checkpointNameOf(
  assignment: VistrelAssignment | null | undefined,
  checkpoints: readonly Choice[],
): string {
  const own = checkpoints.find(({ value }) => value === assignment?.checkpointToken);
  // The result is an empty string if neither name exists, so callers can add their own fallback
  // with `||`.
  return own?.label ?? assignment?.checkpointName ?? '';
}
