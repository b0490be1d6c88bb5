import { EventEmitter } from 'node:events';
import { expect, test } from 'vitest';
import { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { WorkThread } from '../threads';
import { ReadModels } from './readModels';

function createFakeThread(respond: (thread: EventEmitter, id: number) => void): WorkThread {
  const thread = new EventEmitter();
  let hasResponded = false;
  const postMessage = ({ id }: { id: number }) => {
    if (!hasResponded) setImmediate(() => respond(thread, id));
    hasResponded = true;
  };
  return Object.assign(thread, { postMessage }) as never;
}

test('starts a new thread for the next query after the thread has crashed', async () => {
  const threads = [
    createFakeThread((thread) => thread.emit('exit', 1)),
    createFakeThread((thread, id) => thread.emit('message', { id, answer: '{}', revision: 1 })),
  ];
  const log = { info: () => undefined, error: () => undefined };
  const readModels = new ReadModels(() => threads.shift()!, new Publisher(), log);
  const query = () => readModels.query({ token: 'E', revision: 1 } as EventStore, 'menuSummary', {});
  const results = await Promise.allSettled([query(), query()]);
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(await query()).toBe('{}');
});
