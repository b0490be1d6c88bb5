/*
 * Builds a benchmark page with Vite, serves the output from a local HTTP server and shows it in a
 * browser driven by Playwright. `serveBenchPage` runs these steps in order and hands back
 * functions to open pages and to shut everything down. The build and the browser launch can also
 * be used on their own.
 */
import react from '@vitejs/plugin-react';
import { readFile } from 'node:fs/promises';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';
import { chromium, type Browser, type Page } from 'playwright-core';
import { build } from 'vite';
import { findBrowser } from '../../main/shell/findBrowser';

const CONTENT_TYPES: Record<string, string> = {
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
};

/** Builds the page in `bench/NAME` with the given environment variables, and returns its folder. */
export async function buildBenchPage(name: string, settings: Record<string, string | number> = {}) {
  const folder = join(process.cwd(), 'dist/bench', name);
  // The settings must be in the environment before the build reads it, and they stay there for
  // later builds in this process. Vite passes only names that begin with `TVK_PAGE_` to the page.
  for (const [key, value] of Object.entries(settings)) process.env[key] = String(value);
  await build({
    configFile: false,
    root: `bench/${name}`,
    base: './',
    logLevel: 'warn',
    plugins: [react()],
    envPrefix: 'TVK_PAGE_',
    define: { global: 'globalThis' },
    build: { outDir: folder, emptyOutDir: true, target: 'es2022', chunkSizeWarningLimit: 4000 },
  });
  return folder;
}

export function launchBrowser(browserArguments: string[] = []): Promise<Browser> {
  return chromium.launch({ executablePath: findBrowser()!, args: browserArguments });
}

/** Each call of `open` shows the page in `bench/NAME` in a new tab of a real browser. */
export async function serveBenchPage(name: string, browserArguments: string[] = []) {
  const folder = await buildBenchPage(name);
  const serve = async (url: string, response: ServerResponse) => {
    const path = url === '/' ? '/index.html' : url;
    // A file that cannot be read becomes null and then a 404, since nothing would handle a
    // rejection of `serve`.
    const content = await readFile(join(folder, path)).catch(() => null);
    response.writeHead(content ? 200 : 404, {
      'content-type': CONTENT_TYPES[extname(path)] ?? 'text/html',
      // The browser gives a precise clock only to isolated pages.
      'cross-origin-opener-policy': 'same-origin',
      'cross-origin-embedder-policy': 'require-corp',
    });
    response.end(content);
  };
  const server = createServer(({ url = '/' }, response) => void serve(url, response));
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const browser = await launchBrowser(browserArguments);

  return {
    async open(): Promise<Page> {
      const page = await browser.newPage({ viewport: { width: 1600, height: 900 } });
      const { port } = server.address() as AddressInfo;
      await page.goto(`http://127.0.0.1:${port}/`, { waitUntil: 'networkidle' });
      return page;
    },
    async close(): Promise<void> {
      // The browser goes first, because the server finishes closing only when its connections have
      // ended.
      await browser.close();
      server.close();
    },
  };
}
