/*
 * Holds the state of the device dialog and saves its form. Edits pass through `change`;
 * `saveDevice` validates the whole form, sends it along the reader or the cloud path, and closes
 * the dialog only after success. Each path returns a success message or false, so the toast and
 * the closing are handled in one place.
 */
import { useApolloClient } from '@apollo/client/react';
import { useState } from 'react';
import {
  AddCloudDeviceDocument,
  AddLocalDeviceDocument,
  GetCompanyCloudDevicesListDocument,
  GetEventDevicesListDocument,
  SaveLocalDeviceDocument,
} from '../../data/generated/graphql';
import { succeeds } from '../../data/mutationResults';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { useDevices } from '../provider/DevicesProvider';
import {
  initDeviceForm,
  remainingProblems,
  toDeviceInput,
  toReaderInput,
  validateDeviceForm,
  type DeviceForm,
  type DeviceProblems,
  type DeviceToAdd,
} from './deviceDialogModel';

export interface DeviceDialogProps {
  open: boolean;
  handleClose: () => void;
  event_token: string;
  /** The form is reset when the device changes. */
  deviceToAdd: DeviceToAdd;
  isLocal: boolean;
  checkpointsOptions: readonly Choice[];
  isEditing?: boolean;
}

export function useDeviceDialog(props: DeviceDialogProps) {
  const { open, handleClose, event_token, deviceToAdd, isLocal, isEditing = false } = props;
  const client = useApolloClient();
  const { addOptimisticCloudDevice } = useDevices();
  const [form, setForm] = useState(() => initDeviceForm(deviceToAdd, isLocal));
  const [problems, setProblems] = useState<DeviceProblems>({});
  const [saving, setSaving] = useState(false);
  // Records what the form was last filled for. Devices are compared by identity, so a caller that
  // passes a newly built object on each render would wipe the user's edits.
  const [filledFor, setFilledFor] = useState({ open, deviceToAdd });
  // Setting state during render makes React render again before it updates the screen, so the
  // previous device's values do not appear. `filledFor` must be updated here, or the condition
  // would stay true and loop.
  if (filledFor.open !== open || filledFor.deviceToAdd !== deviceToAdd) {
    setFilledFor({ open, deviceToAdd });
    setForm(initDeviceForm(deviceToAdd, isLocal));
    setProblems({});
  }
  const device_token = deviceToAdd.device_token ?? '';

  // The updater functions let several changes made before the next render build on each other.
  function change(changes: Partial<DeviceForm>): void {
    setForm((current) => ({ ...current, ...changes }));
    setProblems((current) => remainingProblems(current, changes));
  }

  /** Returns the success message, or false after a failure. */
  async function saveReader(): Promise<string | false> {
    const device = toReaderInput(form, deviceToAdd, isEditing);
    const refetchQueries = [GetEventDevicesListDocument];
    if (isEditing) {
      const variables = { event_token, device_token, device };
      const request = client.mutate({ mutation: SaveLocalDeviceDocument, variables, refetchQueries });
      return (await succeeds(request, 'saveLocalDevice')) && 'Local device updated';
    }
    const variables = { event_token, device };
    const request = client.mutate({ mutation: AddLocalDeviceDocument, variables, refetchQueries });
    return (await succeeds(request, 'addLocalDevice')) && 'Local device added';
  }

  // The query refetched here is the company's cloud device list, so the added device is also
  // handed to the devices provider directly.
  async function addCloudDevice(): Promise<string | false> {
    const device = toDeviceInput(form, deviceToAdd);
    const request = client.mutate({
      mutation: AddCloudDeviceDocument,
      variables: { event_token, device_token, device },
      refetchQueries: [GetCompanyCloudDevicesListDocument],
    });
    if (!(await succeeds(request, 'addCloudDevice'))) return false;
    // Order matters: the form's values override the original device, and the last three fields
    // override both.
    addOptimisticCloudDevice({
      ...deviceToAdd,
      ...device,
      device_token,
      device_status: 'SYNCING',
      process_passings: true,
    });
    return 'Cloud device added';
  }

  // Fresh problems replace the old ones, and a single problem stops the save before any request.
  // When the save returns false, the dialog stays open with the edits kept, and `saving` is
  // cleared so the user can try again.
  async function saveDevice(): Promise<void> {
    const found = validateDeviceForm(form, deviceToAdd, isLocal);
    setProblems(found);
    if (Object.keys(found).length > 0) return;
    setSaving(true);
    const success = await (isLocal ? saveReader() : addCloudDevice());
    setSaving(false);
    if (!success) return;
    showSuccessToast(success);
    handleClose();
  }

  return { form, problems, saving, change, saveDevice };
}
