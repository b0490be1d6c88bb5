/*
 * Draws the participants view of a race or of the whole event: a title card with totals, two
 * charts that double as filters, and the grid. Data and filters come from useParticipantsView. A
 * click in a chart goes through keep into the tab's stored values, and returns from the hook as a
 * checked filter that drives both the charts and the page query. Publishing has its own small
 * component, which is placed in the title card.
 */
import GroupsIcon from '@mui/icons-material/GroupsRounded';
import ScopeIcon from '@mui/icons-material/TravelExploreRounded';
import { Alert, Box, Button } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { pageLocale } from '../../domain/formats/pageLocale';
import { PanelTitleCard } from '../../grids/panels/PanelTitleCard';
import { PublishActionButton } from '../../grids/panels/PublishActionButton';
import { DonutChartCard } from '../../grids/statistics/DonutChartCard';
import { ParticipantsDemographicsCard } from '../../grids/statistics/ParticipantsDemographicsCard';
import { settings } from '../../settings';
import { ParticipantsGrid } from '../participants-grid/ParticipantsGrid';
import { useParticipantsView, type ParticipantsViewProps } from './useParticipantsView';
import { usePublishParticipants } from './usePublishParticipants';

/**
 * The card starts from a basis of 386px and may shrink below the width of its content because of
 * minWidth 0. It grows no wider than its content, which leaves the rest of the row to the charts.
 */
const besideRings = { flex: '1 1 386px', minWidth: 0, maxWidth: 'max-content' };

export function ParticipantsView(props: ParticipantsViewProps) {
  const { event_token, raceToken, tabId } = props;
  const { t } = useTranslation();
  const view = useParticipantsView(props);
  // The filters here are already checked against the charts, so use them for display rather than
  // the raw tabValues, which may still hold a choice that no longer applies.
  const { race, figures, filters, page, keep } = view;
  // Empty for the whole event, but also while the race is not found or has no name. The title then
  // falls back to all participants and the scope to the event.
  const raceName = race?.name ?? '';

  // The charts are left out when nobody is registered. The donut's centre follows the selection:
  // with 40 registered and a selected segment of 6, it shows 6 and that segment's label, and
  // without a selection 40. Changing the demographics mode clears its filter in the same keep
  // call, because a filter value belongs to one mode. A page error puts an alert above the grid
  // without removing the grid; a retry that fails again is swallowed, since page.error reports it.
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', gap: 1.5 }}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 2 }}>
        <Box sx={besideRings}>
          <PanelTitleCard
            icon={<GroupsIcon />}
            eyebrow={t('Participants')}
            title={raceName || t('All participants')}
            titleActions={<PublishParticipants {...props} isRaceKnown={race !== undefined} />}
            subtitle={
              race
                ? t('Manage registrations and participant status for this race')
                : t('Manage participants across the whole event')
            }
            helpContent={t(
              'The particpants view allows you to efficiently view, organize, and manage participants. You can filter, group, and take bulk actions',
            )}
            helpLink={`${settings.helpUrl}/organize-participants`}
            helpLinkText={t('Learn more')}
            stats={[
              {
                label: t('Registered'),
                value: figures.registered.toLocaleString(pageLocale()),
                tone: 'primary',
                icon: <GroupsIcon fontSize="small" />,
              },
              {
                label: t('Scope'),
                value: raceName || t('Event'),
                tone: 'info',
                icon: <ScopeIcon fontSize="small" />,
              },
            ]}
          />
        </Box>
        {figures.registered > 0 && (
          <>
            <DonutChartCard
              data={figures.statusItems}
              height={176}
              totalLabel={t('donut.participants')}
              centerLabel={figures.statusItems.find(({ id }) => id === filters.statusFilter)?.label}
              centerValue={
                figures.statusItems.find(({ id }) => id === filters.statusFilter)?.value ?? figures.registered
              }
              selectedItemId={filters.statusFilter}
              onItemClick={(bucket) => keep({ participantStatusFilter: bucket })}
            />
            <ParticipantsDemographicsCard
              distributions={figures.distributions}
              participantsCount={figures.registered}
              genderMapping={figures.genderMapping}
              mode={filters.demographicsMode}
              value={filters.demographicsFilter}
              onModeChange={(mode) =>
                keep({ participantDemographicsMode: mode, participantDemographicsFilter: null })
              }
              onChange={(filter) => keep({ participantDemographicsFilter: filter })}
            />
          </>
        )}
      </Box>
      {page.error && (
        <Alert
          severity="error"
          action={
            <Button color="inherit" size="small" onClick={() => void page.refetch().catch(() => {})}>
              {t('Retry')}
            </Button>
          }
        >
          {t('Unable to load participants. Please try again.')}
        </Alert>
      )}
      <ParticipantsGrid
        event_token={event_token}
        tabId={tabId}
        tabValues={view.tabValues}
        participants={page.rows}
        loadingParticipants={page.loading}
        races={view.races}
        raceToken={raceToken}
        raceName={raceName}
        statusFilter={filters.statusFilter}
        filterSummary={view.filterSummary}
        rowCount={page.rowCount}
        readPart={page.readPart}
        paginationModel={page.paginationModel}
        onPaginationModelChange={page.setPaginationModel}
        filterModel={page.filterModel}
        onFilterModelChange={page.setFilterModel}
      />
    </Box>
  );
}

interface PublishParticipantsProps extends ParticipantsViewProps {
  /**
   * False in two cases: the view covers the whole event, or its race token is not among the loaded
   * races. The raceToken tells them apart.
   */
  isRaceKnown: boolean;
}

/**
 * Holds the publish hook apart from the view, so state changes inside that hook re-render this
 * button and not the charts and the grid.
 */
function PublishParticipants({ event_token, raceToken, isRaceKnown }: PublishParticipantsProps) {
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  const publication = usePublishParticipants(event_token, raceToken);
  // The button needs a published event and a settled scope. An empty raceToken shows it with the
  // whole-event tooltip, and a known race shows it with the race tooltip. A race token that is not
  // in the list hides it, which covers the time before the races are loaded.
  return (
    <PublishActionButton
      visible={eventConfig?.status === 'PUBLISHED' && (raceToken === '' || isRaceKnown)}
      label={t('Publish')}
      tooltip={
        isRaceKnown
          ? t('Publish participants list for this race to Cloud')
          : t('Publish participants list to Cloud')
      }
      loading={publication.loading}
      disabled={publication.disabled}
      compact={publication.compact}
      countdownLabel={publication.cooldownLabel}
      disabledReason={publication.disabledReason}
      onClick={() => void publication.publish()}
    />
  );
}
