// Builds everything that has changed: node scripts/build.mjs [types] [programs] [page] [web] [screens]. With names, it
// builds only those parts.
import { runTool, whenChanged } from './run.mjs';
import { installPackages } from './install.mjs';
import { pathToFileURL } from 'node:url';

const common = [
  'package-lock.json',
  'vite.config.ts',
  'settings',
  'backend/schema',
  'renderer/data/operations',
];
const vite = (mode) => runTool('vite/bin/vite.js', ['build', '--mode', mode, '--logLevel', 'warn']);

/** The build contains the page's settings, so the page must be built again when they change. */
const pageSettings = Object.entries(process.env)
  .filter(([name]) => name.startsWith('TVK_PAGE_'))
  .sort()
  .join();

/**
 * For each part, `inputs` are the paths whose contents are hashed, `result` must exist for the
 * part to count as built, and `work` rebuilds it. A source folder missing from `inputs` would
 * leave an outdated build in place.
 */
const targets = {
  types: {
    inputs: ['codegen.ts', 'package-lock.json', 'backend/schema', 'renderer/data/operations'],
    result: 'renderer/data/generated',
    work: () => runTool('@graphql-codegen/cli/cjs/bin.js', ['--config', 'codegen.ts', '--silent']),
  },
  programs: {
    inputs: [
      ...common,
      'package.json',
      'main',
      'backend',
      'cloud',
      'docs/help',
      'renderer/domain',
      'scripts/listenAlone.mjs',
    ],
    result: 'dist/programs',
    work: () => {
      vite('programs');
      vite('page-scripts');
    },
  },
  page: { inputs: [...common, 'renderer', 'assets'], result: 'dist/page', work: () => vite('desktop') },
  web: { inputs: [...common, 'renderer', 'assets'], result: 'dist/web', work: () => vite('web') },
  screens: {
    inputs: [...common, 'renderer', 'screens', 'assets'],
    result: 'dist/screens',
    work: () => vite('screens'),
  },
};

/**
 * Installs the packages first, because the build tools run from them. The set puts the types
 * before all other parts and removes duplicates, so ["types", "page"] builds each once.
 */
export async function build(names = Object.keys(targets)) {
  await installPackages();
  for (const name of new Set(['types', ...names])) {
    const { inputs, result, work } = targets[name];
    // The settings are part of every target's hash, so changing one rebuilds each requested part.
    await whenChanged({ name, inputs, result, salt: pageSettings }, work);
  }
}

// Builds only when run as a command, not when another script imports `build`.
if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const names = process.argv.slice(2);
  // An empty list would build just the types, so undefined selects the default, which is
  // everything.
  await build(names.length > 0 ? names : undefined);
}
