// Makes sure that only one process at a time does a task. That process listens on a local address, which the system
// frees when the process ends for any reason. Uses only Node's own modules, because it runs before anything is
// installed.
import { createHash } from 'node:crypto';
import { statSync, unlinkSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

const MAX_ATTEMPTS = 10;

/** @param {string} subject what only one process may use at a time */
export function addressFor(subject) {
  const name = `tvk-${createHash('sha256').update(subject).digest('hex').slice(0, 16)}`;
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), `${name}.sock`);
}

/**
 * Returns a function that stops listening, or null when another process already listens there.
 * @param {string} address
 * @param {(caller: import('node:net').Socket) => void} onCall
 * @param {() => Promise<boolean>} callOther connects to the other process, and returns whether it responds
 * @returns {Promise<(() => void) | null>}
 */
export async function listenAlone(address, onCall, callOther) {
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    const end = await listen(address, onCall);
    if (end) return end;
    const before = fileIdentity(address);
    if (await callOther()) return null;
    // If nobody responds, the process that listened there has died without cleaning up.
    if (before && before === fileIdentity(address)) unlinkSync(address);
  }
  throw new Error(`TVK cannot determine whether it is already running, because ${address} does not respond.`);
}

/** @returns {Promise<(() => void) | null>} */
function listen(address, onCall) {
  return new Promise((resolve, reject) => {
    const server = createServer(onCall);
    const end = () => {
      process.off('exit', end);
      server.close();
    };
    server.on('error', (error) => (error.code === 'EADDRINUSE' ? resolve(null) : reject(error)));
    server.listen(address, () => {
      server.unref();
      // Closing the server also deletes the socket's file.
      process.once('exit', end);
      resolve(end);
    });
  });
}

/**
 * On Windows, the address is a pipe. A pipe leaves no file behind, and checking for a file would connect to the pipe.
 */
function fileIdentity(path) {
  if (process.platform === 'win32') return null;
  const stat = statSync(path, { throwIfNoEntry: false });
  return stat ? `${stat.ino} ${stat.ctimeMs}` : null;
}
