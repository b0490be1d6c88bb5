/*
 * Offers the irreversible and bulk actions on one event and shows the dialog of the chosen one. A
 * click passes the action to the hook's ask, and the dialog that matches `dialog` is mounted. Its
 * accept handler comes from the same hook, which also tells which action is running.
 */
import WarningAmber from '@mui/icons-material/WarningAmber';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { BusyButton } from '../../ui/BusyButton';
import { SettingsCard } from '../event-settings/SettingsCard';
import { CloneEventDialog, DeleteEventDialog, ExportEventDialog, ResetEventDialog } from './dangerDialogs';
import { nameToConfirm, type DangerAction, type SettingsEvent } from './dangerZoneModel';
import { useDangerZone } from './useDangerZone';

export function DangerZoneCard(event: SettingsEvent) {
  const { t } = useTranslation();
  const zone = useDangerZone(event);
  // These are two separate values because the export button shows its progress from `running`
  // alone, whether or not the export dialog is open.
  const { dialog, running } = zone;
  // Props that all four dialogs share. A dialog looks busy only while its own action is running,
  // so a running export does not block the look of an open reset dialog.
  const frame = { isLoading: running === dialog, handleClose: zone.close };
  // The typed name comes first here, while the export name below prefers the stored one. With
  // 'City Run' stored and 'City Run 2' typed, the operator confirms with 'City Run 2', and the
  // export name starts with 'City Run'.
  const eventName = nameToConfirm(event);
  const exportedName = `${event.stored?.name || event.typedName || t('Event name')} ${t('(exported)')}`;
  // The actions need a stored event, so the buttons are disabled until there is one. `as const`
  // keeps the variant and colour as literal types, which the button props require.
  const button = (action: DangerAction) =>
    ({
      variant: 'outlined',
      color: 'error',
      disabled: !event.stored,
      onClick: () => zone.ask(action),
    }) as const;

  return (
    <SettingsCard
      icon={WarningAmber}
      tone="error"
      title={t('Danger zone')}
      description={t('Warning: These actions are irreversible. Proceed with caution.')}
      aside={
        <Typography
          variant="caption"
          sx={{ fontFamily: 'monospace', color: 'text.secondary', userSelect: 'all' }}
        >
          {event.event_token}
        </Typography>
      }
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 2 }}>
        <Button {...button('delete')}>{t('DELETE EVENT')}</Button>
        <Button {...button('reset')}>{t('RESET EVENT')}</Button>
        <Button {...button('clone')}>{t('CLONE EVENT')}</Button>
        <BusyButton {...button('export')} isBusy={running === 'export'} busyLabel={t('Exporting...')}>
          {t('Export to file')}
        </BusyButton>
      </Box>
      {dialog === 'delete' && (
        <DeleteEventDialog {...frame} eventName={eventName} handleAccept={zone.deleteEvent} />
      )}
      {dialog === 'reset' && (
        <ResetEventDialog {...frame} eventName={eventName} handleAccept={zone.resetEvent} />
      )}
      {dialog === 'clone' && <CloneEventDialog {...frame} handleAccept={zone.cloneEvent} />}
      {dialog === 'export' && (
        <ExportEventDialog {...frame} defaultName={exportedName} handleAccept={zone.exportEvent} />
      )}
    </SettingsCard>
  );
}
