import type { Worker } from 'node:worker_threads';

/** A `Worker`, or in tests a port to the same work in this thread. */
export type WorkThread = Pick<Worker, 'postMessage' | 'on' | 'terminate'>;

/** Starts one that works with a database. */
export type StartThread = (databaseFile: string) => WorkThread;
