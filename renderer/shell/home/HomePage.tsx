/*
 * Lays out the start screen and owns the state that its parts share. The credentials decide the
 * left side of the card: the events list with its actions after sign-in, the sign-in form before
 * it, while the news stays beside both. One resync object links the actions, the list and the
 * footer, so a download asked for in one place shows in the others. The dialog for a new event is
 * mounted at page level and opens from the list or from the actions.
 */
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Credentials } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyDialog } from '../../ui/LazyScreen';
import { layout } from '../../ui/theme/layout';
import { StatusFooterContainer } from '../footer/StatusFooterContainer';
import { WorkspaceHeader } from '../header/WorkspaceHeader';
import { WithTexts } from '../i18n/WithTexts';
import { Deferred } from '../Deferred';
import { CloudSyncStatusPanel } from '../sync/CloudSyncStatusPanel';
import { SideNavigation } from '../workspace/SideNavigation';
import { AuthForm } from './auth-form/AuthForm';
import type { AuthMode } from './auth-form/useAuthForm';
import { DownloadLinks } from './DownloadLinks';
import { HomeEventsList } from './events-list/HomeEventsList';
import { HomeActions } from './HomeActions';
import { HomeBackdrop } from './HomeBackdrop';
import { useResync } from './useResync';

const CreateEventDialog = lazyComponent(
  () => import('../../event-design/create-event/CreateEventDialog'),
  'CreateEventDialog',
);

const NewsPanel = lazyComponent(() => import('./news/NewsPanel'), 'NewsPanel');

const ConnectorPanel = lazyComponent(() => import('../connector/ConnectorPanel'), 'ConnectorPanel');

/**
 * Shared by the connector row and the main card so that their edges line up. The 48px leave 24px
 * on each side because the grid centres its items: an area of 1000px gives a width of 952px, and
 * from 1228px on the cap of 1180px applies.
 */
const cardWidth = { width: 'calc(100% - 48px)', maxWidth: 1180 };

export function HomePage({ credentials }: { credentials: Credentials }) {
  const { t } = useTranslation();
  const { appVersion } = useAppConfiguration();
  // Held here and not in AuthForm, which unmounts on sign-in. If the user signs out while this
  // page stays mounted, the form comes back in the mode last used.
  const [authMode, setAuthMode] = useState<AuthMode>('signin');
  // The list and HomeActions both set this to true; handleClose of the dialog sets it back.
  const [isCreating, setIsCreating] = useState(false);
  // The sign-in state picks the left content and the column ratio together: 1.6 to 1 for the list,
  // equal halves for the form. Narrow screens get one column in both cases.
  const { isAuthenticated, companyApiToken } = credentials;
  // The revision is part of the key of HomeEventsList, next to the token. Going from revision 0 to
  // 1, or changing account, therefore remounts the list and drops its component state, so nothing
  // from the earlier load stays on screen.
  const resync = useResync(companyApiToken);

  return (
    <Box
      sx={{ position: 'relative', minHeight: '100vh', overflowX: 'hidden', bgcolor: 'background.default' }}
    >
      <WorkspaceHeader variant="home" title={`${t('TAVIK Korvel')} v${appVersion || '0.0.0'}`} hideMenu />
      <SideNavigation disabled />
      <HomeBackdrop />
      <Box
        component="main"
        sx={{
          position: 'relative',
          minHeight: '100vh',
          display: 'grid',
          alignContent: 'center',
          justifyItems: 'center',
          pt: layout.headerHeight,
          pb: `${layout.footerHeight}px`,
          pl: `${layout.railWidth}px`,
        }}
      >
        <Box sx={{ ...cardWidth, minHeight: 74, mt: 2 }}>
          <Deferred>
            <ConnectorPanel isAuthenticated={isAuthenticated} />
          </Deferred>
        </Box>
        <Box
          sx={{
            ...cardWidth,
            display: 'grid',
            gridTemplateColumns: {
              xs: '1fr',
              md: isAuthenticated ? 'minmax(0, 1.6fr) minmax(0, 1fr)' : 'repeat(2, minmax(0, 1fr))',
            },
            gap: 5,
            my: 2,
            p: { xs: 3, sm: 4 },
            borderRadius: 3,
            border: '1px solid rgba(255, 255, 255, 0.08)',
            bgcolor: 'custom.menuBackground',
            boxShadow: '0 24px 64px rgba(0, 0, 0, 0.45)',
          }}
        >
          {isAuthenticated ? (
            <div>
              <HomeEventsList
                key={`${companyApiToken}:${resync.revision}`}
                credentials={credentials}
                requireFreshDownload={resync.isRequired}
                onFreshDownloadSettled={resync.settle}
                onOpenNewEvent={() => setIsCreating(true)}
              />
              <Divider sx={{ my: 2.5 }} />
              <HomeActions onOpenNewEvent={() => setIsCreating(true)} resync={resync} />
              {isDesktopApp && (
                <Box sx={{ mt: 2.5 }}>
                  <CloudSyncStatusPanel variant="embedded" />
                </Box>
              )}
            </div>
          ) : (
            <AuthForm credentials={credentials} mode={authMode} onModeChange={setAuthMode} />
          )}
          <div>
            <Deferred>
              <NewsPanel />
            </Deferred>
          </div>
        </Box>
        <DownloadLinks />
      </Box>
      <StatusFooterContainer freshSyncPending={resync.isPending} freshSyncError={resync.hasFailed} />
      <LazyDialog open={isCreating}>
        <WithTexts>
          <CreateEventDialog
            open={isCreating}
            handleClose={() => setIsCreating(false)}
            credentials={credentials}
          />
        </WithTexts>
      </LazyDialog>
    </Box>
  );
}
