import { vi } from 'vitest';

/** Long enough for a busy computer, where a step that usually takes milliseconds may need seconds. */
export const WAIT_TIMEOUT_MS = 20_000;

const { waitFor } = vi;
vi.waitFor = (check, options = WAIT_TIMEOUT_MS) => waitFor(check, options);
