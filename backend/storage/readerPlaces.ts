import type { EventStore } from './eventStore';
import { MAX_HISTORY } from './ranges';
import { readerMemoryOf, readerTime } from './readerMemories';
import type { FormerDevice, StoredDevice } from './records';
import type { ReaderPlace } from './timingFacts';
import { wallClockNow } from './wallClockNow';

interface Move {
  from: readonly string[];
  to: readonly string[];
  /** When the reader was last in contact at the old place. Undefined if there was no contact. */
  heard_at?: string;
  /** The latest time at which the reader may have left the old place. */
  until: string;
}

/** Adds the place that a reader has left. Readings made during the move may come from either place. */
export function withMove(
  stood: readonly ReaderPlace[] = [],
  { from, to, heard_at = '', until }: Move,
): readonly ReaderPlace[] {
  // A former place with a later time was recorded with a wrong clock.
  const known = stood.filter((stay) => stay.until < until);
  const isHeardThere = heard_at > (known.at(-1)?.until ?? '') && heard_at < until;
  const there = isHeardThere ? [{ until: heard_at, checkpoints: from }] : [];
  const either = { until, checkpoints: [...new Set([...from, ...to])] };
  return [...known, ...there, either].slice(-MAX_HISTORY);
}

/** If the device's checkpoints have changed, the old ones are added to its former places. */
export function withFormerPlaces(store: EventStore, old: FormerDevice, next: StoredDevice): StoredDevice {
  const { checkpoints: from, stood } = old;
  const to = next.checkpoints ?? [];
  const isMoved = from?.length && from.toSorted().join() !== to.toSorted().join();
  if (!isMoved) return stood ? { ...next, stood } : next;
  const heard = readerMemoryOf(store, old.device_token).heard.at(-1);
  const here = wallClockNow();
  // Uses the earlier of the two clocks, because a reader's clock that is ahead may be corrected at any moment.
  const there = readerTime(store, old.device_token) ?? here;
  const until = there < here ? there : here;
  return { ...next, stood: withMove(stood, { from, to, heard_at: heard?.heard_at, until }) };
}

/** Returns the checkpoints where the device's reader may have been at the given time. */
export const checkpointsAt = ({ checkpoints, stood }: StoredDevice, timestamp: string): readonly string[] =>
  stood?.find(({ until }) => timestamp <= until)?.checkpoints ?? checkpoints ?? [];
