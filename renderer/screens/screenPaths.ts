import { matchPath } from 'react-router';

// A screen page never changes its address, so it needs no more of a router than this.

export const screenPath = (eventToken: string, screenToken: string) => `/${eventToken}/screen/${screenToken}`;

export const matchScreenPath = (pathname: string) =>
  matchPath('/:eventToken/screen/:screenSlug', pathname)?.params ?? null;

/** The event's list of screens and kiosks. */
export const matchIndexPath = (pathname: string) => matchPath('/:eventToken', pathname)?.params ?? null;
