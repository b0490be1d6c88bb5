import type { EventStore } from './eventStore';
import { MAX_HISTORY } from './ranges';
import { readerMemoryOf, readerTime } from './readerMemories';
import type { FormerDevice, StoredDevice } from './records';
import type { ReaderPlace } from './timingFacts';
import { wallClockNow } from './wallClockNow';

interface Move {
  from: readonly string[];
  to: readonly string[];
  /** The last contact at the old place, if there was one. */
  heard_at?: string;
  /** By this time, the reader was certainly at the new place. */
  until: string;
}

/** Returns the former places after a move. Readings made during the move may come from either place. */
export function withMove(
  stood: readonly ReaderPlace[] = [],
  { from, to, heard_at = '', until }: Move,
): readonly ReaderPlace[] {
  // An entry with a later time was recorded with a wrong clock.
  const known = stood.filter((stay) => stay.until < until);
  const isHeardThere = heard_at > (known.at(-1)?.until ?? '') && heard_at < until;
  const there = isHeardThere ? [{ until: heard_at, checkpoints: from }] : [];
  const either = { until, checkpoints: [...new Set([...from, ...to])] };
  return [...known, ...there, either].slice(-MAX_HISTORY);
}

/** Returns the device to store. If it gets other checkpoints, its former place is added. */
export function withFormerPlaces(store: EventStore, old: FormerDevice, next: StoredDevice): StoredDevice {
  const { checkpoints: from, stood } = old;
  const to = next.checkpoints ?? [];
  const isMoved = from?.length && from.toSorted().join() !== to.toSorted().join();
  if (!isMoved) return stood ? { ...next, stood } : next;
  const heard = readerMemoryOf(store, old.device_token).heard.at(-1);
  const here = wallClockNow();
  // The earlier time is safe: a clock that is ahead may be corrected at any time.
  const there = readerTime(store, old.device_token) ?? here;
  const until = there < here ? there : here;
  return { ...next, stood: withMove(stood, { from, to, heard_at: heard?.heard_at, until }) };
}

/** The checkpoints where the device's reader may have been at that time. */
export const checkpointsAt = ({ checkpoints, stood }: StoredDevice, timestamp: string): readonly string[] =>
  stood?.find(({ until }) => timestamp <= until)?.checkpoints ?? checkpoints ?? [];
