import { ApolloProvider } from '@apollo/client/react';
import '@fontsource/inter/400.css';
import '@fontsource/inter/500.css';
import '@fontsource/inter/600.css';
import '@fontsource/inter/700.css';
import { createRoot } from 'react-dom/client';
import { AppConfigurationProvider } from '../../renderer/data/AppConfigurationProvider';
import { graphqlClient } from '../../renderer/data/graphqlClient';
import { credentialsVar } from '../../renderer/data/reactiveVars';
import { OperatorExitGuardProvider } from '../../renderer/shell/exit/OperatorExitGuard';
import { loadScreenTexts, startTranslations } from '../../renderer/shell/i18n/startTranslations';
import { SubscriptionsWithNotices } from '../../renderer/shell/passing-notices/SubscriptionsWithNotices';
import { EventWorkspace } from '../../renderer/shell/workspace/EventWorkspace';
import { uiOperations } from '../../renderer/tabs/uiState';
import { ColorModeProvider } from '../../renderer/ui/theme/ColorModeProvider';
import { ToastProvider } from '../../renderer/ui/toasts/ToastProvider';

function showDashboard(visit: { idToken: string; eventToken: string; raceToken: string; raceName: string }) {
  const { idToken, eventToken, raceToken, raceName } = visit;
  const credentials = { ...credentialsVar(), isAuthenticated: true, idToken, eventToken };
  credentialsVar(credentials);
  createRoot(document.getElementById('root')!).render(
    <ApolloProvider client={graphqlClient}>
      <AppConfigurationProvider company_api_token="" event_token={eventToken}>
        <ColorModeProvider>
          <ToastProvider>
            <SubscriptionsWithNotices event_token={eventToken}>
              <OperatorExitGuardProvider eventToken={eventToken}>
                <EventWorkspace credentials={credentials} />
              </OperatorExitGuardProvider>
            </SubscriptionsWithNotices>
          </ToastProvider>
        </ColorModeProvider>
      </AppConfigurationProvider>
    </ApolloProvider>,
  );
  const tabProps = { raceToken };
  uiOperations.createNewTab({ tabLabel: raceName, tabId: raceToken, tabType: 'race-dashboard', tabProps });
}

startTranslations();
void loadScreenTexts().then(() => Object.assign(window, { showDashboard }));
