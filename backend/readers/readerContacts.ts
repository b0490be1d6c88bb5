import { isRecentContact, type ReaderContact } from '../storage/readerMemories';

/** The maximum length of the list, which would otherwise keep growing while unknown addresses try to connect. */
const MAX_CALLERS = 20;

/**
 * Returns the last contact with the reader at an address. Readings made after this contact are missing. An unknown
 * address may be a new address of the same reader, so the oldest recent contact is returned for it. `time` is what the
 * reader's clock shows.
 */
export function lastContact(
  callers: readonly ReaderContact[],
  address: string,
  time?: string,
): ReaderContact | undefined {
  const lately = callers.filter((caller) => isRecentContact(caller, time));
  const [oldest] = lately.toSorted((a, b) => a.heard_here_at - b.heard_here_at);
  return lately.find((caller) => caller.address === address) ?? (oldest && { ...oldest, address });
}

/** The connected reader is last. */
export function withConnectedCaller(
  callers: readonly ReaderContact[],
  onLine: ReaderContact,
): ReaderContact[] {
  return [...callers.filter(({ address }) => address !== onLine.address), onLine];
}

/** The readings of the reader at this address are missing from now on. */
export function withRejectedCaller(
  callers: readonly ReaderContact[],
  address: string,
): readonly ReaderContact[] {
  if (callers.length >= MAX_CALLERS || callers.some((caller) => caller.address === address)) return callers;
  const heard = lastContact(callers, address);
  return heard ? [heard, ...callers] : callers;
}
