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

/** The last contact with a reader. Everything that the reader had read before this contact is stored. */
export interface ReaderContact {
  /** Readers at different addresses may connect as the same device. */
  address: string;
  /** By the reader's clock. */
  heard_at: string;
  /** By this computer's clock, in epoch milliseconds. */
  heard_here_at: number;
}

/** What must be known about a local reader after a restart. */
interface ReaderMemory {
  /** Whether the operator has selected "Connect" and has not disconnected the reader since. */
  is_called: boolean;
  /** The command that last started the reader. Null if the reader was stopped. */
  start_command: string | null;
  /** One contact for each address that has connected as this reader, the most recent last. */
  heard: readonly ReaderContact[];
  /**
   * When the reader last reported that it is reading, by this computer's clock. While missed readings are being
   * fetched, this is later than the last contact in `heard`.
   */
  read_here_at: number | null;
  /** The `readingMark` of each deleted reading that fetching missed readings could bring back. */
  deleted: readonly string[];
}

/** Older versions stored only one contact, without its address. */
type StoredMemory = Partial<ReaderMemory> & { heard_at?: string | null; heard_here_at?: number };
type ReaderMemories = Record<string, StoredMemory>;

const NAME = 'readers';

/** Few readings are deleted during a gap, and each change writes the whole list. */
const MAX_DELETED = 1000;

/** The rewind for a gap starts slightly before the gap. */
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
 * Whether the last contact was within a day. After a longer silence, the reader has probably been used elsewhere. The
 * reader's clock or this computer's clock may have been changed, so it is enough if one of them shows a recent contact.
 * `time` is what the reader's clock shows, if known.
 */
export function isRecentContact({ heard_at, heard_here_at }: ReaderContact, time = wallClockNow()): boolean {
  const silence = wallClockMillis(time)! - wallClockMillis(heard_at)!;
  return Math.abs(Date.now() - heard_here_at) <= DAY || (silence >= 0 && silence <= DAY);
}

/** Returns what the reader's clock shows now, or null if there was never any contact. */
export function readerTime(store: EventStore, deviceToken: string): string | null {
  const heard = readerMemoryOf(store, deviceToken).heard.at(-1);
  return heard ? formatWallClock(wallClockMillis(heard.heard_at)! + Date.now() - heard.heard_here_at) : null;
}

/** Identifies a reading by its chip and time. The time comes last. */
export const readingMark = ({ chip, timestamp }: Pick<StoredPassing, 'chip' | 'timestamp'>): string =>
  `${chipKey(chip)} ${timestamp}`;

const timeOfMark = (mark: string) => mark.slice(mark.lastIndexOf(' ') + 1);

function withoutOld(memory: ReaderMemory): StoredMemory {
  const last = memory.heard.at(-1);
  if (!last) return { ...memory, deleted: [] };
  // If the reader's clock was changed, the missed readings may have times from before or after the change.
  const clocks = memory.heard.flatMap(({ heard_at, heard_here_at }) => [heard_at, heard_here_at]);
  const oldest = formatWallClock(Math.min(...clocks.map((clock) => wallClockMillis(clock)!)) - MARGIN);
  // The previous version of TVK reads only these two fields. Operators may go back to it during a race.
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

/** Allows a rewind that the operator requested to restore deleted readings. */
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

/** Returns the values to store when passings are deleted, so that fetching missed readings does not restore them. */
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
