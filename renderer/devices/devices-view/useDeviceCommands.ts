/*
 * Provides the actions an operator can run on a device: send a command, switch processing, remove,
 * purge and rewind. An action first picks its route from the kind of device, because local
 * readers, backup files and cloud devices use different mutations. The result then becomes a
 * toast, and after a success the shared device data or passing stores are brought up to date where
 * the action affects them. The actions that return a boolean let the caller tell a completed
 * request from a failed one.
 */
import { useApolloClient } from '@apollo/client/react';
import { useTranslation } from 'react-i18next';
import { useCloudOnline } from '../../data/cloudOnline';
import {
  GetCompanyCloudDevicesListDocument,
  HandleLocalDeviceDocument,
  PurgeLocalDevicePassingsDocument,
  RemoveCloudDeviceDocument,
  RemoveFileDeviceDocument,
  RemoveLocalDeviceDocument,
  RewindCloudDeviceV2Document,
  SaveCloudDeviceDocument,
  SaveLocalDeviceDocument,
  SendIoTCommandDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculationStarted } from '../../data/live/eventDataPreparation';
import { clearPassingStores } from '../../data/live/livePassings';
import { mutationResult, isMutationSuccess, succeeds } from '../../data/mutationResults';
import { isDesktopApp } from '../../data/runMode';
import { isCloudDevice, isLocalReader } from '../../domain/rules/deviceRecord';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useDevices } from '../provider/DevicesProvider';
import type { EventDevice } from '../provider/devicesState';
import { cloudRewindWindow, rewindCommand, type RewindWindow } from '../rewind-dialog/rewindModel';

/**
 * Maps answers of the local command mutation to the message shown for them. Other answers have no
 * entry and stay silent here, so the caller must handle them.
 */
const COMMAND_NOTICES = new Map([
  ['NOT_AVAILABLE_FROM_CLOUD', 'INFO_COMMAND_NOT_AVAILABLE'],
  ['CONFIG_PENDING', 'Device configuration is pending. Set IP address and port first.'],
]);

/**
 * Picks the connection and reader settings that go along with a local command. Other fields of the
 * event device, such as process_passings, are left out, so a field that the command needs must be
 * added here explicitly.
 */
function snapshotOf(device: EventDevice) {
  const { device_token, device_interface, device_type, device_model, bounce_time, ip_address, port } = device;
  const { device_brand, reader_model, llrp_antennas, llrp_antenna_mux_ms } = device;
  const llrp = { device_brand, reader_model, llrp_antennas, llrp_antenna_mux_ms };
  return {
    device_token,
    device_interface,
    device_type,
    device_model,
    bounce_time,
    ip_address,
    port,
    ...llrp,
  };
}

/** After each action, the operator is notified of the result. */
export function useDeviceCommands(event_token: string) {
  const { t } = useTranslation();
  const client = useApolloClient();
  const isCloudOnline = useCloudOnline();
  const { getEventDevices, addOptimisticRemovedCloudDevice } = useDevices();

  // Besides testing the connection, this shows the notice when it is missing. Callers can
  // therefore stop without a message of their own.
  function reachesCloud(): boolean {
    if (!isCloudOnline) showInfoToast('INFO_REQUIRES_INTERNET');
    return isCloudOnline;
  }

  async function sendLocalDeviceCommand(device: EventDevice, command: string) {
    const variables = { event_token, command, device: snapshotOf(device) };
    const request = client.mutate({ mutation: HandleLocalDeviceDocument, variables });
    const answer = await mutationResult(request, 'handleLocalDevice');
    // The fallback covers a request that produced no answer, since the map lookup needs a string.
    const notice = COMMAND_NOTICES.get(answer ?? '');
    if (notice) showInfoToast(notice);
    return answer;
  }

  async function sendDrelixCommand(systemID: string, command: string) {
    if (!reachesCloud()) return;
    const variables = { systemID, command, piSerialNumber: 'NONE', signature: 'NONE' };
    // Both outcomes are handled in the same then call, so a rejected mutation ends in an error
    // toast and does not reach the caller as an exception.
    await client.mutate({ mutation: SendIoTCommandDocument, variables }).then(
      () => showSuccessToast('SUCCESS_COMMAND_SENT'),
      () => showErrorToast('ERROR_COMMAND_SENT'),
    );
  }

  // Local readers are addressed by a snapshot of their settings, the others by their serial
  // number. The promise resolves without a value, so callers cannot read the outcome from it.
  async function sendCommand(device: EventDevice, command: string): Promise<void> {
    if (isLocalReader(device)) await sendLocalDeviceCommand(device, command);
    else await sendDrelixCommand(device.device_serial_number ?? '', command);
  }

  async function toggleProcessing(device: EventDevice): Promise<void> {
    const { device_token, process_passings } = device;
    // The new value is the opposite of the flag in the device passed in, so a caller holding an
    // outdated device would send the wrong state.
    const variables = { event_token, device_token, device: { process_passings: !process_passings } };
    const isLocal = isLocalReader(device);
    const isDone = isLocal
      ? await succeeds(client.mutate({ mutation: SaveLocalDeviceDocument, variables }), 'saveLocalDevice')
      : await succeeds(client.mutate({ mutation: SaveCloudDeviceDocument, variables }), 'saveCloudDevice');
    if (!isDone) return;
    showSuccessToast(isLocal ? 'Local device status updated' : 'Cloud device status updated');
    // The list is loaded again after the save because the device object itself is not changed
    // here.
    await getEventDevices();
  }

  /** Returns the success message, or false after a failure. */
  async function requestRemoval(device: EventDevice): Promise<string | false> {
    const variables = { event_token, device_token: device.device_token };
    if (isLocalReader(device)) {
      const request = client.mutate({ mutation: RemoveLocalDeviceDocument, variables });
      return (await succeeds(request, 'removeLocalDevice')) && 'Local device removed';
    }
    // Local readers have already returned, so a device that is not a cloud device is treated as a
    // backup file. Only the cloud branch below needs the connection check.
    if (!isCloudDevice(device)) {
      const request = client.mutate({ mutation: RemoveFileDeviceDocument, variables });
      return (await succeeds(request, 'removeFileDevice')) && 'Backup file removed';
    }
    if (!reachesCloud()) return false;
    // Removing the device also changes the company's device list, so that query is fetched again
    // with the mutation.
    const refetchQueries = [GetCompanyCloudDevicesListDocument];
    const request = client.mutate({ mutation: RemoveCloudDeviceDocument, variables, refetchQueries });
    const isDone = await succeeds(
      request,
      'removeCloudDevice',
      isMutationSuccess,
      'Cloud device remove error',
    );
    return isDone && 'Cloud device removed';
  }

  async function remove(device: EventDevice): Promise<boolean> {
    const success = await requestRemoval(device);
    if (!success) return false;
    showSuccessToast(success);
    // The token is registered only after a confirmed removal. A failed or offline attempt returns
    // earlier and leaves the provider's list alone.
    addOptimisticRemovedCloudDevice(device.device_token);
    return true;
  }

  async function purge({ device_token }: EventDevice): Promise<boolean> {
    const variables = { event_token, device_token };
    const request = client.mutate({ mutation: PurgeLocalDevicePassingsDocument, variables });
    if (!(await succeeds(request, 'purgeLocalDevicePassings'))) return false;
    // These steps must stay behind the success check, otherwise a failed purge would empty the
    // stores while the passings still exist.
    reportLocalRecalculationStarted({ eventToken: event_token, stage: 'action_device_purge_queued' });
    // The backend sends no event for the removed passings.
    clearPassingStores(event_token, null);
    // Tells the listeners of passing events about the deletion after the stores are cleared, so
    // they do not read the old passings.
    emitPassingEvent({ source: 'manual-delete', event_token });
    // The reload is not awaited: the purge already counts as done, and true is returned before the
    // new list arrives.
    void getEventDevices();
    return true;
  }

  async function rewindInCloud({ device_token }: EventDevice, window: RewindWindow): Promise<boolean> {
    const variables = { event_token, device_token, ...cloudRewindWindow(window) };
    const request = client.mutate({ mutation: RewindCloudDeviceV2Document, variables });
    const passingsCount = await mutationResult(request, 'rewindCloudDeviceV2');
    // Undefined means that the request failed, whereas 0 is a valid answer. The two must stay
    // apart, because 0 returns true and shows an information toast.
    if (passingsCount === undefined) return false;
    if (!passingsCount) {
      showInfoToast('No passings found to rewind');
      return true;
    }
    showSuccessToast(t('Found {{passingsCount}} passings to rewind', { passingsCount }));
    // The recalculation is reported here only outside the desktop app, and only if at least one
    // passing was found.
    if (!isDesktopApp)
      reportLocalRecalculationStarted({ eventToken: event_token, stage: 'action_rewind_queued' });
    return true;
  }

  async function submitRewind(device: EventDevice, window: RewindWindow): Promise<boolean> {
    if (isCloudDevice(device)) return rewindInCloud(device, window);
    // Success depends on this exact answer. An answer such as CONFIG_PENDING shows its notice in
    // sendLocalDeviceCommand and returns false here.
    const isSent = (await sendLocalDeviceCommand(device, rewindCommand(window))) === 'SUCCESS_REWIND';
    if (isSent) showSuccessToast('Rewind command sent');
    return isSent;
  }

  return { sendCommand, toggleProcessing, remove, purge, submitRewind };
}
