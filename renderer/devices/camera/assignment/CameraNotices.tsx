/*
 * Shows up to two independent notices above a camera list: one if access isn't authorized, and one
 * for a loading error with a way to try again. The error can therefore appear together with the
 * access notice.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useTranslation } from 'react-i18next';
import type { VistrelCameraInventory } from '../inventory/useVistrelCameras';
import { vistrelDevicesPageUrl } from '../service/vistrelAddresses';
import { VistrelErrorNotice } from '../service/VistrelErrorNotice';

/** In the narrow side menu, the button moves below the text. */
const narrow = { m: 1.5, flexWrap: 'wrap', '& .MuiAlert-message': { flex: '1 1 70%' } };

/** Explains why no cameras are shown, or why they may be outdated. */
export function CameraNotices({ inventory: { access, error, load } }: { inventory: VistrelCameraInventory }) {
  const { t } = useTranslation();
  const link = vistrelDevicesPageUrl();
  // Without an address for the devices page, the access notice appears without its button.
  const openCloud = link && (
    <Button size="small" color="inherit" href={link} target="_blank" rel="noopener noreferrer">
      {t('Open Cloud')}
    </Button>
  );
  // While `access` is still missing, nothing is said about approval, since its state isn't known
  // yet.
  return (
    <>
      {access && !access.authorized && (
        <Alert severity="info" action={openCloud} sx={narrow}>
          {access.status === 'REQUESTED'
            ? t('Vistrel access is awaiting approval.')
            : t('Vistrel access needs approval. Request access in Cloud Devices.')}
        </Alert>
      )}
      <VistrelErrorNotice error={error} onRetry={load} sx={narrow} />
    </>
  );
}
