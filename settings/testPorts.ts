import { readSettings } from './settings';

// Test files run in parallel, so each worker has its own range of ports: first the backend, the stand-in cloud, the web
// app and the live screens, then spare ones. All of them are below the ports that the system assigns.
const FIRST_PORT = 12_000;
const PORTS_PER_WORKER = 50;
/**
 * Larger than the number of test files. Each file has its own worker, and a long one may still run when hundreds have
 * finished.
 */
const RANGES = 400;
const OFFSETS = { backend: 1, standIn: 2, web: 3, screens: 10, spare: 20 };

// The id in the pool is not unique: two files that run at the same time may have the same one.
const { VITEST_WORKER_ID } = process.env;
const worker = VITEST_WORKER_ID ? (Number(VITEST_WORKER_ID) % RANGES) + 1 : 0;
const portAt = (offset: number) => FIRST_PORT + worker * PORTS_PER_WORKER + offset;

/** The environment for every program that a test starts. Benchmarks use the normal ports, so for them it is empty. */
export const portsEnvironment: Record<string, string> = worker
  ? {
      TVK_PAGE_BACKEND_PORT: String(portAt(OFFSETS.backend)),
      TVK_PAGE_STAND_IN_PORT: String(portAt(OFFSETS.standIn)),
      TVK_PAGE_WEB_PORT: String(portAt(OFFSETS.web)),
      TVK_PAGE_SCREENS_PORT: String(portAt(OFFSETS.screens)),
    }
  : {};

/** The settings of the application that this worker starts. */
export const settings = readSettings({ ...process.env, ...portsEnvironment });

let sparePortsTaken = 0;

/**
 * Returns a different port on each call, for servers that the test itself starts, such as a reader. A port assigned by
 * the system would not be safe: once it is free, any program may get it.
 */
export function sparePort(): number {
  return portAt(OFFSETS.spare + (sparePortsTaken++ % (PORTS_PER_WORKER - OFFSETS.spare)));
}
