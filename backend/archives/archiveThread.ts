import { parentPort, workerData } from 'node:worker_threads';
import { serveArchiveWork } from './archiveWork';

if (parentPort) serveArchiveWork(parentPort, workerData as string);
