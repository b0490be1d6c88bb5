import { parentPort, workerData } from 'node:worker_threads';
import { serveReadModels } from './readModelService';

if (parentPort) serveReadModels(parentPort, workerData as string);
