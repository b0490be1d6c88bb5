import { EventEmitter } from 'node:events';
import { expect, test } from 'vitest';
import { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { WorkThread } from '../threads';
import { ReadModels } from './readModels';

/** Reacts to its first question. */
function threadThat(reacts: (thread: EventEmitter, id: number) => void): WorkThread {
  const thread = new EventEmitter();
  let isAsked = false;
  const postMessage = ({ id }: { id: number }) => {
    if (!isAsked) setImmediate(() => reacts(thread, id));
    isAsked = true;
  };
  return Object.assign(thread, { postMessage }) as never;
}

test('a thread that dies leaves nobody waiting, and the next question starts a new one', async () => {
  const threads = [
    threadThat((thread) => thread.emit('exit', 1)),
    threadThat((thread, id) => thread.emit('message', { id, answer: '{}', revision: 1 })),
  ];
  const log = { info: () => undefined, error: () => undefined };
  const readModels = new ReadModels(() => threads.shift()!, new Publisher(), log);
  const ask = () => readModels.ask({ token: 'E', revision: 1 } as EventStore, 'menuSummary', {});
  const answers = await Promise.allSettled([ask(), ask()]);
  expect(answers.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(await ask()).toBe('{}');
});
