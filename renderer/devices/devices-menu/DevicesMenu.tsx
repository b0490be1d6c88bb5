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
import { interfaceIcons } from '../device-cards/interfaceIcons';
import { DeviceDialog } from '../device-dialog/DeviceDialog';
import { sortedByName } from '../devices-view/devicesViewModel';
import { BackupFileButton } from '../import/BackupFileButton';
import { CloudDeviceList, LocalDeviceTypeList } from './DeviceLists';
import { useCompanyCloudDevices } from './useCompanyCloudDevices';
import { useDevicePicker } from './useDevicePicker';

interface DevicesMenuProps {
  company_api_token: string;
  event_token: string;
  /** The side drawer is open. */
  open: boolean;
}

/** The devices that can be added to the event, in the side drawer. */
export function DevicesMenu({ company_api_token, event_token, open }: DevicesMenuProps) {
  const { t } = useTranslation();
  const { checkpoints, loading } = useEventCheckpoints(event_token);
  const { cloudDevices, hasFailed, reload, ...cloud } = useCompanyCloudDevices(company_api_token, open);
  const { chooseCloud, chooseLocal, dialog } = useDevicePicker(event_token);
  const [showsCloud, setShowsCloud] = useState(false);
  const [showsLocal, setShowsLocal] = useState(false);
  const isLoading = useFirstLoading(cloud.isLoading || (checkpoints.length === 0 && loading));

  function toggleCloud() {
    if (!showsCloud) reload();
    setShowsCloud(!showsCloud);
  }
  const toggleLocal = () => setShowsLocal(!showsLocal);

  return (
    <>
      {isLoading ? (
        <MenuLoadingPlaceholder />
      ) : (
        <List disablePadding>
          <MenuRow
            icon={interfaceIcons.cloud}
            name="Cloud"
            secondLine={String(cloudDevices.length)}
            onOpen={toggleCloud}
            end={<UnfoldButton label={t('Cloud devices')} isUnfolded={showsCloud} onToggle={toggleCloud} />}
          />
          {showsCloud && !hasFailed && (
            <CloudDeviceList
              devices={sortedByName(cloudDevices)}
              event_token={event_token}
              onChoose={chooseCloud}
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
      {dialog && <DeviceDialog {...dialog} />}
    </>
  );
}
