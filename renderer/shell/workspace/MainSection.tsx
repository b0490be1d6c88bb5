/*
 * Lays out the workspace of one event: header, navigation rail, drawer, tabs, docks, notices and
 * two dialogs. The event token from the credentials goes to the configuration query and on to the
 * parts that load data of the event. The query result reaches the header and `useEventOpening`
 * only after its own token has been compared with the current one. TabGuardProvider wraps the
 * whole tree, so that the header and the tabs share one guard for unsaved work.
 */
import { useQuery } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { useState } from 'react';
import { GetEventConfigurationDocument } from '../../data/generated/graphql';
import { EventDataPreparationWatcher } from '../../data/live/preparation/EventDataPreparationWatcher';
import type { Credentials } from '../../data/reactiveVars';
import { useRaceSimulation } from '../../data/simulation/RaceSimulationProvider';
import { RaceVideosDock } from '../../devices/camera/dock/RaceVideosDock';
import { ReaderNotices } from '../../devices/reader-notices/ReaderNotices';
import { AgeGroupAssignmentReport } from '../../event-design/age-group-report/AgeGroupAssignmentReport';
import { ParticipantDrawer } from '../../participants/drawer/ParticipantDrawer';
import { ParticipantImportNotice } from '../../participants/import/ParticipantImportNotice';
import { openParticipant } from '../../participants/openParticipant';
import { FailedBibNotices } from '../../passings/quick-entry/FailedBibNotices';
import { RaceClocksDock } from '../../race-operations/docks/race-clocks/RaceClocksDock';
import { RaceNotificationsDock } from '../../race-operations/docks/race-notifications/RaceNotificationsDock';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyDialog } from '../../ui/LazyScreen';
import { layout } from '../../ui/theme/layout';
import { TabGuardProvider } from '../exit/TabGuard';
import { StatusFooterContainer } from '../footer/StatusFooterContainer';
import { WorkspaceHeader } from '../header/WorkspaceHeader';
import { SideDrawer } from './SideDrawer';
import { SideNavigation } from './SideNavigation';
import { useEventOpening } from './useEventOpening';
import { WorkspaceTabs } from './WorkspaceTabs';

const RaceSimulationDialog = lazyComponent(
  () => import('../../race-operations/simulation-dialog/RaceSimulationDialog'),
  'RaceSimulationDialog',
);

const ScreensKiosksManager = lazyComponent(
  () => import('../../screens/manager/ScreensKiosksManager'),
  'ScreensKiosksManager',
);

export function MainSection({ credentials }: { credentials: Credentials }) {
  const { eventToken, companyApiToken } = credentials;
  // A cached configuration is shown at once while the server is asked for a newer one. After this
  // first request the policy becomes cache-first, so that later updates of the cache do not send
  // the request again.
  const { data, loading, error, refetch } = useQuery(GetEventConfigurationDocument, {
    variables: { event_token: eventToken },
    fetchPolicy: 'cache-and-network',
    nextFetchPolicy: 'cache-first',
  });
  const configuration = data?.getEventConfiguration;
  // A configuration of another event counts as no event. With the token 'e2' and a result for 'e1'
  // this gives null, and so does a result that has not arrived yet.
  const event = configuration?.event_token === eventToken ? configuration : null;
  useEventOpening(eventToken, event);
  // The simulation dialog is opened through shared state, whereas the screen manager below has a
  // local flag, which the header sets and the dialog's own onClose clears.
  const isSimulationOpen = useRaceSimulation(({ isDialogOpen }) => isDialogOpen);
  const [isScreenManagerOpen, setScreenManagerOpen] = useState(false);

  const tokens = { event_token: eventToken, company_api_token: companyApiToken };
  // Loading and error reach the header only as long as there is no event, so a failed refresh does
  // not hide a configuration that is already shown. The empty catch on the retry keeps a failed
  // refetch from becoming an unhandled rejection. The main area has `minHeight: 0`, because a flex
  // child would otherwise not shrink below its content and the panels inside could not scroll.
  return (
    <TabGuardProvider event_token={eventToken}>
      <Box
        sx={{
          boxSizing: 'border-box',
          width: 1,
          height: '100vh',
          pt: layout.headerHeight,
          pb: `${layout.footerHeight}px`,
          display: 'flex',
          flexDirection: 'column',
        }}
      >
        <WorkspaceHeader
          eventData={event}
          loading={loading && !event}
          error={error !== undefined && !event}
          onRetry={() => void refetch().catch(() => {})}
          onOpenScreenManager={() => setScreenManagerOpen(true)}
        />
        <SideNavigation />
        <ReaderNotices event_token={eventToken} />
        <FailedBibNotices event_token={eventToken} />
        <Box component="main" sx={{ flex: 1, minHeight: 0, display: 'flex' }}>
          <SideDrawer {...tokens} />
          <WorkspaceTabs {...tokens} />
          <ParticipantDrawer eventToken={eventToken} />
        </Box>
        <RaceNotificationsDock eventToken={eventToken} />
        <StatusFooterContainer />
        <AgeGroupAssignmentReport onOpenParticipant={openParticipant} />
        <EventDataPreparationWatcher eventToken={eventToken} />
        <ParticipantImportNotice event_token={eventToken} />
        <RaceClocksDock eventToken={eventToken} />
        <RaceVideosDock />
        <LazyDialog open={isSimulationOpen}>
          <RaceSimulationDialog eventToken={eventToken} />
        </LazyDialog>
        <LazyDialog open={isScreenManagerOpen}>
          <ScreensKiosksManager
            open={isScreenManagerOpen}
            onClose={() => setScreenManagerOpen(false)}
            eventToken={eventToken}
          />
        </LazyDialog>
      </Box>
    </TabGuardProvider>
  );
}
