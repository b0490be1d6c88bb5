/*
 * Draws the two cards about publication: the switch that publishes an event and the options for
 * refreshing it automatically. The first works through settings.publishing and its dialogs, while
 * the second edits ordinary form fields. They are linked by the status, since the automatic
 * options stay disabled until the form says PUBLISHED.
 */
import Autorenew from '@mui/icons-material/Autorenew';
import PublicOutlined from '@mui/icons-material/PublicOutlined';
import Alert from '@mui/material/Alert';
import FormControlLabel from '@mui/material/FormControlLabel';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { isDesktopApp } from '../../data/runMode';
import { PublishEventDialogs } from '../publish-event/PublishEventDialogs';
import { SettingsCard } from './SettingsCard';
import { SettingsSwitch } from './settingsFields';
import type { EventSettings } from './useEventSettings';

export function EventStatusCard({ settings, event_token }: { settings: EventSettings; event_token: string }) {
  const { t } = useTranslation();
  const { publishing } = settings;
  // The switch is controlled by publishing.isPublished, so a click calls publishing.ask and the
  // switch does not move until that value changes.
  return (
    <SettingsCard
      icon={PublicOutlined}
      title={t('Event status')}
      description={t(
        "Manage the visibility of your event in TAVIK Cloud. Published events will appear in the Cloud's Events Dashboard, making them available for publication in the TAVIK Omnivo.",
      )}
    >
      <FormControlLabel
        label={t('Publish event')}
        disabled={!publishing.offered}
        control={<Switch checked={publishing.isPublished} onChange={publishing.ask} />}
      />
      <PublishEventDialogs publishing={publishing} event_token={event_token} />
    </SettingsCard>
  );
}

export function AutoPublicationCard({ settings }: { settings: EventSettings }) {
  const { t } = useTranslation();
  const isPublished = settings.form.status === 'PUBLISHED';
  // Both conditions are needed: the desktop app and a published event. In a browser the warning is
  // shown alone, even for a draft, because publishing would not make the options available there.
  const isOffered = isDesktopApp && isPublished;
  // Shared by the three detail switches, which also depend on the main switch. The main switch
  // checks isOffered alone; if it used this value too, it could not be turned on again after being
  // turned off. Disabled switches keep showing their stored values.
  const kind = { settings, disabled: !isOffered || !settings.form.auto_update_enabled };
  return (
    <SettingsCard
      icon={Autorenew}
      title={t('Automatic publication updates')}
      description={t(
        'Configure how this published event should later handle automatic publication refreshes for participants, results, and race progress in the Omnivo.',
      )}
    >
      {!isDesktopApp && (
        <Alert severity="warning" sx={{ mb: 1 }}>
          {t(
            'Automatic publication updates are available in the TAVIK Korvel desktop app for Windows and macOS.',
          )}
        </Alert>
      )}
      {isDesktopApp && !isPublished && (
        <Typography variant="caption" component="p" sx={{ color: 'text.secondary', mb: 1 }}>
          {t('Publish the event first to configure automatic publication updates.')}
        </Typography>
      )}
      <SettingsSwitch
        settings={settings}
        name="auto_update_enabled"
        label={t('Auto event update')}
        disabled={!isOffered}
      />
      <Stack sx={{ pl: 4 }}>
        <SettingsSwitch {...kind} name="auto_update_participants" label={t('Participants')} />
        <SettingsSwitch {...kind} name="auto_update_results" label={t('Results')} />
        <SettingsSwitch {...kind} name="auto_update_progress" label={t('Race progress')} />
      </Stack>
    </SettingsCard>
  );
}
