import { createWriteStream } from 'node:fs';
import { readFile, rename, rm, stat } from 'node:fs/promises';
import { Readable } from 'node:stream';
import { buffer } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { createGunzip, createGzip } from 'node:zlib';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { createWorkCheck } from './decidingWork';
import type { EventStore } from './eventStore';
import { withWinnerWord } from './formerFlags';
import {
  keyOf,
  RECORD_KEYS,
  type EventRecords,
  type FormerDevice,
  type RecordKind,
  type StoredEvent,
  type StoredParticipant,
  type StoredPassing,
} from './records';
import { areSoundPassings, isSoundEvent } from './soundRecords';
import { END_OF_FILES, packFile, unpackFiles, type PackedFile } from './tarFiles';
import { newToken } from './timingDatabase';

const FORMAT = 'tvk-event';
/** An older program reads only the first version. It must not take an event without part of its passings. */
const VERSION = { oneFile: 1, manyFiles: 2 };
/** That stand in memory at a time; what goes beyond them gets files of its own. */
const PASSINGS_OF_FILE = 20_000;

/** Twice as many as those of the largest event. */
export const MOST_PASSINGS = 1_500_000;
/** Far more than any of the files; a small archive must not fill the memory, nor the disk. */
const LARGEST_FILE = 256 * 1024 * 1024;
const LARGEST_ARCHIVE = 8 * LARGEST_FILE;
/** Values that take three letters take ten times as much memory: their number is limited too. */
const MOST_VALUES = 16_000_000;
/** The code of the error when an event is beyond these limits. */
export const TOO_LARGE = 'EventTooLarge';

/** Readers belong to the event that they are attached to. */
const ARCHIVED = (Object.keys(RECORD_KEYS) as RecordKind[]).filter(
  (kind): kind is Exclude<ListKind, 'devices'> => kind !== 'devices' && kind !== 'passings',
);
/** These have names that people, chips or the cloud gave them; all others get new tokens. */
const KEPT_KEYS: RecordKind[] = ['groups', 'ageGroups', 'pexlaActions', 'chipHistories'];

export interface ArchiveManifest {
  format: string;
  version: number;
  event_name: string;
  exported_at: string;
  counts: Partial<Record<RecordKind, number>>;
}

type ListKind = Exclude<RecordKind, 'passings'>;
type Passings = readonly StoredPassing[];

/** They can be a hundred times as many as all else: nobody holds them all. */
export interface ArchivedPassings {
  tokens: readonly string[];
  /** All of them, each time from the first one on. */
  inPieces(): AsyncIterable<Passings>;
}

export interface ArchivedEvent {
  event: StoredEvent;
  lists: { [Kind in ListKind]?: EventRecords[Kind][] };
  passings: ArchivedPassings;
}

/** The first passings stand among the lists. */
type PackedLists = ArchivedEvent['lists'] & { passings?: Passings };

/** An event as it stands on the disk. */
export type WholeEvent = Pick<EventStore, 'event' | ListKind> & { passings: ArchivedPassings };

export async function* inPieces(passings: Iterable<StoredPassing>): AsyncGenerator<Passings> {
  let piece: StoredPassing[] = [];
  for (const passing of passings) {
    piece.push(passing);
    if (piece.length < PASSINGS_OF_FILE) continue;
    yield piece;
    piece = [];
  }
  if (piece.length > 0) yield piece;
}

export const NO_PASSINGS: ArchivedPassings = { tokens: [], inPieces: () => inPieces([]) };

/** The whole event, but for its readers, under another name. The company's key opens its account: it stays here. */
export function archiveOf(whole: WholeEvent, name: string): ArchivedEvent {
  const lists = {
    ...Object.fromEntries(ARCHIVED.map((kind) => [kind, [...whole[kind].values()]])),
    formerDevices: [...formerDevicesOf(whole).values()],
    pexlaActions: [...whole.pexlaActions.values()].map(withoutKeys),
    chipHistories: [...whole.chipHistories.values()].map(({ chip, wearers }) => ({
      chip,
      wearers: wearers.filter(({ participant_token }) => whole.participants.has(participant_token)),
    })),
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
    version: length > PASSINGS_OF_FILE ? VERSION.manyFiles : VERSION.oneFile,
    event_name: event.name ?? '',
    exported_at: new Date().toISOString(),
    counts: { ...counts, passings: length },
  };
}

async function* filesOf(
  { event, lists, passings }: ArchivedEvent,
  manifest: ArchiveManifest,
): AsyncGenerator<Buffer> {
  if (passings.tokens.length > MOST_PASSINGS) throw tooLarge();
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

/** Writes the event into a file; a failure leaves an older file as it was. */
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

/** All readers whose readings the archive holds. */
const formerDevicesOf = ({ devices, formerDevices }: WholeEvent) =>
  new Map<string, FormerDevice>(
    [...formerDevices.values(), ...devices.values()].map(({ device_token, bounce_time }) => [
      device_token,
      { device_token, bounce_time },
    ]),
  );

/** Null when the file holds no event that this version can read. */
export async function readEventArchive(path: string): Promise<ArchivedEvent | null> {
  const archived = await unpackEventArchive(await readFile(path));
  // A file from anywhere must not bring addresses that this computer would call.
  return archived && { ...archived, lists: { ...archived.lists, devices: [] } };
}

export async function unpackEventArchive(packed: Buffer): Promise<ArchivedEvent | null> {
  try {
    return await soundEventIn(packed);
  } catch {
    return null;
  }
}

/** Looks through all files once, so that nothing is stored of an event that is not sound to the last passing. */
async function soundEventIn(packed: Buffer): Promise<ArchivedEvent | null> {
  const files = filesIn(packed);
  const manifest = contentOf((await files.next()).value) as Partial<ArchiveManifest>;
  if (manifest.format !== FORMAT || !Object.values(VERSION).includes(manifest.version!)) return null;
  const content = contentOf((await files.next()).value);
  if (!isSoundEvent(content)) return null;

  const { event, lists } = content as Pick<ArchivedEvent, 'event'> & { lists: PackedLists };
  const { passings: first = [], ...others } = lists;
  const canBeDecided = createWorkCheck(others);
  if (!canBeDecided(first)) return null;
  const tokens = first.map(({ passing_token }) => passing_token);
  for await (const file of files) {
    const piece = contentOf(file);
    if (!areSoundPassings(piece) || !canBeDecided(piece as Passings)) return null;
    for (const { passing_token } of piece as Passings) tokens.push(passing_token);
    if (tokens.length > MOST_PASSINGS) return null;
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

const filesIn = (packed: Buffer) => unpackFiles(unzipped(packed), LARGEST_FILE);

async function* unzipped(packed: Buffer): AsyncGenerator<Buffer> {
  let size = 0;
  const parts = Readable.from([packed]).pipe(createGunzip({ chunkSize: 1024 * 1024 }));
  for await (const part of parts as AsyncIterable<Buffer>) {
    size += part.length;
    if (size > LARGEST_ARCHIVE) throw tooLarge();
    yield part;
  }
}

function contentOf(file: PackedFile | undefined): unknown {
  if (!file || !isReadable(file.content)) throw tooLarge();
  return JSON.parse(file.content.toString());
}

const [COMMA, BRACKET, BRACE] = Buffer.from(',[{');

/** Whether a JSON text is small enough, and holds few enough values, which stand each behind one of these letters. */
function isReadable(content: Buffer): boolean {
  if (content.length > LARGEST_FILE) return false;
  let values = 0;
  for (let at = 0; at < content.length && values <= MOST_VALUES; at += 1) {
    const letter = content[at];
    if (letter === COMMA || letter === BRACKET || letter === BRACE) values += 1;
  }
  return values <= MOST_VALUES;
}

/** What a new event has of its own, in place of what an archive says. */
export type OwnSettings = Pick<StoredEvent, 'company_api_token' | 'status'> & { event_token?: string };

/** An archived event as a new one with tokens of its own, so that it can stand beside the original. */
export function asNewEvent(
  { event, lists, passings }: ArchivedEvent,
  own: OwnSettings,
  firstPassingToken: number,
) {
  const tokens = new Map([[event.event_token, own.event_token ?? newToken()]]);
  for (const kind of ARCHIVED) {
    if (KEPT_KEYS.includes(kind)) continue;
    for (const record of lists[kind] ?? []) tokens.set(keyOf(kind, record), newToken());
  }
  passings.tokens.forEach((token, index) => tokens.set(token, String(firstPassingToken + index)));

  const put = Object.fromEntries(
    [...ARCHIVED, 'devices' as const].map((kind) => [kind, withTokens(lists[kind] ?? [], tokens)]),
  ) as Required<ArchivedEvent['lists']>;
  const newest = tokens.get(passings.tokens.at(-1) ?? '');
  const participants = put.participants.map((participant) => withMark(participant, newest));
  return {
    event: { ...withTokens(event, tokens), ...own },
    put: { ...put, participants },
    async *passings(): AsyncGenerator<Passings> {
      for await (const piece of passings.inPieces()) yield withTokens(piece, tokens);
    },
  };
}

/** The passing that marks since when somebody has not started may be deleted: then its token means nothing here. */
function withMark(participant: StoredParticipant, newest: string | undefined): StoredParticipant {
  const { not_started_since, status } = participant;
  if (!not_started_since) return participant;
  const isHeldBack = status === PARTICIPANT_STATUS.NOT_STARTED;
  return { ...participant, not_started_since: isHeldBack ? newest : undefined };
}

/** Fields that hold tokens of other records without saying so in their names. */
const POINTERS = [
  'id',
  'race_id',
  'races',
  'checkpoints',
  'checkpoint_from',
  'checkpoint_to',
  'checkpoint_choice',
  'closed_gates',
  'copy_of',
  'counted_as',
  'crossing_refused_at',
  'checkered_by',
  'flag_found_without',
  'not_started_since',
];

/** A service's own name for a reading may look like one of ours. */
const holdsTokens = (field: string) =>
  POINTERS.includes(field) || (/tokens?$/i.test(field) && field !== 'source_token');

/** The same value with each old token replaced. Elsewhere a text can equal a token by chance: a chip, a gender. */
function withTokens<Value>(value: Value, tokens: ReadonlyMap<string, string>, field = ''): Value {
  if (typeof value === 'string') return holdsTokens(field) ? ((tokens.get(value) ?? value) as Value) : value;
  if (Array.isArray(value)) return value.map((item: unknown) => withTokens(item, tokens, field)) as Value;
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, part]) => [name, withTokens(part, tokens, name)]),
  ) as Value;
}
