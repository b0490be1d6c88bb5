/*
 * Finds the built screens and serves them to displays on the network. The start tries consecutive
 * ports until one is free, so callers must use the port in the result, not the one they asked for.
 * Each server gets its connection limits before it listens. The remaining functions turn a running
 * server, or its absence, into addresses for the page.
 */
import { existsSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import { networkInterfaces } from 'node:os';
import { join, resolve } from 'node:path';
import { FairSlotPool } from '../../renderer/domain/rules/fairSlotPool';
import { isPortTaken } from '../../settings/portTaken';
import { SCREENS_PORT_COUNT, type SettingsSource } from '../../settings/settings';
import type { ScreensServerInfo } from '../bridge/records';
import { createScreensRequestHandler } from './requestHandler';

export interface RunningScreensServer {
  server: Server;
  port: number;
  host: string;
  rootDir: string;
}

export interface ScreensServerOptions {
  rootDir: string;
  port: number;
  host?: string;
  env?: SettingsSource;
  /** The server continues after an error. */
  onError?: (error: Error) => void;
}

const ALL_INTERFACES = '0.0.0.0';
/** Enough for hundreds of displays. */
const MAX_CONNECTIONS = 1500;
const IDLE_MS = 30_000;

/** Returns the folder that the environment names, or the first place that has a build. */
export function findScreensBuild(env: Record<string, string | undefined>, places: string[]): string {
  const hasIndex = (folder: string) => existsSync(join(folder, 'index.html'));
  if (env.TVK_SCREENS_PATH) {
    const named = resolve(env.TVK_SCREENS_PATH);
    // A folder named in the environment is not silently replaced by another place.
    if (!hasIndex(named)) throw new Error('SCREENS_BUILD_MISSING');
    return named;
  }
  // If no place has a build, the first is returned anyway, so the result may lack an index page.
  // The list may be empty only when the environment names a folder.
  return places.find(hasIndex) ?? places[0]!;
}

export async function startScreensServer({
  rootDir,
  port: firstPort,
  host = ALL_INTERFACES,
  env = {},
  onError = () => {},
}: ScreensServerOptions): Promise<RunningScreensServer> {
  let lastError: unknown;
  // A first port of 3721 and a count of 3 would try 3721, 3722 and 3723.
  for (let port = firstPort; port < firstPort + SCREENS_PORT_COUNT; port++) {
    const server = createServer(createScreensRequestHandler(rootDir, env));
    limitConnections(server);
    try {
      await listenOnce(server, port, host);
      // Attached only after listening succeeded; until then an error rejects the attempt instead.
      server.on('error', onError);
      return { server, port, host, rootDir };
    } catch (error) {
      server.close();
      // Only a taken port justifies the next attempt; any other error ends the search.
      if (!isPortTaken(error)) throw error;
      lastError = error;
    }
  }
  throw lastError;
}

/** Anyone on the race's network can connect, and must not be able to exhaust this process. */
function limitConnections(server: Server): void {
  const shares = new FairSlotPool(MAX_CONNECTIONS);
  // Also disconnects clients that no longer read.
  server.setTimeout(IDLE_MS);
  server.on('connection', (connection) => {
    // The callback lets the pool disconnect this client to free its slot. The release on close
    // covers every way a connection can end, or slots would stay occupied.
    const release = shares.acquire(connection.remoteAddress ?? '', () => connection.destroy());
    connection.once('close', release);
  });
}

function listenOnce(server: Server, port: number, host: string): Promise<void> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, host, () => {
      // Once the server listens, this promise is settled and later errors belong to onError.
      server.off('error', reject);
      resolve();
    });
  });
}

export function listLanUrls(port: number, host: string, interfaces = networkInterfaces()): string[] {
  if (['127.0.0.1', '::1', 'localhost'].includes(host)) return [];
  const isWanted = (address: string) => host === ALL_INTERFACES || host === '::' || address === host;
  return Object.values(interfaces)
    .flatMap((addresses) => addresses ?? [])
    .filter(({ internal, family, address }) => !internal && family === 'IPv4' && isWanted(address))
    .map(({ address }) => `http://${address}:${port}`);
}

export function screensServerInfo(
  running: RunningScreensServer | null,
  defaultPort: number,
): ScreensServerInfo {
  if (!running) {
    return {
      port: defaultPort,
      host: '127.0.0.1',
      running: false,
      localUrl: null,
      lanUrls: [],
      rootDir: null,
    };
  }
  const { port, host, rootDir } = running;
  return {
    port,
    host,
    running: true,
    localUrl: `http://localhost:${port}`,
    lanUrls: listLanUrls(port, host),
    rootDir,
  };
}
