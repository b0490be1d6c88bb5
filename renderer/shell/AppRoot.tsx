import { useReactiveVar } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { lazy, useEffect } from 'react';
import { AppConfigurationProvider } from '../data/AppConfigurationProvider';
import { credentialsVar } from '../data/reactiveVars';
import { RaceSimulationProvider } from '../data/simulation/RaceSimulationProvider';
import { afterFirstScreen } from '../ui/afterFirstScreen';
import { lazyComponent } from '../ui/lazyComponent';
import { LazyScreen } from '../ui/LazyScreen';
import { ColorModeProvider } from '../ui/theme/ColorModeProvider';
import { ToastProvider } from '../ui/toasts/ToastProvider';
import { OperatorExitGuardProvider } from './exit/OperatorExitGuard';
import { HomePage } from './home/HomePage';
import { WithTexts } from './i18n/WithTexts';
import { Deferred } from './Deferred';
import { SubscriptionsWithNotices } from './passing-notices/SubscriptionsWithNotices';
import { StartupSyncGate } from './sync/StartupSyncGate';
import { useAccountRecord } from './useAccountRecord';
import { useSignInCompletion } from './useSignInCompletion';
import { useIsWorkspaceReady } from './workspace/useIsWorkspaceReady';

const loadWorkspace = async () => ({
  default: (await import('./workspace/EventWorkspace')).EventWorkspace,
});
const EventWorkspace = lazy(loadWorkspace);

const ConnectorProvider = lazyComponent(() => import('./connector/ConnectorProvider'), 'ConnectorProvider');

/** The whole application except live screens. */
export function AppRoot() {
  const credentials = useReactiveVar(credentialsVar);
  const { isAuthenticated, email, companyApiToken, eventToken } = credentials;
  const isWorkspaceReady = useIsWorkspaceReady(isAuthenticated ? eventToken : '');
  const isRestoring = useSignInCompletion();
  useAccountRecord(credentials);

  // Loads the workspace's code in advance, so that events open faster.
  useEffect(() => afterFirstScreen(() => void loadWorkspace().catch(() => {})), []);

  return (
    <AppConfigurationProvider company_api_token={companyApiToken} event_token={eventToken}>
      <ColorModeProvider>
        <ToastProvider>
          <StartupSyncGate
            isRestoring={isRestoring}
            account={isAuthenticated ? email : ''}
            enabled={isAuthenticated && companyApiToken !== ''}
          >
            <RaceSimulationProvider>
              <SubscriptionsWithNotices company_api_token={companyApiToken} event_token={eventToken}>
                <OperatorExitGuardProvider eventToken={eventToken || null}>
                  <Box
                    sx={{
                      display: 'flex',
                      flexDirection: 'column',
                      width: 1,
                      height: '100vh',
                      overflow: 'auto',
                    }}
                  >
                    {isWorkspaceReady && (
                      <LazyScreen>
                        <WithTexts>
                          <EventWorkspace
                            key={`${companyApiToken}:${eventToken}`}
                            credentials={credentials}
                          />
                        </WithTexts>
                      </LazyScreen>
                    )}
                    {!(isAuthenticated && eventToken) && <HomePage credentials={credentials} />}
                  </Box>
                  <Deferred>
                    <ConnectorProvider
                      authenticated={isAuthenticated}
                      authRevision={credentials.idToken}
                      organizationRevision={companyApiToken}
                    />
                  </Deferred>
                </OperatorExitGuardProvider>
              </SubscriptionsWithNotices>
            </RaceSimulationProvider>
          </StartupSyncGate>
        </ToastProvider>
      </ColorModeProvider>
    </AppConfigurationProvider>
  );
}
