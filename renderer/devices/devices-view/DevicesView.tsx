/*
 * Renders the device page of one event: a title card with counters, an error notice for the
 * cameras and the list of device cards. Timing devices come from the devices provider and cameras
 * from the event's camera inventory, and countDevices merges the two into the figures of the title
 * card. A camera error goes to a separate notice that can call load again, so the rest of the page
 * stays in place.
 */
import Stack from '@mui/material/Stack';
import { useTranslation } from 'react-i18next';
import { PanelTitleCard } from '../../grids/panels/PanelTitleCard';
import { areaIcons } from '../../tabs/areaIcons';
import { useEventCameraInventory } from '../camera/RaceVideosProvider';
import { VistrelErrorNotice } from '../camera/service/VistrelErrorNotice';
import { useDevices } from '../provider/DevicesProvider';
import { DeviceCardList } from './DeviceCardList';
import { countDevices, DEVICES_HELP } from './devicesViewModel';

/**
 * The card list is keyed by event_token, so a change of event remounts it and drops component
 * state that belonged to the previous event.
 */
export function DevicesView({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { cameras, error, load } = useEventCameraInventory();
  // The assigned figure includes cameras, but processing does not. With 3 devices and 2 cameras
  // the card shows 5 assigned, while its tooltip can report at most 3.
  const { assigned, processing, online, reading, checkpoints } = countDevices(useDevices().devices, cameras);
  return (
    <Stack spacing={2}>
      <PanelTitleCard
        icon={<areaIcons.devices />}
        eyebrow={t('Devices')}
        title={t('Devices')}
        subtitle={t('Monitor timing devices, cameras, and their assigned checkpoints')}
        helpContent={t(
          'A timing device is a piece of hardware that sends passing information to the software. This passing information primarily contains: Identification of the participant and a Timestamp. In TVK, timing devices are assigned to specific checkpoints to track participant progress throughout the race.',
        )}
        helpLink={DEVICES_HELP}
        helpLinkText={t('Learn more')}
        stats={[
          {
            label: t('Assigned'),
            value: assigned,
            tooltip: t('{{count}} timing devices are currently processing passings', { count: processing }),
          },
          { label: t('Timing online'), value: online },
          { label: t('Timing reading'), value: reading },
          { label: t('Checkpoints'), value: checkpoints, tone: checkpoints > 0 ? 'info' : undefined },
        ]}
      />
      <VistrelErrorNotice error={error} onRetry={load} />
      <DeviceCardList key={event_token} event_token={event_token} />
    </Stack>
  );
}
