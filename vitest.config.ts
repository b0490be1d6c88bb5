import react from '@vitejs/plugin-react';
import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

const folders = '{main,backend,cloud,renderer,screens,settings}';

/** Each application runs several processes, so it needs two cores. */
const applicationsAtATime = Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)));

// `*.test.ts` runs in Node, and `*.test.tsx` in a simulated page. `e2e/` starts the real application.
export default defineConfig({
  plugins: [react()],
  // Makes tests load the same copy of the package as the programs do. Its schemas reject objects from another copy.
  resolve: { alias: [{ find: /^graphql$/, replacement: 'graphql/index.js' }] },
  test: {
    // The timeout is long, because the computer may be busy. Benchmarks find slow code.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    setupFiles: ['renderer/testing/waitTimeout.ts'],
    projects: [
      { extends: true, test: { name: 'rules', include: [`${folders}/**/*.test.ts`], environment: 'node' } },
      {
        extends: true,
        test: {
          name: 'page',
          include: [`${folders}/**/*.test.tsx`],
          environment: 'happy-dom',
          setupFiles: ['renderer/testing/pageWaitTimeout.ts', 'renderer/testing/noNetwork.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'application',
          include: ['e2e/**/*.test.ts'],
          environment: 'node',
          maxWorkers: applicationsAtATime,
          // These tests start dozens of browsers and servers, so CI may retry a failed test once. Local runs show every
          // failure at once.
          retry: process.env.CI ? 1 : 0,
          // These tests run after the quick tests.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
