import Database from 'better-sqlite3';
import { serialize } from 'node:v8';
import type { MessagePort } from 'node:worker_threads';
import type { ShareEventOptions } from '../../renderer/domain/generated/records';
import { movedByDates } from '../participants/ageGroupAssignment';
import {
  archiveOf,
  asNewEvent,
  packEventArchive,
  readEventArchive,
  unpackEventArchive,
  writeEventArchive,
  type ArchivedEvent,
  type OwnSettings,
  type WholeEvent,
} from '../storage/eventArchive';
import { EventReader, VALUES } from '../storage/eventReader';
import { emptyLists, type EventChanges, type RecordKind, type StoredEvent } from '../storage/records';
import { copyOf, pendingReadersOf } from './eventCopies';

/** Records that are stored in one go. */
const STEP = 250;

/** An event to add, whose records come in steps that can be read one by one. */
export interface PreparedEvent {
  event: StoredEvent;
  counts: { participants: number; passings: number };
  steps: Uint8Array<ArrayBuffer>[];
}

interface NewEventOptions {
  own: OwnSettings;
  firstPassingToken: number;
}

/** All of an event as it stands on the disk at one moment, whatever is stored meanwhile. */
function wholeEvent(databaseFile: string, eventToken: string): WholeEvent {
  const database = new Database(databaseFile, { readonly: true });
  const read = () => {
    const reader = new EventReader(database, eventToken);
    const lists = emptyLists();
    for (const { kind, key, record } of reader.records()) {
      if (kind !== VALUES) lists[kind as RecordKind].set(key, record as never);
    }
    for (const passing of reader.passings()) lists.passings.set(passing.passing_token, passing);
    return { event: reader.event(), ...lists };
  };
  try {
    return database.transaction(read)();
  } finally {
    database.close();
  }
}

function prepared(archived: ArchivedEvent, { own, firstPassingToken }: NewEventOptions): PreparedEvent {
  const { event, put } = asNewEvent(archived, own, firstPassingToken);
  const steps = Object.entries(put).flatMap(([kind, records = []]) =>
    Array.from({ length: Math.ceil(records.length / STEP) }, (_, step) => {
      const changes: EventChanges = { put: { [kind]: records.slice(step * STEP, (step + 1) * STEP) } };
      return new Uint8Array(serialize(changes));
    }),
  );
  const counts = { participants: put.participants?.length ?? 0, passings: put.passings?.length ?? 0 };
  return { event, counts, steps };
}

interface CopyOptions {
  event_token: string;
  name: string;
  options: ShareEventOptions;
}

/** What takes seconds with a large event. Options and answers are plain records. */
const ARCHIVE_WORK = {
  writeFile: (databaseFile: string, options: { event_token: string; name: string; path: string }) =>
    writeEventArchive(archiveOf(wholeEvent(databaseFile, options.event_token), options.name), options.path),

  readFile: async (_databaseFile: string, { path, ...options }: NewEventOptions & { path: string }) => {
    const archived = await readEventArchive(path);
    return archived && prepared(archived, options);
  },

  /** As base64 text. */
  packShared: async (databaseFile: string, { event_token, name, options }: CopyOptions) => {
    const whole = wholeEvent(databaseFile, event_token);
    const { event, lists } = copyOf(whole, name, options);
    const devices = pendingReadersOf(whole);
    return (await packEventArchive({ event, lists: { ...lists, devices } })).content.toString('base64');
  },

  readShared: async (
    _databaseFile: string,
    { archive, ...options }: NewEventOptions & { archive: string },
  ) => {
    const archived = await unpackEventArchive(Buffer.from(archive, 'base64'));
    return archived && prepared(archived, options);
  },

  copy: async (
    databaseFile: string,
    {
      event_token,
      name,
      options,
      settings,
      ...newEvent
    }: NewEventOptions & CopyOptions & { settings: Partial<StoredEvent> },
  ) => {
    const { event: old, lists } = copyOf(wholeEvent(databaseFile, event_token), name, options);
    const event = { ...old, ...settings };
    const people = new Map(lists.participants?.map((person) => [person.participant_token, person]));
    const moved = await movedByDates([...people.values()], lists.ageGroups ?? [], old, event);
    for (const person of moved) people.set(person.participant_token, person);
    return prepared({ event, lists: { ...lists, participants: [...people.values()] } }, newEvent);
  },
};

type Work = typeof ARCHIVE_WORK;
export type WorkName = keyof Work;
export type WorkOptions<Name extends WorkName> = Parameters<Work[Name]>[1];
export type WorkAnswer<Name extends WorkName> = Awaited<ReturnType<Work[Name]>>;

export type WorkReply = { answer: unknown } | { failure: { message: string; code?: string } };

/** Does what it is asked, in a thread that is started for it. */
export function serveArchiveWork(port: MessagePort, databaseFile: string): void {
  port.on('message', ({ name, options }: { name: WorkName; options: never }) => {
    const work = async () => {
      const answer = await ARCHIVE_WORK[name](databaseFile, options);
      const steps = typeof answer === 'object' && answer && 'steps' in answer ? answer.steps : [];
      port.postMessage(
        { answer } satisfies WorkReply,
        steps.map(({ buffer }) => buffer),
      );
    };
    work().catch((error: NodeJS.ErrnoException) => {
      // A copied error has no code, by which the operator is told what to do.
      const failure = { message: error.stack ?? error.message, code: error.code };
      port.postMessage({ failure } satisfies WorkReply);
    });
  });
}
