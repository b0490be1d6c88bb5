import { MessageChannel, type MessagePort } from 'node:worker_threads';
import type { StartThread, WorkThread } from '../threads';

/** A worker thread only runs built programs, so tests run its work in this thread. */
export const runInThisThread =
  (serve: (port: MessagePort, databaseFile: string) => void): StartThread =>
  (databaseFile) => {
    const { port1, port2 } = new MessageChannel();
    serve(port2, databaseFile);
    return Object.assign(port1, {
      terminate: () =>
        new Promise<number>((resolve) => {
          port2.once('close', () => resolve(0));
          port1.close();
        }),
    }) as unknown as WorkThread;
  };
