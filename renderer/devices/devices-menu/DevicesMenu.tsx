/*
 * Builds the devices menu, where cloud devices, cameras and local device types are chosen for an
 * event. Cloud devices and cameras come from separate sources and are merged into one list, and
 * reloading the devices reloads the cameras too. A chosen camera is checked here and opens its own
 * dialog, while other choices go through `useDevicePicker`, which supplies the props for the
 * shared device dialog. The dialogs are rendered beside the list, so they do not depend on a
 * section staying unfolded.
 */
import List from '@mui/material/List';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GetCompanyCloudDevicesListDocument } from '../../data/generated/graphql';
import { LOCAL_DEVICE_CATALOG } from '../../domain/rules/deviceCatalog';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import { MenuFailure } from '../../ui/menus/MenuFailure';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';
import { MenuRow } from '../../ui/menus/MenuRow';
import { UnfoldButton } from '../../ui/menus/UnfoldButton';
import { useFirstLoading } from '../../ui/menus/useFirstLoading';
import { showInfoToast } from '../../ui/toasts/toasts';
import { CameraDialog } from '../camera/assignment/CameraDialog';
import { CameraNotices } from '../camera/assignment/CameraNotices';
import { isVistrelDeviceRow, mergeVistrelDeviceRows } from '../camera/inventory/cameraRows';
import { useVistrelCameras } from '../camera/inventory/useVistrelCameras';
import { vistrelClient } from '../camera/service/vistrelClient';
import { interfaceIcons } from '../device-cards/interfaceIcons';
import { DeviceDialog } from '../device-dialog/DeviceDialog';
import { BackupFileButton } from '../import/BackupFileButton';
import { CloudDeviceList, LocalDeviceTypeList } from './DeviceLists';
import { cameraRefusal } from './devicePickerModel';
import { useCompanyCloudDevices } from './useCompanyCloudDevices';
import { useDevicePicker } from './useDevicePicker';

interface DevicesMenuProps {
  company_api_token: string;
  event_token: string;
  /**
   * Passed on to `useCompanyCloudDevices`, which reloads the devices when this changes from false
   * to true.
   */
  open: boolean;
}

export function DevicesMenu({ company_api_token, event_token, open }: DevicesMenuProps) {
  const { t } = useTranslation();
  const { checkpoints, loading } = useEventCheckpoints(event_token);
  const inventory = useVistrelCameras(undefined, vistrelClient, company_api_token);
  // The rest object holds `isLoading`, which would otherwise clash with the combined flag below.
  // `inventory.load` is the reload callback, so both sources are refreshed together.
  const { cloudDevices, hasFailed, reload, ...cloud } = useCompanyCloudDevices(
    company_api_token,
    open,
    inventory.load,
  );
  // The row count in the menu is taken from this merged list, so it includes cameras.
  const cloudRows = mergeVistrelDeviceRows(cloudDevices, inventory.cameras);
  // Only the id is stored, and the camera is looked up on each render. The dialog therefore shows
  // the current inventory data, and it goes away if the camera is no longer listed.
  const [chosenCameraId, setChosenCameraId] = useState('');
  const chosenCamera = inventory.cameras.find(({ id }) => id === chosenCameraId);
  const { chooseCloud, chooseLocal, dialog } = useDevicePicker(event_token);
  const [showsCloud, setShowsCloud] = useState(false);
  const [showsLocal, setShowsLocal] = useState(false);
  // Checkpoints count as loading only while there are none, so refreshing checkpoints that are
  // already present does not bring back the placeholder.
  const isLoading = useFirstLoading(cloud.isLoading || (checkpoints.length === 0 && loading));

  // Camera rows must not reach `chooseCloud`, because they have their own dialog and stricter
  // rules: a failed inventory, missing rights or a running recording also refuse them. A refusal
  // is shown as a toast and leaves the earlier choice as it was.
  function choose(row: (typeof cloudRows)[number]) {
    if (!isVistrelDeviceRow(row)) return chooseCloud(row);
    const refusal = cameraRefusal(row, event_token, inventory.error);
    if (refusal) showInfoToast(refusal);
    else setChosenCameraId(row.camera.id);
  }

  function toggleCloud() {
    // `showsCloud` still has the old value here, so the reload happens on unfolding and not on
    // folding.
    if (!showsCloud) reload();
    setShowsCloud(!showsCloud);
  }
  // The local types come from a constant catalog, so there is nothing to reload.
  const toggleLocal = () => setShowsLocal(!showsLocal);

  // The failure message replaces the cloud list only if there are no devices to show, since
  // `hasFailed` stays false while an earlier result exists. `DeviceDialog` is mounted from the
  // first choice on and is then opened and closed through its `open` prop.
  return (
    <>
      <CameraNotices inventory={inventory} />
      {isLoading ? (
        <MenuLoadingPlaceholder />
      ) : (
        <List disablePadding>
          <MenuRow
            icon={interfaceIcons.cloud}
            name="Cloud"
            secondLine={String(cloudRows.length)}
            onOpen={toggleCloud}
            end={<UnfoldButton label={t('Cloud devices')} isUnfolded={showsCloud} onToggle={toggleCloud} />}
          />
          {showsCloud && !hasFailed && (
            <CloudDeviceList
              devices={cloudRows}
              areCamerasStale={Boolean(inventory.error)}
              event_token={event_token}
              onChoose={choose}
            />
          )}
          {showsCloud && hasFailed && <MenuFailure queries={[GetCompanyCloudDevicesListDocument]} />}
          <MenuRow
            icon={interfaceIcons.local}
            name={t('Local')}
            secondLine={LOCAL_DEVICE_CATALOG.length}
            end={<UnfoldButton label={t('Local devices')} isUnfolded={showsLocal} onToggle={toggleLocal} />}
          />
          {showsLocal && <LocalDeviceTypeList onChoose={chooseLocal} />}
        </List>
      )}
      <BackupFileButton event_token={event_token} />
      {chosenCamera && (
        <CameraDialog camera={chosenCamera} eventToken={event_token} onClose={() => setChosenCameraId('')} />
      )}
      {dialog && <DeviceDialog {...dialog} />}
    </>
  );
}
