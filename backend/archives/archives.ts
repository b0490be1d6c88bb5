import { deserialize } from 'node:v8';
import { MAX_PASSINGS } from '../storage/eventArchive';
import type { OwnSettings } from '../storage/newEvent';
import type { EventChanges } from '../storage/records';
import type { TimingDatabase } from '../storage/timingDatabase';
import type { WorkThread } from '../threads';
import type {
  AddedEvent,
  AddingName,
  PackingAnswer,
  PackingName,
  WorkOptions,
  WorkReply,
} from './archiveWork';

type Chosen<Name extends AddingName> = Omit<WorkOptions<Name>, 'own' | 'firstPassingToken'>;

/** Returns null at the end. */
type NextResult = () => Promise<unknown>;

/** Uses separate threads, so that readings can be stored in the meantime. */
export class Archives {
  constructor(
    private readonly start: () => WorkThread,
    private readonly database: () => TimingDatabase,
  ) {}

  do<Name extends PackingName>(name: Name, options: WorkOptions<Name>): Promise<PackingAnswer<Name>> {
    return this.#work(name, options, (next) => next() as Promise<PackingAnswer<Name>>);
  }

  /** Stores the result as a new event, completely or not at all. Returns null if there was no event to read. */
  async add<Name extends AddingName>(
    name: Name,
    chosen: Chosen<Name>,
    own: OwnSettings,
  ): Promise<AddedEvent | null> {
    const database = this.database();
    const firstPassingToken = database.reservePassingTokens(MAX_PASSINGS);
    return this.#work(name, { ...chosen, own, firstPassingToken }, async (next) => {
      const added = (await next()) as AddedEvent | null;
      if (added) await database.addEvent(added.event, changesFrom(next));
      return added;
    });
  }

  async #work<Answer>(
    name: string,
    options: object,
    use: (next: NextResult) => Promise<Answer>,
  ): Promise<Answer> {
    const thread = this.start();
    try {
      return await use(resultsOf(thread, { name, options }));
    } finally {
      void thread.terminate();
    }
  }
}

function resultsOf(thread: WorkThread, request: object): NextResult {
  let settle: { resolve: (answer: unknown) => void; reject: (reason: Error) => void };
  let ended: Error | undefined;
  const end = (error: Error) => {
    ended = error;
    settle.reject(error);
  };
  thread.on('message', (reply: WorkReply) => {
    if ('answer' in reply) settle.resolve(reply.answer);
    else settle.reject(Object.assign(new Error(reply.failure.message), { code: reply.failure.code }));
  });
  thread.on('error', end);
  thread.on('exit', () => end(new Error('The work on a whole event has stopped.')));
  return () =>
    new Promise((resolve, reject) => {
      settle = { resolve, reject };
      if (ended) reject(ended);
      else thread.postMessage(request);
    });
}

async function* changesFrom(next: NextResult): AsyncGenerator<EventChanges> {
  for (let step = await next(); step; step = await next())
    yield deserialize(step as Uint8Array) as EventChanges;
}
