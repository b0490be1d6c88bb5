import { MINUTE } from '../../renderer/domain/formats/calendar';
import {
  formatWallClock,
  instantOfWallClock,
  wallClockMillis,
} from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import type { EventStore } from './eventStore';
import type { StoredPassing } from './records';

/** What a reader read until then is stored. */
export interface HeardReader {
  /** By the reader's own clock; null: it was never heard. */
  heard_at: string | null;
  /** By this computer's clock, in epoch milliseconds. */
  heard_here_at?: number;
}

/** What has to be known of a reader on the local network after a restart. */
export interface ReaderMemory extends HeardReader {
  /** The operator has chosen "Connect" and has not ended it. */
  is_called: boolean;
  /** Readings since then whose passings were deleted: see `readingMark`. */
  deleted: readonly string[];
}

type ReaderMemories = Record<string, ReaderMemory>;

const NAME = 'readers';
const NOTHING: ReaderMemory = { is_called: false, heard_at: null, deleted: [] };

/** A rewind that fetches a gap reaches back a little further than the gap. */
const MARGIN = MINUTE;

const memoriesOf = (store: EventStore) => store.value<ReaderMemories>(NAME, {});

export const memoryOf = (store: EventStore, deviceToken: string): ReaderMemory =>
  memoriesOf(store)[deviceToken] ?? NOTHING;

/** Chip and time of a reading, the time last. */
export const readingMark = ({ chip, timestamp }: Pick<StoredPassing, 'chip' | 'timestamp'>): string =>
  `${chipKey(chip)} ${timestamp}`;

const timeOfMark = (mark: string) => mark.slice(mark.lastIndexOf(' ') + 1);

/** Older memories know only the reader's clock. */
export const heardHereAt = ({ heard_at, heard_here_at }: HeardReader): number | null =>
  heard_at === null ? null : (heard_here_at ?? instantOfWallClock(wallClockMillis(heard_at)!).getTime());

function withoutOld(memory: ReaderMemory): ReaderMemory {
  const heardAt = heardHereAt(memory);
  if (heardAt === null) return { ...memory, deleted: [] };
  // A reader whose clock is set meanwhile sends the gap by either clock.
  const since = Math.min(wallClockMillis(memory.heard_at)!, wallClockMillis(heardAt)!) - MARGIN;
  const oldest = formatWallClock(since);
  return { ...memory, deleted: memory.deleted.filter((mark) => timeOfMark(mark) >= oldest) };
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
  for (const [deviceToken, memory] of Object.entries(memoriesOf(store))) {
    const deleted = passings.filter((passing) => passing.device_token === deviceToken).map(readingMark);
    if (deleted.length === 0) continue;
    memories[deviceToken] = withoutOld({ ...memory, deleted: [...memory.deleted, ...deleted] });
  }
  return Object.keys(memories).length > 0 ? { [NAME]: { ...memoriesOf(store), ...memories } } : {};
}
