import react from '@vitejs/plugin-react';
import { readFileSync } from 'node:fs';
import { defineConfig, mergeConfig, type Plugin, type UserConfig } from 'vite';

/** The programs that run in Node, and the backend's worker threads. Their packages are not bundled. */
const programs: UserConfig = {
  build: {
    ssr: true,
    target: 'node20',
    outDir: 'dist/programs',
    sourcemap: true,
    rollupOptions: {
      input: {
        main: 'main/main.ts',
        running: 'main/running.ts',
        browser: 'main/shell/findBrowser.ts',
        backend: 'backend/backend.ts',
        readModels: 'backend/readmodels/readModelThread.ts',
        archiveWork: 'backend/archives/archiveThread.ts',
        cloud: 'cloud/cloud.ts',
        reader: 'backend/readers/practice/reader.ts',
        camera: 'cloud/cameras/practice/camera.ts',
      },
      output: { entryFileNames: '[name].js' },
    },
  },
};

/** The script that the window layer runs in its pages. It has no imports. */
const pageScripts: UserConfig = {
  publicDir: false,
  build: {
    target: 'es2022',
    outDir: 'dist/programs',
    emptyOutDir: false,
    lib: {
      entry: 'main/shell/page/pageScripts.ts',
      formats: ['iife'],
      name: 'pageScripts',
      fileName: () => 'pageScripts.js',
    },
  },
};

/** Builds one benchmark as a separate program. */
function benchmark(name: string): UserConfig {
  return {
    build: {
      ssr: true,
      target: 'node20',
      outDir: 'dist/bench',
      emptyOutDir: false,
      rollupOptions: { input: { [name]: `bench/${name}.ts` }, output: { entryFileNames: '[name].js' } },
    },
  };
}

/** In the application's window, the bridge script must run before the page's own code. */
const bridgeScriptFirst: Plugin = {
  name: 'bridge-script-first',
  transformIndexHtml: () => [
    { tag: 'script', attrs: { src: '../programs/pageScripts.js' }, injectTo: 'head-prepend' },
    { tag: 'script', children: 'pageScripts.startMainPage()', injectTo: 'head-prepend' },
  ],
};

const DOCUMENT = '?document=';

/**
 * Puts each generated GraphQL document into a separate module, so that a screen loads only the documents that it uses.
 */
const documentsApart: Plugin = {
  name: 'documents-apart',
  apply: 'build',
  enforce: 'pre',
  resolveId: (id) => (id.includes(DOCUMENT) ? { id, moduleSideEffects: false } : null),
  load(id) {
    const [file = '', name] = id.split(DOCUMENT);
    if (!name) return null;
    const text = readFileSync(file, 'utf8').match(
      new RegExp(`^export const ${name} = (.*) as unknown as `, 'm'),
    )?.[1];
    // Browsers parse JSON faster than JavaScript.
    return `export const ${name} = /* @__PURE__ */ JSON.parse(${JSON.stringify(text)})`;
  },
  transform(code, id) {
    if (!/\/data\/generated\/(variants\/)?graphql\.ts$/.test(id)) return null;
    const names = Array.from(code.matchAll(/^export const (\w+) = /gm), ([, name]) => name);
    const exports = names.map((name) => `export { ${name} } from ${JSON.stringify(id + DOCUMENT + name)};`);
    return { code: exports.join('\n'), map: null, moduleSideEffects: false };
  },
};

/** Builds the page for the desktop window, for a web browser, or for live screens. */
function page(mode: string): UserConfig {
  const root = mode === 'screens' ? 'screens' : 'renderer';
  return {
    root,
    // The desktop page is loaded from a file, so its paths are relative. The URLs of the other pages can have several
    // levels, so their paths are absolute.
    base: mode === 'desktop' ? './' : '/',
    publicDir: false,
    envPrefix: 'TVK_PAGE_',
    plugins: [react(), documentsApart, ...(mode === 'desktop' ? [bridgeScriptFirst] : [])],
    // The packages of the user pool client use Node's name for the global object.
    define: { global: 'globalThis' },
    build: {
      target: 'es2022',
      outDir: `../dist/${mode === 'desktop' ? 'page' : mode}`,
      emptyOutDir: true,
      chunkSizeWarningLimit: 1500,
      rollupOptions: {
        output: {
          // Splits the script of the first screen into several files, which the browser parses in parallel.
          codeSplitting: {
            groups: [
              {
                name: 'react',
                test: /node_modules\/(react|react-dom|scheduler)\//,
                tags: ['$initial'],
                priority: 3,
              },
              {
                name: 'look',
                test: /node_modules\/(@mui|@emotion|stylis)\//,
                tags: ['$initial'],
                priority: 2,
              },
              { name: 'data', test: /node_modules\//, tags: ['$initial'], priority: 1 },
              { name: 'first', tags: ['$initial'] },
            ],
          },
        },
      },
    },
  };
}

function configOf(mode: string): UserConfig {
  if (mode === 'programs') return programs;
  if (mode === 'page-scripts') return pageScripts;
  if (mode === 'bench') return benchmark(process.env.TVK_BENCH ?? '');
  return page(mode);
}

/**
 * On a slow computer, the bundler reports slow plugins. This report would hide the sign-in code in the operator's
 * terminal.
 */
const withoutTimings: UserConfig = { build: { rollupOptions: { checks: { bundlerTimings: false } } } };

export default defineConfig(({ mode }) => mergeConfig(configOf(mode), withoutTimings));
