import type { Worker } from 'node:worker_threads';

/** A `Worker`. In tests, a message port to the same code in this thread. */
export type WorkThread = Pick<Worker, 'postMessage' | 'on' | 'terminate'>;

export type StartThread = (databaseFile: string) => WorkThread;
