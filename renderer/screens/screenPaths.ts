// A screen page never changes its address. It works without a router, which would slow down its first load.

export const screenPath = (eventToken: string, screenToken: string) => `/${eventToken}/screen/${screenToken}`;

export function matchScreenPath(pathname: string): { eventToken: string; screenToken: string } | null {
  const [, eventToken, screenToken] = /^\/([\w-]+)\/screen\/([\w-]+)\/*$/.exec(pathname) ?? [];
  return eventToken && screenToken ? { eventToken, screenToken } : null;
}

/** Returns the event token if the path is an event's list of screens and kiosks. */
export const matchIndexPath = (pathname: string) => /^\/([\w-]+)\/*$/.exec(pathname)?.[1];
