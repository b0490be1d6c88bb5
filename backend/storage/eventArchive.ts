import { createWriteStream } from 'node:fs';
import { readFile, rename, rm, stat } from 'node:fs/promises';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { createGunzip, createGzip } from 'node:zlib';
import { createCostCheck } from './classificationCost';
import type { EventStore } from './eventStore';
import { withWinnerWord } from './formerFlags';
import {
  RECORD_KEYS,
  type EventRecords,
  type FormerDevice,
  type RecordKind,
  type StoredEvent,
  type StoredPassing,
} from './records';
import { areValidPassings, isValidEvent } from './recordValidation';
import { END_OF_FILES, packFile, unpackFiles, type PackedFile } from './tarFiles';

const FORMAT = 'tvk-event';
/**
 * Older versions of TVK cannot read several files of passings. The higher version number makes them refuse the archive
 * instead of losing passings.
 */
const VERSION = { oneFile: 1, manyFiles: 2 };
/** Larger events are split into several files, which limits the passings in memory. */
const PASSINGS_PER_FILE = 20_000;

/** Twice as many passings as the largest expected event has. */
export const MAX_PASSINGS = 1_500_000;
/** Without this limit, a small archive could fill the memory or the disk when it is unpacked. */
const MAX_FILE_BYTES = 256 * 1024 * 1024;
const MAX_ARCHIVE_BYTES = 8 * MAX_FILE_BYTES;
/** Short values take ten times as much space in memory as in the file. */
const MAX_VALUES = 16_000_000;
/** The error code for an event that exceeds these limits. */
export const TOO_LARGE = 'EventTooLarge';

/** Readers are not archived, because a reader belongs to the event that it is attached to. */
export const ARCHIVED_KINDS = (Object.keys(RECORD_KEYS) as RecordKind[]).filter(
  (kind): kind is Exclude<ListKind, 'devices'> => kind !== 'devices' && kind !== 'passings',
);

export interface ArchiveManifest {
  format: string;
  version: number;
  event_name: string;
  exported_at: string;
  counts: Partial<Record<RecordKind, number>>;
}

type ListKind = Exclude<RecordKind, 'passings'>;
export type Passings = readonly StoredPassing[];

/** The passings of an archived event, which are never all in memory at once. */
export interface ArchivedPassings {
  tokens: readonly string[];
  /** Each call starts again from the first passing. */
  inPieces(): AsyncIterable<Passings>;
}

export interface ArchivedEvent {
  event: StoredEvent;
  lists: { [Kind in ListKind]?: EventRecords[Kind][] };
  passings: ArchivedPassings;
}

/** The first passings are stored in the same file as the lists. */
type PackedLists = ArchivedEvent['lists'] & { passings?: Passings };

export type WholeEvent = Pick<EventStore, 'event' | ListKind> & { passings: ArchivedPassings };

export async function* inPieces(passings: Iterable<StoredPassing>): AsyncGenerator<Passings> {
  let piece: StoredPassing[] = [];
  for (const passing of passings) {
    piece.push(passing);
    if (piece.length < PASSINGS_PER_FILE) continue;
    yield piece;
    piece = [];
  }
  if (piece.length > 0) yield piece;
}

export const NO_PASSINGS: ArchivedPassings = { tokens: [], inPieces: () => inPieces([]) };

/**
 * Returns the whole event under a new name, without its readers and the company's key, which gives access to the
 * company's account.
 */
export function archiveOf(whole: WholeEvent, name: string): ArchivedEvent {
  const lists = {
    ...Object.fromEntries(ARCHIVED_KINDS.map((kind) => [kind, [...whole[kind].values()]])),
    formerDevices: [...formerDevicesOf(whole).values()],
    pexlaActions: [...whole.pexlaActions.values()].map(withoutKeys),
  };
  return { event: { ...whole.event, name, company_api_token: '' }, lists, passings: whole.passings };
}

const withoutKeys = (action: EventRecords['pexlaActions']) => ({
  ...action,
  company_api_token: null,
  token_session: null,
  raw_payload: null,
});

function manifestOf({ event, lists, passings }: ArchivedEvent): ArchiveManifest {
  const counts = Object.fromEntries(Object.entries(lists).map(([kind, records]) => [kind, records.length]));
  const { length } = passings.tokens;
  return {
    format: FORMAT,
    version: length > PASSINGS_PER_FILE ? VERSION.manyFiles : VERSION.oneFile,
    event_name: event.name ?? '',
    exported_at: new Date().toISOString(),
    counts: { ...counts, passings: length },
  };
}

async function* filesOf(
  { event, lists, passings }: ArchivedEvent,
  manifest: ArchiveManifest,
): AsyncGenerator<Buffer> {
  if (passings.tokens.length > MAX_PASSINGS) throw tooLarge();
  yield packFile('manifest.json', JSON.stringify(manifest));
  let files = 0;
  const nextFile = (content: object) => {
    files += 1;
    const packed = packFile(files === 1 ? 'event.json' : `passings-${files}.json`, JSON.stringify(content));
    if (!isReadable(packed)) throw tooLarge();
    return packed;
  };
  for await (const piece of passings.inPieces()) {
    yield nextFile(files === 0 ? { event, lists: { ...lists, passings: piece } } : piece);
  }
  if (files === 0) yield nextFile({ event, lists });
  yield END_OF_FILES;
}

const tooLarge = () =>
  Object.assign(new Error('The event is too large for an archive.'), { code: TOO_LARGE });

export async function packEventArchive(archived: ArchivedEvent): Promise<Buffer> {
  return pipeline(filesOf(archived, manifestOf(archived)), createGzip(), buffer);
}

/** If writing fails, an existing file remains unchanged. */
export async function writeEventArchive(archived: ArchivedEvent, path: string) {
  const manifest = manifestOf(archived);
  const beside = `${path}.tmp`;
  try {
    await pipeline(filesOf(archived, manifest), createGzip(), createWriteStream(beside, { flush: true }));
    const { size } = await stat(beside);
    await rename(beside, path);
    return { manifest, size };
  } catch (error) {
    await rm(beside, { force: true });
    throw error;
  }
}

const formerDevicesOf = ({ devices, formerDevices }: WholeEvent) =>
  new Map<string, FormerDevice>(
    [...formerDevices.values(), ...devices.values()].map(({ device_token, bounce_time }) => [
      device_token,
      { device_token, bounce_time },
    ]),
  );

/** Returns null if the file contains no event that this version can read. */
export async function readEventArchive(path: string): Promise<ArchivedEvent | null> {
  const archived = await unpackEventArchive(await readFile(path));
  // A file from an unknown source must not make this computer connect to the addresses in it.
  return archived && { ...archived, lists: { ...archived.lists, devices: [] } };
}

export async function unpackEventArchive(packed: Buffer): Promise<ArchivedEvent | null> {
  try {
    return await validEventIn(packed);
  } catch {
    return null;
  }
}

/** Checks all files before anything is stored. One invalid passing is enough to refuse the event. */
async function validEventIn(packed: Buffer): Promise<ArchivedEvent | null> {
  const files = filesIn(packed);
  const manifest = contentOf((await files.next()).value) as Partial<ArchiveManifest>;
  if (manifest.format !== FORMAT || !Object.values(VERSION).includes(manifest.version!)) return null;
  const content = contentOf((await files.next()).value);
  if (!isValidEvent(content)) return null;

  const { event, lists } = content as Pick<ArchivedEvent, 'event'> & { lists: PackedLists };
  const { passings: first = [], ...others } = lists;
  const isAffordable = createCostCheck(others);
  if (!isAffordable(first)) return null;
  const tokens = first.map(({ passing_token }) => passing_token);
  for await (const file of files) {
    const piece = contentOf(file);
    if (!areValidPassings(piece) || !isAffordable(piece as Passings)) return null;
    for (const { passing_token } of piece as Passings) tokens.push(passing_token);
    if (tokens.length > MAX_PASSINGS) return null;
  }
  const passings = { tokens, inPieces: () => passingsIn(packed, first) };
  return { event, lists: { ...others, races: others.races?.map(withWinnerWord) }, passings };
}

async function* passingsIn(packed: Buffer, first: Passings): AsyncGenerator<Passings> {
  yield first;
  const files = filesIn(packed);
  await files.next();
  await files.next();
  for await (const file of files) yield contentOf(file) as Passings;
}

const filesIn = (packed: Buffer) => unpackFiles(unzipped(packed), MAX_FILE_BYTES);

async function* unzipped(packed: Buffer): AsyncGenerator<Buffer> {
  let size = 0;
  const parts = Readable.from([packed]).pipe(createGunzip({ chunkSize: 1024 * 1024 }));
  for await (const part of parts as AsyncIterable<Buffer>) {
    size += part.length;
    if (size > MAX_ARCHIVE_BYTES) throw tooLarge();
    yield part;
  }
}

function contentOf(file: PackedFile | undefined): unknown {
  if (!file || !isReadable(file.content)) throw tooLarge();
  return JSON.parse(file.content.toString());
}

const [COMMA, BRACKET, BRACE] = Buffer.from(',[{');

/** Whether a JSON text is small enough and has few enough values. Each value follows one of the counted characters. */
function isReadable(content: Buffer): boolean {
  if (content.length > MAX_FILE_BYTES) return false;
  let values = 0;
  for (let at = 0; at < content.length && values <= MAX_VALUES; at += 1) {
    const letter = content[at];
    if (letter === COMMA || letter === BRACKET || letter === BRACE) values += 1;
  }
  return values <= MAX_VALUES;
}
