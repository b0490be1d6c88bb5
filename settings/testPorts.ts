import { readSettings } from './settings';

// Test files run side by side, so each worker has a range of ports to itself: first the backend, the stand-in for the
// cloud, the web page and the live screens, then spare ones. All lie below those that a system gives out by itself.
const FIRST_PORT = 12_000;
const PORTS_OF_A_WORKER = 50;
/** More than there are test files: each is a worker, and a long one still runs when hundreds have ended. */
const RANGES = 400;
const OFFSETS = { backend: 1, standIn: 2, web: 3, screens: 10, spare: 20 };

// Not the id in the pool: after the tests of another project, two running files can have the same.
const { VITEST_WORKER_ID } = process.env;
const worker = VITEST_WORKER_ID ? (Number(VITEST_WORKER_ID) % RANGES) + 1 : 0;
const portAt = (offset: number) => FIRST_PORT + worker * PORTS_OF_A_WORKER + offset;

/** For every program that a test starts. Empty in a benchmark, which measures the application as an operator has it. */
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
 * A port for a further server of a test, such as a reader: another one at each call. For whatever listens later or again:
 * a port that the system has given out belongs to anybody as soon as it is free.
 */
export function sparePort(): number {
  return portAt(OFFSETS.spare + (sparePortsTaken++ % (PORTS_OF_A_WORKER - OFFSETS.spare)));
}
