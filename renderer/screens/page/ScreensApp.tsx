/*
 * Sets up the providers for the public pages and picks the page from the host name and path. The
 * failure handler is outermost, so it also catches errors thrown by the providers and by the pages
 * below them.
 */
import { ApolloProvider } from '@apollo/client/react';
import '@fontsource/bebas-neue/400.css';
import '@fontsource/space-grotesk/400.css';
import '@fontsource/space-grotesk/500.css';
import '@fontsource/space-grotesk/600.css';
import '@fontsource/space-grotesk/700.css';
import { ThemeProvider } from '@mui/material/styles';
import { Suspense, type ComponentType, type ReactNode } from 'react';
import { graphqlCache } from '../../data/cache';
import { PageClient } from '../../data/PageClient';
import { settings } from '../../settings';
import { lazyComponent } from '../../ui/lazyComponent';
import { darkTheme } from '../../ui/theme/darkTheme';
import { matchIndexPath, matchScreenPath } from '../screenPaths';
import { LocalScreenPage } from './LocalScreenPage';
import './page.css';
import { ReloadOnFailure } from './ReloadOnFailure';
import { ScreenMessage } from './ScreenPageFrame';
import { ScreensIndex } from './ScreensIndex';
import { createScreensLink, isPublicScreenHost } from './screensLink';

/**
 * Imported on demand, so displays on the local network do not have to load the cloud page.
 */
const CloudScreenPage = lazyComponent(() => import('../cloud/CloudScreenPage'), 'CloudScreenPage');

/**
 * Created once per page load, outside the components, so that rendering again keeps the same
 * client and cache.
 */
const screensClient = new PageClient({
  cache: graphqlCache,
  link: createScreensLink(location.hostname, settings),
});

/** Renders all public pages. `withTexts` renders its children once the translations are loaded. */
export function ScreensApp({ withTexts: WithTexts }: { withTexts: ComponentType<{ children: ReactNode }> }) {
  return (
    <ReloadOnFailure>
      <ApolloProvider client={screensClient}>
        <ThemeProvider theme={darkTheme}>
          <Suspense>
            <WithTexts>
              <ScreenRoute />
            </WithTexts>
          </Suspense>
        </ThemeProvider>
      </ApolloProvider>
    </ReloadOnFailure>
  );
}

/**
 * The path is read during rendering and nothing listens for changes to it, so moving to another
 * page takes a full page load.
 */
function ScreenRoute() {
  const screen = matchScreenPath(location.pathname);
  // The host is checked before the path. A public host therefore always gets the cloud page, even
  // for an index path, with empty tokens if the path names no screen.
  if (isPublicScreenHost(location.hostname, settings.publicScreens)) {
    return <CloudScreenPage eventToken={screen?.eventToken ?? ''} screenToken={screen?.screenToken ?? ''} />;
  }
  if (screen) return <LocalScreenPage {...screen} />;
  const eventToken = matchIndexPath(location.pathname);
  return eventToken ? (
    <ScreensIndex eventToken={eventToken} />
  ) : (
    <ScreenMessage>Screen not found</ScreenMessage>
  );
}
