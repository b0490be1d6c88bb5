import react from '@vitejs/plugin-react';
import { readFileSync } from 'node:fs';
import { defineConfig, mergeConfig, type Plugin, type UserConfig } from 'vite';

/** The programs that run in Node, and the backend's further threads; their packages stay outside the bundles. */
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

/** What the window layer runs in its pages: one script without imports. */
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

/** One benchmark, as a program of its own. */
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

/** In the application's window the bridge script runs before any code of the page. */
const bridgeScriptFirst: Plugin = {
  name: 'bridge-script-first',
  transformIndexHtml: () => [
    { tag: 'script', attrs: { src: '../programs/pageScripts.js' }, injectTo: 'head-prepend' },
    { tag: 'script', children: 'pageScripts.startMainPage()', injectTo: 'head-prepend' },
  ],
};

const DOCUMENT = '?document=';

/** The generated GraphQL documents, each as a module of its own: a screen brings only those that it asks with. */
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
    // The browser reads JSON faster than code.
    return `export const ${name} = /* @__PURE__ */ JSON.parse(${JSON.stringify(text)})`;
  },
  transform(code, id) {
    if (!/\/data\/generated\/(variants\/)?graphql\.ts$/.test(id)) return null;
    const names = Array.from(code.matchAll(/^export const (\w+) = /gm), ([, name]) => name);
    const exports = names.map((name) => `export { ${name} } from ${JSON.stringify(id + DOCUMENT + name)};`);
    return { code: exports.join('\n'), map: null, moduleSideEffects: false };
  },
};

/** The page: for the window of the desktop application, for a web browser, or as the live-screen page. */
function page(mode: string): UserConfig {
  const root = mode === 'screens' ? 'screens' : 'renderer';
  return {
    root,
    // Only the desktop page is a file; the others have addresses of several levels.
    base: mode === 'desktop' ? './' : '/',
    publicDir: false,
    envPrefix: 'TVK_PAGE_',
    plugins: [react(), documentsApart, ...(mode === 'desktop' ? [bridgeScriptFirst] : [])],
    // The user-pool client's packages name it as Node does.
    define: { global: 'globalThis' },
    build: {
      target: 'es2022',
      outDir: `../dist/${mode === 'desktop' ? 'page' : mode}`,
      emptyOutDir: true,
      chunkSizeWarningLimit: 1500,
      rollupOptions: {
        output: {
          // The first screen's script in parts that the browser reads side by side, each in a thread of its own.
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

/** On a slow computer, the bundler's report on slow plugins would hide the sign-in code in the operator's terminal. */
const withoutTimings: UserConfig = { build: { rollupOptions: { checks: { bundlerTimings: false } } } };

export default defineConfig(({ mode }) => mergeConfig(configOf(mode), withoutTimings));
