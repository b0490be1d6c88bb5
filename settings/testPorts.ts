import { readSettings } from './settings';

// Test files run in parallel, so each worker has its own range of ports. The range begins with the ports of the
// backend, the stand-in cloud, the web app and the live screens. The remaining ports are spare. All ranges are below
// the ports that the system assigns.
const FIRST_PORT = 12_000;
const PORTS_PER_WORKER = 50;
/**
 * There are more ranges than test files. Each file has its own worker, and a slow file may still be running when
 * hundreds of others have finished.
 */
const RANGES = 400;
const OFFSETS = { backend: 1, standIn: 2, web: 3, screens: 10, spare: 20 };

// `VITEST_POOL_ID` would not be unique: two files that run at the same time may have the same one.
const { VITEST_WORKER_ID } = process.env;
const worker = VITEST_WORKER_ID ? (Number(VITEST_WORKER_ID) % RANGES) + 1 : 0;
const portAt = (offset: number) => FIRST_PORT + worker * PORTS_PER_WORKER + offset;

/**
 * The environment for every program that a test starts. It is empty for benchmarks, because they use the normal ports.
 */
export const portsEnvironment: Record<string, string> = worker
  ? {
      TVK_PAGE_BACKEND_PORT: String(portAt(OFFSETS.backend)),
      TVK_PAGE_STAND_IN_PORT: String(portAt(OFFSETS.standIn)),
      TVK_PAGE_WEB_PORT: String(portAt(OFFSETS.web)),
      TVK_PAGE_SCREENS_PORT: String(portAt(OFFSETS.screens)),
    }
  : {};

export const settings = readSettings({ ...process.env, ...portsEnvironment });

let sparePortsTaken = 0;

/**
 * Returns a different port on each call, for servers that the test itself starts, such as a reader. A port assigned by
 * the system would not be safe, because another program could get it as soon as it is free.
 */
export function sparePort(): number {
  return portAt(OFFSETS.spare + (sparePortsTaken++ % (PORTS_PER_WORKER - OFFSETS.spare)));
}
