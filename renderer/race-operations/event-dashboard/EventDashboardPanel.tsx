/*
 * Lays out the dashboard of one event: heading, error message, passings grid, and the progress of
 * races and splits. One hook supplies the data for all of them. Its refreshAllPassings function is
 * shared by the retry button, the grid and the split panel, so a refresh from any of these places
 * reloads the same data.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useTranslation } from 'react-i18next';
import { PassingsGrid } from '../../passings/passings-grid/PassingsGrid';
import { SplitProgressPanel } from '../../passings/split-progress/SplitProgressPanel';
import { EventDashboardHeading } from './EventDashboardHeading';
import { eventGridLayout } from './eventDashboardModel';
import { RacesProgressWidget } from './RacesProgressWidget';
import { useEventDashboardData } from './useEventDashboardData';

/**
 * The selector matches only direct children that are section elements, so a widget needs that root
 * element to be sized. Two widgets need at least 920 px plus the gap to sit side by side;
 * otherwise they wrap. The min() keeps a widget from overflowing a container narrower than 440 px.
 */
const widgets = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'flex-start',
  gap: 2,
  '& > section': { flex: '1 1 460px', minWidth: 'min(100%, 440px)' },
};

export function EventDashboardPanel({ event_token, tabId }: { event_token: string; tabId: string }) {
  const { t } = useTranslation();
  const data = useEventDashboardData(event_token);
  const { page, races, loading, refreshAllPassings } = data;
  // The race widget waits for both loads, the split panel only for the first. The error alert also
  // depends on this flag: a failure after both loads have ended shows no alert.
  const loadingRaces = loading || data.loadingRaceProgress;

  return (
    <Stack spacing={2}>
      <EventDashboardHeading {...data} />
      {data.hasFailed && loadingRaces && (
        <Alert
          severity="error"
          action={
            <Button color="inherit" size="small" onClick={() => void refreshAllPassings()}>
              {t('Retry')}
            </Button>
          }
        >
          {t('The event statistics could not be loaded.')}
        </Alert>
      )}
      <div>
        <PassingsGrid
          tabId={tabId}
          scope={{ event_token }}
          page={page}
          layout={eventGridLayout(event_token, races, page.rows, t('Event passings report'))}
          height={420}
          refreshAllPassings={refreshAllPassings}
        />
      </div>
      {races.length > 0 && (
        <Box sx={widgets}>
          <RacesProgressWidget
            races={data.raceProgressRows}
            loading={loadingRaces}
            eventToken={event_token}
          />
          <SplitProgressPanel
            checkpointGroups={data.splitCheckpointGroups}
            eventToken={event_token}
            loading={loading}
            collapseGroupsWhenClosed
            onResetSuccess={refreshAllPassings}
          />
        </Box>
      )}
    </Stack>
  );
}
