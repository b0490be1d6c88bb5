import { DAY, MINUTE } from '../../renderer/domain/formats/calendar';
import {
  formatWallClock,
  instantOfWallClock,
  wallClockMillis,
} from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import type { EventStore } from './eventStore';
import type { StoredPassing } from './records';
import { wallClockNow } from './wallClockNow';

/** What a reader read until then is stored. */
export interface HeardReader {
  /** Another address may use the reader's place meanwhile. */
  address: string;
  /** By the reader's own clock. */
  heard_at: string;
  /** By this computer's clock, in epoch milliseconds. */
  heard_here_at: number;
}

/** What has to be known of a reader on the local network after a restart. */
interface ReaderMemory {
  /** The operator has chosen "Connect" and has not ended it. */
  is_called: boolean;
  /** The command that makes it read as it does; null: it was stopped. */
  start_command: string | null;
  /** Each address that has called as this reader; the one that has the line comes last. */
  heard: readonly HeardReader[];
  /** When it last told that it reads, as `heard_here_at`: later than `heard` tells while a gap is being fetched. */
  read_here_at: number | null;
  /** Readings since then whose passings were deleted: see `readingMark`. */
  deleted: readonly string[];
}

/** Older memories know one address only, and not which. */
type StoredMemory = Partial<ReaderMemory> & { heard_at?: string | null; heard_here_at?: number };
type ReaderMemories = Record<string, StoredMemory>;

const NAME = 'readers';

/** Few lie in a gap. All are written with each change of a memory. */
const MOST_DELETED = 1000;

/** A rewind that fetches a gap reaches back a little further than the gap. */
const MARGIN = MINUTE;

const memoriesOf = (store: EventStore) => store.value<ReaderMemories>(NAME, {});

const epochOf = (wallClock: string) => instantOfWallClock(wallClockMillis(wallClock)!).getTime();

export function memoryOf(store: EventStore, deviceToken: string): ReaderMemory {
  const { heard_at, heard_here_at, ...memory } = memoriesOf(store)[deviceToken] ?? {};
  const heard = heard_at
    ? [{ address: '', heard_at, heard_here_at: heard_here_at ?? epochOf(heard_at) }]
    : [];
  return { is_called: false, start_command: null, heard, read_here_at: null, deleted: [], ...memory };
}

/**
 * A reader that was silent for longer than a day has been used elsewhere. Either clock may have been set since, so one of
 * them is enough. `time` is what the reader's own shows, once it is known.
 */
export function isHeardLately({ heard_at, heard_here_at }: HeardReader, time = wallClockNow()): boolean {
  const silence = wallClockMillis(time)! - wallClockMillis(heard_at)!;
  return Math.abs(Date.now() - heard_here_at) <= DAY || (silence >= 0 && silence <= DAY);
}

/** What the reader's own clock shows now; null when it was never heard. */
export function readerTime(store: EventStore, deviceToken: string): string | null {
  const heard = memoryOf(store, deviceToken).heard.at(-1);
  return heard ? formatWallClock(wallClockMillis(heard.heard_at)! + Date.now() - heard.heard_here_at) : null;
}

/** Chip and time of a reading, the time last. */
export const readingMark = ({ chip, timestamp }: Pick<StoredPassing, 'chip' | 'timestamp'>): string =>
  `${chipKey(chip)} ${timestamp}`;

const timeOfMark = (mark: string) => mark.slice(mark.lastIndexOf(' ') + 1);

function withoutOld(memory: ReaderMemory): StoredMemory {
  const last = memory.heard.at(-1);
  if (!last) return { ...memory, deleted: [] };
  // A reader whose clock is set meanwhile sends the gap by either clock.
  const clocks = memory.heard.flatMap(({ heard_at, heard_here_at }) => [heard_at, heard_here_at]);
  const oldest = formatWallClock(Math.min(...clocks.map((clock) => wallClockMillis(clock)!)) - MARGIN);
  // The version released before knows only these: whoever goes back to it in a race gets what was missed.
  const { heard_at, heard_here_at } = last;
  const deleted = memory.deleted.filter((mark) => timeOfMark(mark) >= oldest).slice(-MOST_DELETED);
  return { ...memory, heard_at, heard_here_at, deleted };
}

export function remember(store: EventStore, deviceToken: string, changes: Partial<ReaderMemory>): void {
  const memory = withoutOld({ ...memoryOf(store, deviceToken), ...changes });
  store.save({ values: { [NAME]: { ...memoriesOf(store), [deviceToken]: memory } }, mayWait: true });
}

/** For a rewind that the operator asks for: it brings back what was deleted too. */
export function welcomeDeleted(store: EventStore, deviceToken: string, from: string, to: string): void {
  const { deleted } = memoryOf(store, deviceToken);
  const others = deleted.filter((mark) => timeOfMark(mark) < from || timeOfMark(mark) > `${to}.999`);
  if (others.length < deleted.length) remember(store, deviceToken, { deleted: others });
}

/** The values to store with the deletion of passings, so that no gap that is fetched brings them back. */
export function valuesAfterDeletion(store: EventStore, passings: readonly StoredPassing[]) {
  if (passings.length === 0) return {};
  const memories: ReaderMemories = {};
  for (const deviceToken of Object.keys(memoriesOf(store))) {
    const deleted = passings.filter((passing) => passing.device_token === deviceToken).map(readingMark);
    if (deleted.length === 0) continue;
    const memory = memoryOf(store, deviceToken);
    memories[deviceToken] = withoutOld({ ...memory, deleted: [...memory.deleted, ...deleted] });
  }
  return Object.keys(memories).length > 0 ? { [NAME]: { ...memoriesOf(store), ...memories } } : {};
}
