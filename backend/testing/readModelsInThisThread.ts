import { MessageChannel } from 'node:worker_threads';
import type { ReadModelThread } from '../readmodels/readModels';
import { serveReadModels } from '../readmodels/readModelService';

/** The read models as the application runs them, but for the second thread, which only runs built programs. */
export function readModelsInThisThread(databaseFile: string): ReadModelThread {
  const { port1, port2 } = new MessageChannel();
  serveReadModels(port2, databaseFile);
  return Object.assign(port1, {
    terminate: () =>
      new Promise<number>((resolve) => {
        port2.once('close', () => resolve(0));
        port1.close();
      }),
  }) as unknown as ReadModelThread;
}
