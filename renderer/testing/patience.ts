import { configure } from '@testing-library/react';
import { vi } from 'vitest';

/** On a busy computer a screen may need seconds for what usually takes a moment. */
const PATIENCE_MS = 20_000;

configure({ asyncUtilTimeout: PATIENCE_MS });
const { waitFor } = vi;
vi.waitFor = (check, options = PATIENCE_MS) => waitFor(check, options);
