// Two users of one computer may have TVK open on the same ports. What belongs to one launch of the application asks only
// the programs of that launch: it names it in each address, and a program of another one does not answer.

export function ofLaunch(address: string, launch: string): string {
  if (!launch) return address;
  return `${address}${address.includes('?') ? '&' : '?'}launch=${launch}`;
}

/**
 * Whoever names no launch, such as a display or another program, may ask any. A program that was started by hand belongs to
 * none, and answers everybody.
 */
export function isForOtherLaunch(address = '', launch: string): boolean {
  if (!launch) return false;
  const named = new URLSearchParams(address.split('?')[1]).get('launch');
  return named !== null && named !== launch;
}
