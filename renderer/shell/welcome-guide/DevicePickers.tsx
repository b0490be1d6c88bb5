/*
 * Offers two buttons for adding a device to an event, one for the catalog of local devices and one
 * for the company's cloud devices. Each button opens its own menu, and a choice from either goes
 * to the same device picker, whose `dialog` value opens the device dialog. Both buttons need
 * checkpoints; local devices also need the desktop app, and cloud devices need at least one that
 * is free. Hints explain the second kind of condition.
 */
import Chip from '@mui/material/Chip';
import Link from '@mui/material/Link';
import ListItemText from '@mui/material/ListItemText';
import { useTranslation } from 'react-i18next';
import { isDesktopApp } from '../../data/runMode';
import { sharingOwner } from '../../devices/device-cards/deviceSharing';
import { CLOUD_DEVICES_PAGE } from '../../devices/devices-menu/DeviceLists';
import { cloudDeviceShareChip, cloudDeviceRefusal } from '../../devices/devices-menu/devicePickerModel';
import { useCompanyCloudDevices } from '../../devices/devices-menu/useCompanyCloudDevices';
import { useDevicePicker } from '../../devices/devices-menu/useDevicePicker';
import type { CompanyCloudDevice } from '../../domain/generated/records';
import { LOCAL_DEVICE_CATALOG, type DeviceCatalogEntry } from '../../domain/rules/deviceCatalog';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyDialog } from '../../ui/LazyScreen';
import { GuideButton } from './guideButtons';
import { GuideHint } from './guideParts';
import { usePicker } from './pickers';

/**
 * The dynamic import lets the dialog code load on demand instead of together with the guide.
 */
const DeviceDialog = lazyComponent(() => import('../../devices/device-dialog/DeviceDialog'), 'DeviceDialog');

interface DevicePickersProps {
  event_token: string;
  company_api_token: string;
  hasCheckpoints: boolean;
}

export function DevicePickers({ event_token, company_api_token, hasCheckpoints }: DevicePickersProps) {
  const { t } = useTranslation();
  const { cloudDevices } = useCompanyCloudDevices(company_api_token, true);
  const { chooseLocal, chooseCloud, dialog } = useDevicePicker(event_token);
  // A null refusal means that the device can be used for this event. One such device enables the
  // button, although the menu lists the refused ones too.
  const hasFreeCloudDevice = cloudDevices.some((device) => cloudDeviceRefusal(device, event_token) === null);

  // An entry marked `device_soon` stays in the list but gets no action.
  const local = usePicker(
    t('Choose a local device'),
    LOCAL_DEVICE_CATALOG.map((entry) => ({
      key: entry.device_token,
      content: <LocalDevice entry={entry} />,
      onChoose: entry.device_soon ? undefined : () => chooseLocal(entry),
    })),
  );
  const cloudItems = cloudDevices.map((device) => ({
    key: device.device_token ?? '',
    content: <CloudDevice device={device} event_token={event_token} />,
    onChoose: () => chooseCloud(device),
  }));
  // An empty company list becomes a single entry without an action, so the menu shows a text
  // instead of nothing.
  const cloud = usePicker(
    t('Choose a cloud device'),
    cloudItems.length > 0 ? cloudItems : [{ key: 'none', content: t('No cloud devices available') }],
  );

  // Without checkpoints both buttons are disabled and neither hint appears. In a browser with
  // checkpoints and no free cloud device, both hints appear. The `{' '}` parts keep the spaces
  // around the link, which JSX would drop at the line breaks.
  return (
    <>
      <GuideButton
        label={t('local device')}
        disabled={!hasCheckpoints || !isDesktopApp}
        onClick={local.open}
      />
      <GuideButton
        label={t('cloud device')}
        outlined
        disabled={!hasCheckpoints || !hasFreeCloudDevice}
        onClick={cloud.open}
      />
      {hasCheckpoints && !isDesktopApp && (
        <GuideHint>{t('Local devices work only in the Windows and macOS apps.')}</GuideHint>
      )}
      {hasCheckpoints && !hasFreeCloudDevice && (
        <GuideHint>
          {t('Cloud devices are managed at')}{' '}
          <Link href={CLOUD_DEVICES_PAGE} color="inherit" target="_blank" rel="noopener noreferrer">
            {t('your account page')}
          </Link>{' '}
          {t('and can be attached here when available.')}
        </GuideHint>
      )}
      {local.menu}
      {cloud.menu}
      <LazyDialog open={dialog !== null}>{dialog && <DeviceDialog {...dialog} />}</LazyDialog>
    </>
  );
}

/**
 * The upper case is applied after the translation, so it also holds for translated labels.
 */
function LocalDevice({ entry }: { entry: DeviceCatalogEntry }) {
  const { t } = useTranslation();
  return (
    <>
      <ListItemText primary={entry.device_name} />
      {entry.device_beta && (
        <Chip size="small" color="warning" label={t('Beta').toUpperCase()} sx={{ ml: 2 }} />
      )}
    </>
  );
}

/**
 * The chip depends on the event as well as the device, so the same device can look different in
 * another event. The second line appears only if the device has a sharing owner.
 */
function CloudDevice({ device, event_token }: { device: CompanyCloudDevice; event_token: string }) {
  const { t } = useTranslation();
  const { label, color } = cloudDeviceShareChip(device, event_token);
  const owner = sharingOwner(device);
  return (
    <>
      <ListItemText primary={device.device_name} secondary={owner && t('Shared by {{owner}}', { owner })} />
      <Chip size="small" color={color} label={t(label)} sx={{ ml: 2 }} />
    </>
  );
}
