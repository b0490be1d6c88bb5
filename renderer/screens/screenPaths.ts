// A screen page stays at the same address, so it needs no router. A router would slow down the first load.

export const screenPath = (eventToken: string, screenToken: string) => `/${eventToken}/screen/${screenToken}`;

export function matchScreenPath(pathname: string): { eventToken: string; screenToken: string } | null {
  const [, eventToken, screenToken] = /^\/([\w-]+)\/screen\/([\w-]+)\/*$/.exec(pathname) ?? [];
  return eventToken && screenToken ? { eventToken, screenToken } : null;
}

/** Returns the event token if this is the path of an event's list of screens and kiosks. */
export const matchIndexPath = (pathname: string) => /^\/([\w-]+)\/*$/.exec(pathname)?.[1];
