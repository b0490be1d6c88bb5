/*
 * Keeps the device chosen in the menu and turns it into the props of the add dialog. Both kinds of
 * choice are checked first, and a refused one shows a toast and leaves the state alone. Closing
 * only switches `open` off, so the dialog keeps its device until the next choice replaces it.
 */
import { useState } from 'react';
import { isDesktopApp } from '../../data/runMode';
import type { CompanyCloudDevice } from '../../domain/generated/records';
import type { DeviceCatalogEntry } from '../../domain/rules/deviceCatalog';
import { showInfoToast } from '../../ui/toasts/toasts';
import { useCheckpointOptions } from '../device-cards/useCheckpointOptions';
import type { DeviceDialogProps } from '../device-dialog/useDeviceDialog';
import { cloudDeviceRefusal } from './devicePickerModel';

/**
 * The part of the dialog props that depends on the choice; the hook adds the rest on each render.
 */
type Chosen = Pick<DeviceDialogProps, 'open' | 'deviceToAdd' | 'isLocal'>;

/** `dialog` contains the props for `DeviceDialog`, or null if no device has been chosen yet. */
export function useDevicePicker(event_token: string) {
  const checkpointsOptions = useCheckpointOptions(event_token);
  const [chosen, setChosen] = useState<Chosen | null>(null);

  function chooseLocal(entry: DeviceCatalogEntry): void {
    // In the browser the local types are still listed, and choosing one explains where they can be
    // used.
    if (isDesktopApp) setChosen({ open: true, isLocal: true, deviceToAdd: entry });
    else showInfoToast('Local devices are only available in Windows & Mac apps');
  }

  // `__typename` is Apollo's own addition to query results and is left out, so that it does not
  // become part of `deviceToAdd`. The interface is set to CLOUD here, whatever the record
  // contains.
  function chooseCloud({ __typename, ...device }: CompanyCloudDevice & { __typename?: string }): void {
    const refusal = cloudDeviceRefusal(device, event_token);
    if (refusal) showInfoToast(refusal);
    else setChosen({ open: true, isLocal: false, deviceToAdd: { ...device, device_interface: 'CLOUD' } });
  }

  // Before the first choice the state is null and stays null.
  const handleClose = () => setChosen((shown) => shown && { ...shown, open: false });
  const dialog: DeviceDialogProps | null = chosen && {
    ...chosen,
    event_token,
    checkpointsOptions,
    handleClose,
  };
  return { chooseLocal, chooseCloud, dialog };
}
