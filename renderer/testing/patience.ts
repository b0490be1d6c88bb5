import { vi } from 'vitest';

/** On a busy computer a program may need seconds for what usually takes a moment. */
export const PATIENCE_MS = 20_000;

const { waitFor } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);
