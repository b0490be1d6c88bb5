import { createHash } from 'node:crypto';
import { statSync, unlinkSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const ANSWER_TIMEOUT_MS = 3_000;
const MOST_ATTEMPTS = 10;

let lock: Server | null = null;

/** Lets the next copy run: this process stays as its parent. */
export function releaseInstanceLock(): void {
  lock?.close();
  lock = null;
}

function lockAddress(folder: string): string {
  const name = `tvk-${createHash('sha256').update(folder).digest('hex').slice(0, 16)}`;
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
}

/**
 * Lets one copy run on each folder: the first listens on an address of its own, every later one finds it taken,
 * hands over its arguments there and gets false.
 */
export async function takeInstanceLock(
  folder: string,
  launchArguments: string[],
  onSecondInstance: (launchArguments: string[]) => void,
): Promise<boolean> {
  const address = lockAddress(folder);
  for (let attempt = 0; attempt < MOST_ATTEMPTS; attempt++) {
    if (await listen(address, onSecondInstance)) return true;
    const before = fileIdentity(address);
    if (await handOver(folder, launchArguments)) return false;
    // Nobody answers: the copy that listened there has died without cleaning up.
    if (before && before === fileIdentity(address)) unlinkSync(address);
  }
  throw new Error(`TVK cannot tell whether it already runs: ${address} does not answer.`);
}

function listen(address: string, onSecondInstance: (launchArguments: string[]) => void): Promise<boolean> {
  return new Promise((resolve, reject) => {
    const server = createServer((socket) => {
      let text = '';
      socket.setEncoding('utf8');
      socket.on('error', () => {});
      socket.on('data', (part) => {
        text += part;
        if (!text.endsWith('\n')) return;
        socket.end('taken\n');
        onSecondInstance(JSON.parse(text) as string[]);
      });
    });
    server.on('error', (error: NodeJS.ErrnoException) =>
      error.code === 'EADDRINUSE' ? resolve(false) : reject(error),
    );
    server.listen(address, () => {
      server.unref();
      lock = server;
      // Takes the socket's file away too.
      process.once('exit', releaseInstanceLock);
      resolve(true);
    });
  });
}

/** Gives the arguments to the copy that runs on this folder; false when there is none. */
export function handOver(folder: string, launchArguments: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(lockAddress(folder));
    socket.setTimeout(ANSWER_TIMEOUT_MS, () => socket.destroy());
    // A copy that is too busy to answer still runs.
    let isTaken = false;
    socket.on('connect', () => {
      isTaken = true;
      socket.write(`${JSON.stringify(launchArguments)}\n`);
    });
    socket.on('error', () => {});
    socket.on('data', () => socket.end());
    socket.on('close', () => resolve(isTaken));
  });
}

/** On Windows the address is a pipe: it leaves no file behind, and to ask for one would connect to it. */
function fileIdentity(path: string): string | null {
  if (process.platform === 'win32') return null;
  const stat = statSync(path, { throwIfNoEntry: false });
  return stat ? `${stat.ino} ${stat.ctimeMs}` : null;
}
