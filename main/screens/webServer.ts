import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { join } from 'node:path';
import type { SettingsSource } from '../../settings/settings';
import { createScreensRequestHandler } from './requestHandler';

/** Only browsers on this computer can connect. */
export async function startWebServer(rootDir: string, port: number, env: SettingsSource): Promise<Server> {
  const serveFile = createScreensRequestHandler(rootDir, env);
  const server = createServer((request, response) => {
    if (existsSync(join(rootDir, 'index.html'))) return serveFile(request, response);
    // The web app is built after the window has opened, so it may not exist yet.
    response.writeHead(503, { 'Content-Type': 'text/plain; charset=utf-8', Refresh: '2' });
    response.end('The web app is being built. This page opens it in a moment.');
  });
  await once(server.listen(port, '127.0.0.1'), 'listening');
  return server;
}
