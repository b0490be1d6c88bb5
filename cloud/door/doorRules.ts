import { Kind, type OperationDefinitionNode } from 'graphql';
import type { CloudContext } from '../graphql/cloudContext';

/** The backend takes the stand-in for a program on this computer. These are nothing that a browser may ask of it. */
const CLOSED = new Set([
  // Files of this computer.
  'exportEventToFile',
  'importEventFromFile',
  // Readers on the local network.
  'addLocalDevice',
  'saveLocalDevice',
  'removeLocalDevice',
  'handleLocalDevice',
  'disconnectLocalDevices',
  'signOut',
  'setDeviceSpySession',
  'localDeviceUpdated',
  'deviceSpyEvent',
  // What the desktop's page hands on from the cloud, and the desktop's own line there.
  'addPassingExt',
  'addPexlaActionExt',
  'applyEventConfigurationUpdate',
  'resyncPowerSync',
  'setPowerSyncUploadGateMode',
  // Steps of sharing an event, which the stand-in takes after its own checks.
  'getEventShareCounts',
  'packSharedEvent',
  'fetchSharedEvents',
]);

/** The stand-in answers these to the public only: a company gets its own records, with their codes. */
const PUBLIC_COPIES = new Set(['getEventScreens']);

/** Whether an operation goes to the backend as it is. Fragments at its root could hide any field, so they stay out. */
export function isPassedOn(
  { selectionSet }: OperationDefinitionNode,
  { company }: CloudContext,
  isOwn: (field: string) => boolean,
): boolean {
  if (!company) return false;
  const names = selectionSet.selections.map((each) => (each.kind === Kind.FIELD ? each.name.value : null));
  const fields = names.filter((name) => name !== '__typename');
  const isOpen = (name: string | null) =>
    name !== null && !CLOSED.has(name) && (!isOwn(name) || PUBLIC_COPIES.has(name));
  return fields.length > 0 && fields.every(isOpen);
}
