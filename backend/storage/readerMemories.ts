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

/** The last contact with a reader. Everything that it read before is stored. */
export interface ReaderContact {
  /** In the meantime, another address may have connected as this reader. */
  address: string;
  /** By the reader's clock. */
  heard_at: string;
  /** By this computer's clock, in epoch milliseconds. */
  heard_here_at: number;
}

/** What must be known about a local reader after a restart. */
interface ReaderMemory {
  /** The operator has selected "Connect" and has not disconnected the reader since. */
  is_called: boolean;
  /** The command that starts the reader as it was started last; null if it was stopped. */
  start_command: string | null;
  /** Each address that has connected as this reader. The one that is connected now is last. */
  heard: readonly ReaderContact[];
  /**
   * When the reader last reported that it is reading, by the same clock as `heard_here_at`. While missed readings are
   * being fetched, this is later than in `heard`.
   */
  read_here_at: number | null;
  /** The `readingMark` of each reading since then whose passing was deleted. */
  deleted: readonly string[];
}

/** Older versions stored only one contact, without its address. */
type StoredMemory = Partial<ReaderMemory> & { heard_at?: string | null; heard_here_at?: number };
type ReaderMemories = Record<string, StoredMemory>;

const NAME = 'readers';

/** A gap rarely contains many deleted readings, and each change writes the whole list. */
const MAX_DELETED = 1000;

/** A rewind that fetches a gap starts slightly before it. */
const MARGIN = MINUTE;

const memoriesOf = (store: EventStore) => store.value<ReaderMemories>(NAME, {});

const epochOf = (wallClock: string) => instantOfWallClock(wallClockMillis(wallClock)!).getTime();

export function readerMemoryOf(store: EventStore, deviceToken: string): ReaderMemory {
  const { heard_at, heard_here_at, ...memory } = memoriesOf(store)[deviceToken] ?? {};
  const heard = heard_at
    ? [{ address: '', heard_at, heard_here_at: heard_here_at ?? epochOf(heard_at) }]
    : [];
  return { is_called: false, start_command: null, heard, read_here_at: null, deleted: [], ...memory };
}

/**
 * Whether the reader was in contact within the last day. After a longer silence, it has probably been used elsewhere.
 * Either clock may have been changed since then, so it is enough if one of them shows a recent contact. `time` is what
 * the reader's clock shows, if known.
 */
export function isRecentContact({ heard_at, heard_here_at }: ReaderContact, time = wallClockNow()): boolean {
  const silence = wallClockMillis(time)! - wallClockMillis(heard_at)!;
  return Math.abs(Date.now() - heard_here_at) <= DAY || (silence >= 0 && silence <= DAY);
}

/** What the reader's clock shows now; null if there was never any contact. */
export function readerTime(store: EventStore, deviceToken: string): string | null {
  const heard = readerMemoryOf(store, deviceToken).heard.at(-1);
  return heard ? formatWallClock(wallClockMillis(heard.heard_at)! + Date.now() - heard.heard_here_at) : null;
}

/** The chip and time of a reading. The time is last. */
export const readingMark = ({ chip, timestamp }: Pick<StoredPassing, 'chip' | 'timestamp'>): string =>
  `${chipKey(chip)} ${timestamp}`;

const timeOfMark = (mark: string) => mark.slice(mark.lastIndexOf(' ') + 1);

function withoutOld(memory: ReaderMemory): StoredMemory {
  const last = memory.heard.at(-1);
  if (!last) return { ...memory, deleted: [] };
  // If the reader's clock was changed in the meantime, the missed readings may have times of either clock.
  const clocks = memory.heard.flatMap(({ heard_at, heard_here_at }) => [heard_at, heard_here_at]);
  const oldest = formatWallClock(Math.min(...clocks.map((clock) => wallClockMillis(clock)!)) - MARGIN);
  // The previous version only reads these two fields. Operators who go back to it during a race still get the missed
  // readings.
  const { heard_at, heard_here_at } = last;
  const deleted = memory.deleted.filter((mark) => timeOfMark(mark) >= oldest).slice(-MAX_DELETED);
  return { ...memory, heard_at, heard_here_at, deleted };
}

export function saveReaderMemory(
  store: EventStore,
  deviceToken: string,
  changes: Partial<ReaderMemory>,
): void {
  const memory = withoutOld({ ...readerMemoryOf(store, deviceToken), ...changes });
  store.save({ values: { [NAME]: { ...memoriesOf(store), [deviceToken]: memory } }, mayWait: true });
}

/** Lets a rewind that the operator requested restore deleted readings too. */
export function restoreDeletedReadings(
  store: EventStore,
  deviceToken: string,
  from: string,
  to: string,
): void {
  const { deleted } = readerMemoryOf(store, deviceToken);
  const others = deleted.filter((mark) => timeOfMark(mark) < from || timeOfMark(mark) > `${to}.999`);
  if (others.length < deleted.length) saveReaderMemory(store, deviceToken, { deleted: others });
}

/** Returns the values to store when passings are deleted, so that fetching a gap does not restore them. */
export function valuesAfterDeletion(store: EventStore, passings: readonly StoredPassing[]) {
  if (passings.length === 0) return {};
  const memories: ReaderMemories = {};
  for (const deviceToken of Object.keys(memoriesOf(store))) {
    const deleted = passings.filter((passing) => passing.device_token === deviceToken).map(readingMark);
    if (deleted.length === 0) continue;
    const memory = readerMemoryOf(store, deviceToken);
    memories[deviceToken] = withoutOld({ ...memory, deleted: [...memory.deleted, ...deleted] });
  }
  return Object.keys(memories).length > 0 ? { [NAME]: { ...memoriesOf(store), ...memories } } : {};
}
