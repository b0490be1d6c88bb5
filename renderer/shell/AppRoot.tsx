import { useReactiveVar } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { SnackbarProvider } from 'notistack';
import { SubscriptionProvider } from '../data/live/SubscriptionProvider';
import { credentialsVar } from '../data/reactiveVars';
import { EventDataProvider } from '../domain/stores/EventDataProvider';
import { PassingsProvider } from '../domain/stores/PassingsProvider';
import { AppConfigurationProvider } from './AppConfigurationProvider';
import { HomePage } from './home/HomePage';
import { OperatorExitGuardProvider } from './OperatorExitGuard';
import { ColorModeProvider } from './theme/ColorModeProvider';
import { useAccountRecord } from './useAccountRecord';
import { useSignInCompletion } from './useSignInCompletion';
import { MainSection } from './workspace/MainSection';
import { useOwnWorkspace } from './workspace/useOwnWorkspace';

/** Everything but live screens: the providers of the whole application around its one view. */
export function AppRoot() {
  const credentials = useReactiveVar(credentialsVar);
  const { isAuthenticated, companyApiToken, eventToken } = credentials;
  const isWorkspaceReady = useOwnWorkspace(isAuthenticated ? eventToken : '');
  useSignInCompletion();
  useAccountRecord(credentials);

  return (
    <AppConfigurationProvider company_api_token={companyApiToken} event_token={eventToken}>
      <ColorModeProvider>
        <SnackbarProvider maxSnack={3} preventDuplicate disableWindowBlurListener>
          <SubscriptionProvider event_token={eventToken}>
            <OperatorExitGuardProvider eventToken={eventToken || null}>
              <Box
                sx={{ display: 'flex', flexDirection: 'column', width: 1, height: '100vh', overflow: 'auto' }}
              >
                {isWorkspaceReady && (
                  <PassingsProvider key={`${companyApiToken}:${eventToken}`} event_token={eventToken}>
                    <EventDataProvider event_token={eventToken}>
                      <MainSection credentials={credentials} />
                    </EventDataProvider>
                  </PassingsProvider>
                )}
                {!(isAuthenticated && eventToken) && <HomePage credentials={credentials} />}
              </Box>
            </OperatorExitGuardProvider>
          </SubscriptionProvider>
        </SnackbarProvider>
      </ColorModeProvider>
    </AppConfigurationProvider>
  );
}
