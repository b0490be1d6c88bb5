/*
 * Shows platform administrators a card from which they can share the event with another
 * organization. The button opens the share dialog in the web app, and in the desktop app it only
 * shows a toast. The dialog is mounted just while isSharing is true, so it starts anew at each
 * opening. Its suggested name is the stored one, or the typed one if no name is stored.
 */
import { useReactiveVar } from '@apollo/client/react';
import AdminPanelSettingsOutlined from '@mui/icons-material/AdminPanelSettingsOutlined';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { credentialsVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { showInfoToast } from '../../ui/toasts/toasts';
import { SettingsCard } from '../event-settings/SettingsCard';
import type { SettingsEvent } from './dangerZoneModel';
import { ShareEventDialog } from './ShareEventDialog';

/** Visible only to platform administrators. The service also checks their permission. */
export function AdminZoneCard({ event_token, stored, typedName }: SettingsEvent) {
  const { t } = useTranslation();
  // Subscribes to the credentials, so the card appears or disappears when they change.
  const { isPlatformAdmin } = useReactiveVar(credentialsVar);
  const [isSharing, setSharing] = useState(false);
  // Has to come after the hooks, because React needs the same hooks in the same order at each
  // render.
  if (!isPlatformAdmin) return null;

  // In the desktop app isSharing is never set to true, so the dialog below cannot be mounted
  // there.
  const share = () => (isDesktopApp ? showInfoToast('Available in cloud/web only') : setSharing(true));
  return (
    <SettingsCard
      icon={AdminPanelSettingsOutlined}
      tone="warning"
      title={t('Admin Zone')}
      description={t(
        'Restricted to platform admins. Administrative tools that affect cross-organization data live here.',
      )}
    >
      <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
        <Button variant="outlined" color="warning" onClick={share}>
          {t('SHARE EVENT')}
        </Button>
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {isDesktopApp ? t('Available in cloud/web only') : t('The share flow will open here next.')}
        </Typography>
      </Stack>
      {isSharing && (
        <ShareEventDialog
          eventToken={event_token}
          defaultEventName={stored?.name || typedName}
          handleClose={() => setSharing(false)}
        />
      )}
    </SettingsCard>
  );
}
