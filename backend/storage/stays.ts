import type { EventStore } from './eventStore';
import { MOST_REMEMBERED } from './ranges';
import { memoryOf, readerTime } from './readerMemories';
import type { FormerDevice, StoredDevice } from './records';
import type { Stay } from './timingFacts';
import { wallClockNow } from './wallClockNow';

interface Move {
  from: readonly string[];
  to: readonly string[];
  /** When it was last heard at the old place, if ever. */
  heard_at?: string;
  /** When it surely stood at the new one. */
  until: string;
}

/** What a reader reads while it is carried may come from either mat. */
export function withMove(
  stood: readonly Stay[] = [],
  { from, to, heard_at = '', until }: Move,
): readonly Stay[] {
  // A later one was noted by a wrong clock.
  const known = stood.filter((stay) => stay.until < until);
  const isHeardThere = heard_at > (known.at(-1)?.until ?? '') && heard_at < until;
  const there = isHeardThere ? [{ until: heard_at, checkpoints: from }] : [];
  const either = { until, checkpoints: [...new Set([...from, ...to])] };
  return [...known, ...there, either].slice(-MOST_REMEMBERED);
}

/** The device that is about to be stored, with a note of where it stood if it gets other checkpoints. */
export function withStays(store: EventStore, old: FormerDevice, next: StoredDevice): StoredDevice {
  const { checkpoints: from, stood } = old;
  const to = next.checkpoints ?? [];
  const isMoved = from?.length && from.toSorted().join() !== to.toSorted().join();
  if (!isMoved) return stood ? { ...next, stood } : next;
  const heard = memoryOf(store, old.device_token).heard.at(-1);
  const here = wallClockNow();
  // One that is ahead may be set at any moment.
  const there = readerTime(store, old.device_token) ?? here;
  const until = there < here ? there : here;
  return { ...next, stood: withMove(stood, { from, to, heard_at: heard?.heard_at, until }) };
}

/** The checkpoints at which the device's reader may have made a reading of that time. */
export const checkpointsAt = ({ checkpoints, stood }: StoredDevice, timestamp: string): readonly string[] =>
  stood?.find(({ until }) => timestamp <= until)?.checkpoints ?? checkpoints ?? [];
