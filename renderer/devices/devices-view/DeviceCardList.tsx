/*
 * Shows the devices and cameras assigned to an event as cards and runs the actions chosen on them.
 * Simple commands are sent at once, the spy opens through its provider, and the remaining actions
 * open a dialog that is held in one state variable, so at most one is open. Rewind, remove and
 * purge then run through `closeAfter`, which blocks the dialog while the work runs and closes it
 * on success. Cameras get their own card and do not use these handlers.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyStateCard } from '../../grids/panels/EmptyStateCard';
import { useDeletedPassingsText } from '../../data/event/passingsCount';
import { useEventRaces } from '../../domain/stores/useEventData';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { CameraCard } from '../camera/assignment/CameraCard';
import { isVistrelDeviceRow, mergeVistrelDeviceRows } from '../camera/inventory/cameraRows';
import { useEventCameraInventory } from '../camera/RaceVideosProvider';
import type { DeviceHandlers } from '../device-cards/DeviceActions';
import { DeviceCard } from '../device-cards/DeviceCard';
import { useCheckpointOptions } from '../device-cards/useCheckpointOptions';
import { DeviceDialog } from '../device-dialog/DeviceDialog';
import { useDeviceSpy } from '../device-spy/DeviceSpyProvider';
import { useDevices } from '../provider/DevicesProvider';
import type { EventDevice } from '../provider/devicesState';
import { RewindPassingsDialog } from '../rewind-dialog/RewindPassingsDialog';
import { DEVICES_HELP } from './devicesViewModel';
import { useDeviceCommands } from './useDeviceCommands';

/**
 * The keys equal the dialog kinds that need a confirmation, so the texts can be looked up by
 * `dialog.kind`. The texts are passed to `t` when shown.
 */
const QUESTIONS = {
  remove: {
    title: 'Remove the device from the event?',
    text: 'The passings captured by the device will not be removed. You can bind the device again anytime.',
  },
  purge: {
    title: 'Purge all passings from the device?',
    text: 'This purge operation cannot be undone. Are you sure you want to proceed?',
  },
};

/** The device is kept while the dialog fades out, so that its content does not change. */
interface DeviceDialogState {
  /**
   * Equals the names of the menu actions that open a dialog, so an action can be stored as the
   * kind without translation. A new menu action without its own branch in `onMenuAction` would
   * have to be added here.
   */
  kind: 'configure' | 'rewind' | 'remove' | 'purge';
  device: EventDevice;
  open: boolean;
}

export function DeviceCardList({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { devices, initialLoadingDevices, refreshingDevices, devicesUnavailable, getEventDevices } =
    useDevices();
  const inventory = useEventCameraInventory();
  const checkpointsOptions = useCheckpointOptions(event_token);
  const { races } = useEventRaces(event_token);
  // The checkpoints of all races in race order. A race without checkpoints adds nothing, and a
  // checkpoint used by two races appears twice.
  const course = races.flatMap(({ checkpoints }) => checkpoints ?? []).map((pass) => pass.checkpoint_token);
  const rows = mergeVistrelDeviceRows(devices, inventory.cameras, course);
  const commands = useDeviceCommands(event_token);
  const { openDeviceSpy } = useDeviceSpy();
  const [dialog, setDialog] = useState<DeviceDialogState | null>(null);
  // Shared by the dialogs, since only one of them is open at a time.
  const [isWorking, setIsWorking] = useState(false);
  // Set only while the purge question is open, so the passings of a device are not looked up for
  // the other dialogs. Otherwise it is false or undefined, and the hook below gets null.
  const purgedToken = dialog?.kind === 'purge' && dialog.open && dialog.device.device_token;
  const purgedPassings = useDeletedPassingsText(
    purgedToken ? { event_token, device_token: purgedToken } : null,
  );
  // `void` makes the effect return undefined; React would take a returned value for a cleanup
  // function.
  useEffect(() => void getEventDevices(), [getEventDevices]);

  const handlers: DeviceHandlers = {
    onCommand: (device, command) => void commands.sendCommand(device, command),
    onToggleProcessing: (device) => void commands.toggleProcessing(device),
    // Connect, disconnect and sync are shortcuts for device commands. After the spy branch only
    // dialog kinds are left, so the last branch can use the action directly.
    onMenuAction(device, action) {
      if (action === 'connect') void commands.sendCommand(device, 'CONNECT');
      else if (action === 'disconnect') void commands.sendCommand(device, 'DISCONNECT');
      else if (action === 'sync') void commands.sendCommand(device, 'SYNC_CLOCK');
      else if (action === 'spy') openDeviceSpy(device);
      else setDialog({ kind: action, device, open: true });
    },
  };

  // Compares with the dialog of the render that created this function. If the user dismisses a
  // purge of device A and opens a rewind for device B while the purge still runs, the late close
  // finds another object and leaves the rewind open.
  const close = () => setDialog((shown) => (shown && shown === dialog ? { ...shown, open: false } : shown));
  // `work` resolves to true on success. With false the dialog stays open, so the user can try
  // again or cancel. The promise should not reject, since the flag is reset only after it
  // resolves.
  async function closeAfter(work: Promise<boolean>) {
    setIsWorking(true);
    if (await work) close();
    setIsWorking(false);
  }

  // Devices that are already loaded are shown without waiting for the cameras. The progress bar
  // stays only while the first device load runs, or while the cameras load and there is no row
  // yet.
  if (initialLoadingDevices || (inventory.initialLoading && rows.length === 0))
    return <LinearProgress aria-label={t('Devices')} />;
  // Replaces the whole list, camera cards included, and retrying loads only the devices again.
  if (devicesUnavailable) {
    return (
      <Alert severity="error" action={<Button onClick={() => void getEventDevices()}>{t('Retry')}</Button>}>
        {t('An error occurred')}
      </Alert>
    );
  }
  // The empty state is left out if the camera inventory failed, because assigned cameras could
  // then be missing from the rows. Each dialog stays mounted after closing, until another kind is
  // chosen, and gets `open` from the state. Remove and purge share one confirmation; its text ends
  // with `purgedPassings`, which is requested only for a purge.
  return (
    <Stack spacing={1.5} aria-busy={refreshingDevices}>
      {rows.length === 0 && !inventory.error && (
        <EmptyStateCard
          title={t('No devices assigned to the event')}
          subtitle={t('Add a timing device or Vistrel from the Devices menu to get started.')}
          helpLink={DEVICES_HELP}
        />
      )}
      {rows.map((device) =>
        isVistrelDeviceRow(device) ? (
          <CameraCard
            key={device.device_token}
            camera={device.camera}
            checkpoints={checkpointsOptions}
            stale={Boolean(inventory.error)}
          />
        ) : (
          <DeviceCard
            key={device.device_token}
            device={device}
            checkpointsOptions={checkpointsOptions}
            handlers={handlers}
          />
        ),
      )}
      {dialog?.kind === 'configure' && (
        <DeviceDialog
          isLocal
          isEditing
          open={dialog.open}
          handleClose={close}
          event_token={event_token}
          deviceToAdd={dialog.device}
          checkpointsOptions={checkpointsOptions}
        />
      )}
      {dialog?.kind === 'rewind' && (
        <RewindPassingsDialog
          open={dialog.open}
          handleClose={close}
          handleAccept={(window) => void closeAfter(commands.submitRewind(dialog.device, window))}
          isLoading={isWorking}
        />
      )}
      {(dialog?.kind === 'remove' || dialog?.kind === 'purge') && (
        <ConfirmationDialog
          open={dialog.open}
          title={t(QUESTIONS[dialog.kind].title)}
          description={t(QUESTIONS[dialog.kind].text) + purgedPassings}
          handleClose={close}
          handleAccept={() =>
            void closeAfter((dialog.kind === 'purge' ? commands.purge : commands.remove)(dialog.device))
          }
          isLoading={isWorking}
        />
      )}
    </Stack>
  );
}
