import { isHeardLately, type HeardReader } from '../storage/readerMemories';

/** Of strangers at ever new addresses not all need to be known. */
const MOST_CALLERS = 20;

/**
 * Since when an address lacks what it reads. One that never had the line may be the reader's own new one. `time` is what
 * its clock shows.
 */
export function lastHeard(
  callers: readonly HeardReader[],
  address: string,
  time?: string,
): HeardReader | undefined {
  const lately = callers.filter((caller) => isHeardLately(caller, time));
  const [oldest] = lately.toSorted((a, b) => a.heard_here_at - b.heard_here_at);
  return lately.find((caller) => caller.address === address) ?? (oldest && { ...oldest, address });
}

/** The callers, with the one that has the line last. */
export function withOnLine(callers: readonly HeardReader[], onLine: HeardReader): HeardReader[] {
  return [...callers.filter(({ address }) => address !== onLine.address), onLine];
}

/** The callers, with one that was turned away: from now on it lacks what it reads. */
export function withTurnedAway(callers: readonly HeardReader[], address: string): readonly HeardReader[] {
  if (callers.length >= MOST_CALLERS || callers.some((caller) => caller.address === address)) return callers;
  const heard = lastHeard(callers, address);
  return heard ? [heard, ...callers] : callers;
}
