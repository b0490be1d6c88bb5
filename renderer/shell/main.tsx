import { ApolloProvider } from '@apollo/client/react';
import '@fontsource/inter/400.css';
import '@fontsource/inter/500.css';
import '@fontsource/inter/600.css';
import '@fontsource/inter/700.css';
import { createRoot } from 'react-dom/client';
import { desktopBridge } from '../data/desktopBridge';
import { graphqlClient } from '../data/graphqlClient';
import { startIdentityHeartbeat } from '../data/links/identityHeartbeat';
import { isDesktopApp } from '../data/runMode';
import { matchScreenPath } from '../screens/screenPaths';
import { afterFirstScreen } from '../ui/afterFirstScreen';
import { lazyComponent } from '../ui/lazyComponent';
import { showErrorToast } from '../ui/toasts/toasts';
import { installAnalytics } from './analytics';
import { AppRoot } from './AppRoot';
import { startErrorReporting } from './errorReporting';
import { loadScreenTexts, startTranslations } from './i18n/startTranslations';
import { WithTexts } from './i18n/WithTexts';
import { RootErrorBoundary } from './RootErrorBoundary';

const ScreensApp = lazyComponent(() => import('../screens/page/ScreensApp'), 'ScreensApp');
/** Only the web build serves live screens. The desktop page is loaded from a file. */
const isScreen = !isDesktopApp && matchScreenPath(location.pathname) !== null;

startTranslations();
startErrorReporting();
installAnalytics();
if (isDesktopApp) startIdentityHeartbeat();
desktopBridge?.onLinkNotOpened((url) => showErrorToast(`No browser could be opened for "${url}".`));
silenceConsole();

createRoot(document.getElementById('root')!).render(
  <RootErrorBoundary>
    <ApolloProvider client={graphqlClient}>
      {isScreen ? <ScreensApp withTexts={WithTexts} /> : <AppRoot />}
    </ApolloProvider>
  </RootErrorBoundary>,
);

afterFirstScreen(() => void loadScreenTexts());

/** Problems are reported as incidents instead of on the console. */
function silenceConsole(): void {
  for (const output of ['log', 'warn', 'error', 'info', 'debug'] as const) console[output] = () => {};
}
