// Opens the application with its page from a development server, so that changes to the page appear immediately.
import { readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { ensureBrowser } from './browser.mjs';
import { build } from './build.mjs';
import { projectRoot, succeeds } from './run.mjs';

/** The browser stores the sign-in and the open tabs separately for each address, so the port should stay the same. */
const PORT = 5173;

/** The parts that are built only once, at startup: the programs and the live screens. */
const PROGRAMS = ['backend', 'cloud', 'docs/help', 'main', 'renderer/domain', 'settings'];
const BUILT_ONCE = [...PROGRAMS, 'renderer/screens', 'screens'];

await build(['programs', 'screens']);
await ensureBrowser();

/** Serves the bridge script. The built page loads this script from a file next to its folder. */
const bridgeScript = {
  name: 'bridge-script',
  configureServer({ middlewares }) {
    middlewares.use('/programs/pageScripts.js', (_request, response) => {
      response.setHeader('Content-Type', 'text/javascript');
      response.end(readFileSync(join(projectRoot, 'dist/programs/pageScripts.js')));
    });
  },
};

// Imported only after the build, because the build installs the packages.
const { createServer } = await import('vite');
const server = await createServer({
  configFile: join(projectRoot, 'vite.config.ts'),
  mode: 'desktop',
  plugins: [bridgeScript],
  cacheDir: join(projectRoot, '.cache/watch'),
  clearScreen: false,
  server: { port: PORT },
});
await server.listen();
// Otherwise, the server would end this process before the application has closed its window.
process.removeAllListeners('SIGTERM');
server.watcher.add(BUILT_ONCE.map((folder) => join(projectRoot, folder)));
server.watcher.on('all', (_change, path) => {
  const file = relative(projectRoot, path).replaceAll('\\', '/');
  if (/\/generated\/|\.test\./.test(file)) return;
  if (file.endsWith('.graphql')) succeeds(process.execPath, ['scripts/build.mjs', 'types']);
  if (BUILT_ONCE.some((folder) => file.startsWith(`${folder}/`))) {
    console.log(`${file} has changed. To use the change, close TVK and run this command again.`);
  }
});

const { origin } = new URL(server.resolvedUrls.local[0]);
// The application stores the data of development runs separately.
process.env.TVK_DEVELOPMENT = 'true';
process.env.TVK_DEVELOPMENT_PAGE_URL = `${origin}/index.html`;
process.env.TVK_PAGE_DEVELOPMENT_ORIGINS = origin;
await import('../dist/programs/main.js');
