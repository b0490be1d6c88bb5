import react from '@vitejs/plugin-react';
import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';

const folders = '{main,backend,cloud,renderer,screens,settings}';

/** An application is several processes: it gets two cores. */
const applicationsAtATime = Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)));

// `*.test.ts` runs in Node, `*.test.tsx` in a small page; `e2e/` starts the real application.
export default defineConfig({
  plugins: [react()],
  // One copy of the package, the same as the programs load in Node: its schemas refuse those of another copy.
  resolve: { alias: [{ find: /^graphql$/, replacement: 'graphql/index.js' }] },
  test: {
    // For a busy computer: what is slow is found by the benchmarks.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    setupFiles: ['renderer/testing/patience.ts'],
    projects: [
      { extends: true, test: { name: 'rules', include: [`${folders}/**/*.test.ts`], environment: 'node' } },
      {
        extends: true,
        test: {
          name: 'page',
          include: [`${folders}/**/*.test.tsx`],
          environment: 'happy-dom',
          setupFiles: ['renderer/testing/pagePatience.ts', 'renderer/testing/noNetwork.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'application',
          include: ['e2e/**/*.test.ts'],
          environment: 'node',
          maxWorkers: applicationsAtATime,
          // Dozens of browsers and servers start here. By hand every failure shows at once.
          retry: process.env.CI ? 1 : 0,
          // After the quick tests.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
