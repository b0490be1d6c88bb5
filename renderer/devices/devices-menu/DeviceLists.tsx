/*
 * Renders the two lists that unfold in the devices menu: the cloud devices of the company, mixed
 * with camera rows, and the catalog of local device types. The components keep no state and do not
 * decide whether a device may be added. They pass the clicked row to `onChoose`, and the caller
 * opens a dialog or explains the refusal.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Link from '@mui/material/Link';
import ListItemButton from '@mui/material/ListItemButton';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { CompanyCloudDevice } from '../../domain/generated/records';
import { LOCAL_DEVICE_CATALOG, type DeviceCatalogEntry } from '../../domain/rules/deviceCatalog';
import { settings } from '../../settings';
import { isVistrelDeviceRow, type VistrelDeviceRow } from '../camera/inventory/cameraRows';
import { cameraStatus } from '../camera/inventory/recordingStatus';
import { RecordingStatusChip } from '../camera/inventory/RecordingStatusChip';
import { sharingOwner } from '../device-cards/deviceSharing';
import { interfaceIcons } from '../device-cards/interfaceIcons';
import { cloudDeviceShareChip } from './devicePickerModel';
import { MarqueeText } from './MarqueeText';

export const CLOUD_DEVICES_PAGE = `${settings.cloudAccountUrl}/devices`;
/**
 * Shared by the rows of both lists; the cloud rows add wrapping to it.
 */
const row = { pl: 3, gap: 1, typography: 'body2' };
/** If the device name leaves too little room, the chip moves to the next line. */
const nameBeforeChip = { display: 'flex', gap: 1, flex: 'auto', maxWidth: 1 };

interface CloudDeviceListProps {
  devices: readonly (CompanyCloudDevice | VistrelDeviceRow)[];
  /**
   * `DevicesMenu` sets this while the camera inventory reports an error. It affects only the
   * recording chip.
   */
  areCamerasStale: boolean;
  /**
   * The event that the menu belongs to. The share chip compares each device with it, so a device
   * bound to this event reads 'In event' and one bound to another event may read 'In use'.
   */
  event_token: string;
  /**
   * Also called for devices that cannot be added, because the cloud rows are not disabled. The
   * caller has to check the device.
   */
  onChoose: (device: CompanyCloudDevice | VistrelDeviceRow) => void;
}

export function CloudDeviceList({ devices, areCamerasStale, event_token, onChoose }: CloudDeviceListProps) {
  const { t } = useTranslation();
  // The line with the account link is shown for an empty list too; then it invites the user to add
  // a first device.
  return (
    <li>
      {devices.map((device) => {
        const { label, color } = cloudDeviceShareChip(device, event_token);
        // False for camera rows, so no owner line is rendered for them.
        const owner = !isVistrelDeviceRow(device) && sharingOwner(device);
        // Null for ordinary devices, which leaves out both the camera icon and the recording chip.
        const camera = isVistrelDeviceRow(device) ? device.camera : null;
        // The row wraps, and the recording chip and the owner take the full width, so each of them
        // gets its own line below the name.
        return (
          <ListItemButton
            key={device.device_token}
            onClick={() => onChoose(device)}
            sx={{ ...row, flexWrap: 'wrap', rowGap: 0.25 }}
          >
            <Box sx={nameBeforeChip}>
              {camera && <interfaceIcons.camera fontSize="small" />}
              <MarqueeText text={device.device_name ?? ''} />
            </Box>
            <Chip size="small" color={color} label={t(label)} sx={{ ml: 'auto' }} />
            {camera?.activeRecording && (
              <Box sx={{ width: 1 }}>
                <RecordingStatusChip
                  variant="outlined"
                  icon={<interfaceIcons.camera />}
                  status={cameraStatus(camera.activeRecording, areCamerasStale)}
                />
              </Box>
            )}
            {owner && (
              <Typography variant="caption" sx={{ width: 1, color: 'text.secondary' }}>
                {t('Shared by {{owner}}', { owner })}
              </Typography>
            )}
          </ListItemButton>
        );
      })}
      <Typography
        variant="caption"
        component="p"
        sx={{ px: 2, py: 1, textAlign: 'center', color: 'text.secondary', overflowWrap: 'anywhere' }}
      >
        {t(devices.length === 0 ? 'Add your first cloud device at' : 'Cloud devices are managed at')}{' '}
        <Link href={CLOUD_DEVICES_PAGE} color="inherit" target="_blank" rel="noopener noreferrer">
          {t('your account page')}
        </Link>
      </Typography>
    </li>
  );
}

/**
 * Lists device types, not devices: choosing one hands over the catalog entry from which a new
 * device is set up. Entries marked `device_soon` are disabled, so `onChoose` is not called for
 * them.
 */
export function LocalDeviceTypeList({ onChoose }: { onChoose: (entry: DeviceCatalogEntry) => void }) {
  const { t } = useTranslation();
  return (
    <li>
      {LOCAL_DEVICE_CATALOG.map((entry) => {
        const { device_token, device_name, device_icon_url, device_soon, device_beta } = entry;
        // The `aria-label` replaces the row content as the accessible name, so the image has an
        // empty `alt`. If an entry is both soon and beta, SOON wins. The label is put in capitals
        // after translation, so 'Beta' needs no second translation.
        return (
          <ListItemButton
            key={device_token}
            aria-label={device_name}
            disabled={device_soon}
            onClick={() => onChoose(entry)}
            sx={row}
          >
            <Box component="img" src={device_icon_url} alt="" sx={{ height: 28, maxWidth: 148 }} />
            <Box sx={{ flex: 1 }}>{device_name}</Box>
            {(device_soon || device_beta) && (
              <Chip
                size="small"
                color={device_soon ? 'default' : 'warning'}
                label={t(device_soon ? 'SOON' : 'Beta').toUpperCase()}
                sx={{ height: 18, fontSize: 10 }}
              />
            )}
          </ListItemButton>
        );
      })}
    </li>
  );
}
