import { graphqlCache } from './cache';
import { createDesktopLink } from './links/desktopLink';
import { createWebLink } from './links/webLink';
import { PageClient } from './PageClient';
import { isDesktopApp } from './runMode';

/** Connects to the local timing backend in the desktop build, otherwise to the cloud. */
export const graphqlClient = new PageClient({
  cache: graphqlCache,
  link: isDesktopApp ? createDesktopLink() : createWebLink(),
});
