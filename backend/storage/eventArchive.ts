import { readFile, rename, rm, writeFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { gunzip, gzip } from 'node:zlib';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from './eventStore';
import type { EventChanges } from './records';
import {
  keyOf,
  RECORD_KEYS,
  type EventRecords,
  type FormerDevice,
  type RecordKind,
  type StoredEvent,
  type StoredParticipant,
} from './records';
import { isSoundEvent } from './soundRecords';
import { packFiles, unpackFiles } from './tarFiles';
import { newToken } from './timingDatabase';

const FORMAT = 'tvk-event';
const VERSION = 1;
/** Far more than the largest event; a small file must not fill the memory. */
const LARGEST_CONTENT = 256 * 1024 * 1024;
/** Values that take three letters take ten times as much memory: their number is limited too. */
const MOST_VALUES = 16_000_000;
/** Each takes more than fifty letters. */
export const MOST_PASSINGS = Math.floor(LARGEST_CONTENT / 50);

/** Readers belong to the event that they are attached to. */
const ARCHIVED = (Object.keys(RECORD_KEYS) as RecordKind[]).filter((kind) => kind !== 'devices');
/** These have names that people or the cloud gave them; all others get new tokens. */
const KEPT_KEYS: RecordKind[] = ['groups', 'ageGroups', 'pexlaActions'];

export interface ArchiveManifest {
  format: string;
  version: number;
  event_name: string;
  exported_at: string;
  counts: Partial<Record<RecordKind, number>>;
}

export interface ArchivedEvent {
  event: StoredEvent;
  lists: { [Kind in RecordKind]?: EventRecords[Kind][] };
}

/** An event with its lists, open or just read from the disk. */
export type WholeEvent = Pick<EventStore, 'event' | RecordKind>;

/** The whole event, but for its readers, under another name. The company's key opens its account: it stays here. */
export function archiveOf(whole: WholeEvent, name: string): ArchivedEvent {
  const lists = {
    ...Object.fromEntries(ARCHIVED.map((kind) => [kind, [...whole[kind].values()]])),
    formerDevices: [...formerDevicesOf(whole).values()],
    pexlaActions: [...whole.pexlaActions.values()].map(withoutKeys),
  };
  return { event: { ...whole.event, name, company_api_token: '' }, lists };
}

const withoutKeys = (action: EventRecords['pexlaActions']) => ({
  ...action,
  company_api_token: null,
  token_session: null,
  raw_payload: null,
});

export async function packEventArchive({ event, lists }: ArchivedEvent) {
  const manifest: ArchiveManifest = {
    format: FORMAT,
    version: VERSION,
    event_name: event.name ?? '',
    exported_at: new Date().toISOString(),
    counts: Object.fromEntries(Object.entries(lists).map(([kind, records]) => [kind, records.length])),
  };
  const files = { 'manifest.json': JSON.stringify(manifest), 'event.json': JSON.stringify({ event, lists }) };
  return { manifest, content: await promisify(gzip)(packFiles(files)) };
}

/** Writes the event into a file; a failure leaves an older file as it was. */
export async function writeEventArchive(archived: ArchivedEvent, path: string) {
  const { manifest, content } = await packEventArchive(archived);
  const beside = `${path}.tmp`;
  try {
    await writeFile(beside, content, { flush: true });
    await rename(beside, path);
  } catch (error) {
    await rm(beside, { force: true });
    throw error;
  }
  return { manifest, size: content.length };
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
    const content = await promisify(gunzip)(packed, { maxOutputLength: LARGEST_CONTENT });
    if (!hasFewValues(content)) return null;
    const files = unpackFiles(content);
    const manifest = JSON.parse(files.get('manifest.json') ?? '{}') as Partial<ArchiveManifest>;
    if (manifest.format !== FORMAT || manifest.version !== VERSION) return null;
    const archived: unknown = JSON.parse(files.get('event.json') ?? '');
    return isSoundEvent(archived) ? (archived as ArchivedEvent) : null;
  } catch {
    return null;
  }
}

const [COMMA, BRACKET, BRACE] = Buffer.from(',[{');

/** Of a JSON text, whose values stand each behind one of these letters. */
function hasFewValues(content: Buffer): boolean {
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
export function asNewEvent({ event, lists }: ArchivedEvent, own: OwnSettings, firstPassingToken: number) {
  const tokens = new Map([[event.event_token, own.event_token ?? newToken()]]);
  let passingToken = firstPassingToken;
  for (const kind of ARCHIVED) {
    if (KEPT_KEYS.includes(kind)) continue;
    for (const record of lists[kind] ?? []) {
      tokens.set(keyOf(kind, record), kind === 'passings' ? String(passingToken++) : newToken());
    }
  }
  const put = Object.fromEntries(
    ARCHIVED.map((kind) => [kind, withTokens(lists[kind] ?? [], tokens)]),
  ) as NonNullable<EventChanges['put']>;
  const newest = put.passings?.at(-1)?.passing_token;
  const participants = put.participants?.map((participant) => withMark(participant, newest));
  const devices = withTokens(lists.devices ?? [], tokens);
  return { event: { ...withTokens(event, tokens), ...own }, put: { ...put, participants, devices } };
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
  'cleared_winner',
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
