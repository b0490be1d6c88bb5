import { graphqlCache } from './cache';
import { createDesktopLink } from './links/desktopLink';
import { createWebLink } from './links/webLink';
import { PageClient } from './PageClient';
import { isDesktopApp } from './runMode';

/** The page's one GraphQL client: of the local timing backend in the desktop build, else of the cloud. */
export const graphqlClient = new PageClient({
  cache: graphqlCache,
  link: isDesktopApp ? createDesktopLink() : createWebLink(),
});
