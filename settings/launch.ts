// Two users of one computer may run TVK on the same ports. Each launch of the application therefore has an id, which
// its pages and programs add to every URL. Programs of another launch refuse such requests.

export function withLaunch(address: string, launch: string): string {
  if (!launch) return address;
  return `${address}${address.includes('?') ? '&' : '?'}launch=${launch}`;
}

/**
 * Requests without a launch id, for example from live screens, are accepted by the programs of any launch. A program
 * that was started by hand has no launch id, and accepts every request.
 */
export function isForOtherLaunch(address = '', launch: string): boolean {
  if (!launch) return false;
  const named = new URLSearchParams(address.split('?')[1]).get('launch');
  return named !== null && named !== launch;
}
