import Database from 'better-sqlite3';
import { serialize } from 'node:v8';
import type { MessagePort } from 'node:worker_threads';
import type { ShareEventOptions } from '../../renderer/domain/generated/records';
import { participantsWithNewAgeGroup } from '../participants/ageGroupAssignment';
import {
  archiveOf,
  inPieces,
  packEventArchive,
  readEventArchive,
  unpackEventArchive,
  writeEventArchive,
  type ArchivedEvent,
  type WholeEvent,
} from '../storage/eventArchive';
import { EventReader, VALUES } from '../storage/eventReader';
import { asNewEvent, type OwnSettings } from '../storage/newEvent';
import {
  emptyLists,
  type EventChanges,
  type RecordKind,
  type StoredEvent,
  type StoredParticipant,
} from '../storage/records';
import { copyOfEvent, pendingReadersOf } from './eventCopies';

/** The number of records per step. */
const STEP = 250;

/** First the settings, then the records in batches of serialized `EventChanges`. */
type NewEventParts = AsyncGenerator<AddedEvent | Uint8Array<ArrayBuffer>, void>;

export interface AddedEvent {
  event: StoredEvent;
  counts: { participants: number; passings: number };
}

interface NewEventOptions {
  own: OwnSettings;
  firstPassingToken: number;
}

/** Runs a task on a snapshot of a whole event. */
async function withWholeEvent<Answer>(
  databaseFile: string,
  eventToken: string,
  work: (whole: WholeEvent) => Answer | Promise<Answer>,
): Promise<Answer> {
  const database = new Database(databaseFile, { readonly: true });
  try {
    database.exec('BEGIN');
    const reader = new EventReader(database, eventToken);
    const { passings: _passings, ...lists } = emptyLists();
    for (const { kind, key, record } of reader.records()) {
      if (kind !== VALUES) lists[kind as keyof typeof lists].set(key, record as never);
    }
    const passings = { tokens: reader.passingTokens(), inPieces: () => inPieces(reader.passings()) };
    return await work({ event: reader.event(), ...lists, passings });
  } finally {
    database.close();
  }
}

async function* newEventOf(archived: ArchivedEvent, options: NewEventOptions): NewEventParts {
  const { event, put, passings } = asNewEvent(archived, options.own, options.firstPassingToken);
  const counts = { participants: put.participants.length, passings: archived.passings.tokens.length };
  yield { event, counts };
  for (const [kind, records] of Object.entries(put)) yield* stepsOf(kind as RecordKind, records);
  for await (const piece of passings()) yield* stepsOf('passings', piece);
}

function* stepsOf(kind: RecordKind, records: readonly unknown[]) {
  for (let from = 0; from < records.length; from += STEP) {
    const changes = { put: { [kind]: records.slice(from, from + STEP) } } as EventChanges;
    yield new Uint8Array(serialize(changes));
  }
}

interface CopyOptions {
  event_token: string;
  name: string;
  options: ShareEventOptions;
}

/** Tasks that produce an archive. Their options and results are plain records that can be sent between threads. */
const PACKING = {
  async *writeFile(databaseFile: string, options: { event_token: string; name: string; path: string }) {
    yield await withWholeEvent(databaseFile, options.event_token, (whole) =>
      writeEventArchive(archiveOf(whole, options.name), options.path),
    );
  },

  /** Returns base64 text. */
  async *packShared(databaseFile: string, { event_token, name, options }: CopyOptions) {
    yield await withWholeEvent(databaseFile, event_token, async (whole) => {
      const copy = copyOfEvent(whole, name, options);
      const lists = { ...copy.lists, devices: pendingReadersOf(whole) };
      return (await packEventArchive({ ...copy, lists })).toString('base64');
    });
  },
};

/** Tasks that produce a new event, or nothing if there is no event to read. */
const ADDING = {
  async *readFile(
    _databaseFile: string,
    { path, ...options }: NewEventOptions & { path: string },
  ): NewEventParts {
    const archived = await readEventArchive(path);
    if (archived) yield* newEventOf(archived, options);
  },

  async *readShared(
    _databaseFile: string,
    { archive, ...options }: NewEventOptions & { archive: string },
  ): NewEventParts {
    const archived = await unpackEventArchive(Buffer.from(archive, 'base64'));
    if (archived) yield* newEventOf(archived, options);
  },

  /** Copies an event to another date, without its passings and individual start times. */
  async *copy(
    databaseFile: string,
    {
      event_token,
      name,
      options,
      settings,
      ...newEvent
    }: NewEventOptions & CopyOptions & { settings: Partial<StoredEvent> },
  ): NewEventParts {
    const scope = { ...options, include_passings: false };
    const copy = await withWholeEvent(databaseFile, event_token, (whole) => copyOfEvent(whole, name, scope));
    const event = { ...copy.event, ...settings };
    const people = new Map<string, StoredParticipant>(
      copy.lists.participants?.map((person) => [
        person.participant_token,
        { ...person, individual_start_time: null },
      ]),
    );
    const moved = await participantsWithNewAgeGroup(
      [...people.values()],
      copy.lists.ageGroups ?? [],
      copy.event,
      event,
    );
    for (const person of moved) people.set(person.participant_token, person);
    const lists = { ...copy.lists, participants: [...people.values()] };
    yield* newEventOf({ ...copy, event, lists }, newEvent);
  },
};

const ARCHIVE_WORK = { ...PACKING, ...ADDING };

export type PackingName = keyof typeof PACKING;
export type AddingName = keyof typeof ADDING;
type WorkName = PackingName | AddingName;
export type WorkOptions<Name extends WorkName> = Parameters<(typeof ARCHIVE_WORK)[Name]>[1];
export type PackingAnswer<Name extends PackingName> =
  ReturnType<(typeof PACKING)[Name]> extends AsyncGenerator<infer Answer> ? Answer : never;

/** `answer` is null when there are no more results. */
export type WorkReply = { answer: unknown } | { failure: { message: string; code?: string } };

/** Runs the task that the first message requests. Each message is answered with the next result. */
export function serveArchiveWork(port: MessagePort, databaseFile: string): void {
  let answers: AsyncGenerator | undefined;
  port.on('message', ({ name, options }: { name: WorkName; options: never }) => {
    const reply = async () => {
      answers ??= ARCHIVE_WORK[name](databaseFile, options);
      const { value: answer = null } = (await answers.next()) as { value?: unknown };
      const bytes = answer instanceof Uint8Array ? [answer.buffer as ArrayBuffer] : [];
      port.postMessage({ answer } satisfies WorkReply, bytes);
    };
    reply().catch((error: NodeJS.ErrnoException) => {
      // An error loses its code when it is copied between threads, but the message to the operator depends on the code.
      const failure = { message: error.stack ?? error.message, code: error.code };
      port.postMessage({ failure } satisfies WorkReply);
    });
  });
}
