// A screen page never changes its address, so it needs no router, which would weigh on every first screen.

export const screenPath = (eventToken: string, screenToken: string) => `/${eventToken}/screen/${screenToken}`;

export function matchScreenPath(pathname: string): { eventToken: string; screenToken: string } | null {
  const [, eventToken, screenToken] = /^\/([\w-]+)\/screen\/([\w-]+)\/*$/.exec(pathname) ?? [];
  return eventToken && screenToken ? { eventToken, screenToken } : null;
}

/** The event whose list of screens and kiosks is asked for. */
export const matchIndexPath = (pathname: string) => /^\/([\w-]+)\/*$/.exec(pathname)?.[1];
