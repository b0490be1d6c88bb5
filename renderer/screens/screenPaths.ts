// Screen pages never change their address, so they need no router. A router would slow down their first load.

export const screenPath = (eventToken: string, screenToken: string) => `/${eventToken}/screen/${screenToken}`;

export function matchScreenPath(pathname: string): { eventToken: string; screenToken: string } | null {
  const [, eventToken, screenToken] = /^\/([\w-]+)\/screen\/([\w-]+)\/*$/.exec(pathname) ?? [];
  return eventToken && screenToken ? { eventToken, screenToken } : null;
}

/** Returns the event token if the path leads to an event's list of screens and kiosks. */
export const matchIndexPath = (pathname: string) => /^\/([\w-]+)\/*$/.exec(pathname)?.[1];
