import { deserialize } from 'node:v8';
import { MOST_PASSINGS, type OwnSettings } from '../storage/eventArchive';
import type { EventChanges } from '../storage/records';
import type { TimingDatabase } from '../storage/timingDatabase';
import type { WorkThread } from '../threads';
import type { PreparedEvent, WorkAnswer, WorkName, WorkOptions, WorkReply } from './archiveWork';

/** Those that end with a new event. */
type AddingWork = 'readFile' | 'readShared' | 'copy';
type Chosen<Name extends AddingWork> = Omit<WorkOptions<Name>, 'own' | 'firstPassingToken'>;

/** Packs, reads and copies whole events in threads of their own: readings must not wait for it. */
export class Archives {
  constructor(
    private readonly start: () => WorkThread,
    private readonly database: () => TimingDatabase,
  ) {}

  async do<Name extends WorkName>(name: Name, options: WorkOptions<Name>): Promise<WorkAnswer<Name>> {
    const thread = this.start();
    try {
      return await new Promise((resolve, reject) => {
        thread.on('message', (reply: WorkReply) => {
          if ('answer' in reply) resolve(reply.answer as WorkAnswer<Name>);
          else reject(Object.assign(new Error(reply.failure.message), { code: reply.failure.code }));
        });
        thread.on('error', reject);
        thread.on('exit', () => reject(new Error('The work on a whole event has stopped.')));
        thread.postMessage({ name, options });
      });
    } finally {
      void thread.terminate();
    }
  }

  /** Stores what was read as a new event, whole or not at all; null when there was none. */
  async add<Name extends AddingWork>(
    name: Name,
    chosen: Chosen<Name>,
    own: OwnSettings,
  ): Promise<Omit<PreparedEvent, 'steps'> | null> {
    const database = this.database();
    const firstPassingToken = database.reservePassingTokens(MOST_PASSINGS);
    const options = { ...chosen, own, firstPassingToken } as unknown as WorkOptions<Name>;
    const prepared: PreparedEvent | null = await this.do(name, options);
    if (!prepared) return null;
    const { steps, ...added } = prepared;
    await database.addEvent(added.event, changesOf(steps));
    return added;
  }
}

function* changesOf(steps: PreparedEvent['steps']): Generator<EventChanges> {
  for (const step of steps) yield deserialize(step) as EventChanges;
}
