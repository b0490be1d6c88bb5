// The pages need no router, because they stay at the same address. A router would slow down the first load.

export const screenPath = (eventToken: string, screenToken: string) => `/${eventToken}/screen/${screenToken}`;

export function matchScreenPath(pathname: string): { eventToken: string; screenToken: string } | null {
  const [, eventToken, screenToken] = /^\/([\w-]+)\/screen\/([\w-]+)\/*$/.exec(pathname) ?? [];
  return eventToken && screenToken ? { eventToken, screenToken } : null;
}

export const matchIndexPath = (pathname: string) => /^\/([\w-]+)\/*$/.exec(pathname)?.[1];
