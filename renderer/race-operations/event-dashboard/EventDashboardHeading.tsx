/*
 * Renders the top row of the event dashboard: a title card with four figures and, beside it, two
 * charts about the passings. The summary, races and checkpoints come in as props, while the event
 * name and the devices come from providers. The charts appear only when the summary counts at
 * least one passing, so an event without passings shows the card alone.
 */
import Checklist from '@mui/icons-material/ChecklistRounded';
import Box from '@mui/material/Box';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { useDevices } from '../../devices/provider/DevicesProvider';
import { pageLocale } from '../../domain/formats/pageLocale';
import { PanelTitleCard, type PanelStat } from '../../grids/panels/PanelTitleCard';
import { DevicesContributionChart, PassingsCompositionChart } from '../../passings/charts/passingsCharts';
import { settings } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';
import type { useEventDashboardData } from './useEventDashboardData';

/**
 * The types are taken from the data hook, so a change of its result shows up here as a type error.
 */
type EventDashboardHeadingProps = Pick<
  ReturnType<typeof useEventDashboardData>,
  'eventSummary' | 'races' | 'checkpoints' | 'loading'
>;

/** Returns, for example, "5/2" for five records, two of which process passings. */
function allAndProcessing(records: readonly { process_passings?: boolean | null }[]): string {
  // A record whose flag is null or missing counts in the first number but not in the second. Flags
  // of true, false and null give "3/1".
  return `${records.length}/${records.filter((record) => record.process_passings).length}`;
}

export function EventDashboardHeading({
  eventSummary,
  races,
  checkpoints,
  loading,
}: EventDashboardHeadingProps) {
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const { devices } = useDevices();
  // The dash means that no summary has arrived yet. A summary without passings shows 0 instead, so
  // the two cases stay distinguishable.
  const stats: PanelStat[] = [
    {
      icon: <Checklist />,
      label: t('Passings'),
      value: eventSummary?.totalPassings.toLocaleString(pageLocale()) ?? '—',
      tone: 'primary',
    },
    { icon: <areaIcons.races />, label: t('Races'), value: allAndProcessing(races), tone: 'info' },
    {
      icon: <areaIcons.checkpoints />,
      label: t('Checkpoints'),
      value: allAndProcessing(checkpoints),
      tone: 'secondary',
    },
    { icon: <areaIcons.devices />, label: t('Devices'), value: allAndProcessing(devices), tone: 'success' },
  ];

  // The card must not shrink, so in a narrow window the row scrolls sideways instead of squeezing
  // the figures. An empty event name also falls back to the general title, because the fallback
  // uses || and not ??.
  return (
    <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 2, overflowX: 'auto' }}>
      <Box sx={{ flexShrink: 0 }}>
        <PanelTitleCard
          icon={<areaIcons.eventDashboard />}
          eyebrow={t('Event Dashboard')}
          title={eventConfig?.name || t('Event Dashboard')}
          subtitle={t('Operational overview across passings, races, and checkpoints')}
          helpContent={t(
            'Monitor the live status of the event, review recent passings, and spot operational issues across races and checkpoints.',
          )}
          helpLink={`${settings.helpUrl}/event-dashboard`}
          helpLinkText={t('Learn more')}
          stats={stats}
        />
      </Box>
      {eventSummary && eventSummary.totalPassings > 0 && (
        <>
          <DevicesContributionChart summary={eventSummary} loading={loading} />
          <PassingsCompositionChart summary={eventSummary} loading={loading} />
        </>
      )}
    </Box>
  );
}
