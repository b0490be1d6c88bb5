import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useTranslation } from 'react-i18next';
import { PanelTitleCard } from '../../grids/panels/PanelTitleCard';
import { settings as addresses } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';
import { useNotificationsDockBottomInset } from '../../tabs/raceNotificationsDockState';
import { BusyButton } from '../../ui/BusyButton';
import { AdminZoneCard } from '../danger-zone/AdminZoneCard';
import { DangerZoneCard } from '../danger-zone/DangerZoneCard';
import { ReferenceTableCard } from '../reference-table/ReferenceTableCard';
import { CustomFieldsCard } from './CustomFieldsCard';
import { formatRelativeStartDate, TIMEKEEPING_OPTIONS } from './eventSettingsModel';
import {
  DataStyleCard,
  GenderMappingCard,
  GeneralCard,
  NotificationsCard,
  ReferenceDateCard,
  TimekeepingCard,
} from './generalCards';
import { AutoPublicationCard, EventStatusCard } from './publicationCards';
import { useEventSettings, type EventSettings } from './useEventSettings';

export function EventSettingsTab({ event_token, tabId }: { event_token: string; tabId: string }) {
  const { t } = useTranslation();
  const settings = useEventSettings(event_token, tabId);
  const roomForDock = useNotificationsDockBottomInset();
  const event = { event_token, stored: settings.stored, typedName: settings.form.name };
  const retry = (
    <Button color="inherit" size="small" onClick={() => void settings.reload()}>
      {t('Retry')}
    </Button>
  );

  return (
    <Stack spacing={2} sx={{ maxWidth: 1000 }}>
      <SettingsTitle settings={settings} />
      {settings.hasFailed && (
        <Alert severity="error" action={retry}>
          {t('The settings could not be loaded.')}
        </Alert>
      )}
      <GeneralCard settings={settings} />
      <GenderMappingCard settings={settings} />
      <TimekeepingCard settings={settings} />
      <ReferenceDateCard settings={settings} />
      <DataStyleCard settings={settings} />
      <NotificationsCard settings={settings} />
      <CustomFieldsCard event_token={event_token} />
      <ReferenceTableCard eventToken={event_token} />
      <EventStatusCard settings={settings} event_token={event_token} />
      <AutoPublicationCard settings={settings} />
      <DangerZoneCard {...event} />
      <AdminZoneCard {...event} />
      <Box
        sx={{
          position: 'sticky',
          textAlign: 'right',
          bottom: -16,
          zIndex: 2,
          pt: 1.5,
          pb: `${12 + roomForDock}px`,
          bgcolor: 'background.default',
          borderTop: 1,
          borderColor: 'divider',
        }}
      >
        <BusyButton
          variant="contained"
          isBusy={settings.work === 'saving'}
          busyLabel={t('Saving...')}
          disabled={!settings.canSave}
          onClick={settings.save}
        >
          {t('Save')}
        </BusyButton>
      </Box>
    </Stack>
  );
}

function SettingsTitle({ settings: { form, stored, raceCount } }: { settings: EventSettings }) {
  const { t } = useTranslation();
  const timekeeping = TIMEKEEPING_OPTIONS.find(({ value }) => value === form.timekeeping);
  return (
    <PanelTitleCard
      fillsRow
      icon={<areaIcons.settings />}
      eyebrow={t('Settings')}
      title={form.name || stored?.name || t('Event settings')}
      subtitle={
        form.edition
          ? `${t('Edition')}: ${form.edition}`
          : t('General event configuration, publishing, and data rules')
      }
      helpContent={t(
        'The Event Settings screen allows you to configure key aspects of your event, ensuring that it is tailored to your specific requirements, including general event information, gender mapping, and notification preferences.',
      )}
      helpLink={`${addresses.helpUrl}/event-settings`}
      helpLinkText={t('Learn more')}
      stats={[
        {
          label: t('Event start'),
          value: formatRelativeStartDate(form.start_date, new Date()),
          tone: 'info',
        },
        { label: t('Races'), value: raceCount, tone: 'primary' },
        {
          label: t('Timekeeping'),
          value: timekeeping ? t(timekeeping.label) : t('Not configured'),
          tone: 'secondary',
        },
        {
          label: t('Event reference date'),
          value: form.season_date || t('Uses start date'),
          tone: 'warning',
        },
      ]}
    />
  );
}
