import { connect } from 'node:net';
import { addressFor, listenAlone } from '../../scripts/listenAlone.mjs';

const RESPONSE_TIMEOUT_MS = 3_000;

let releaseLock: (() => void) | null = null;

/** Allows the next copy to run while this process stays alive as its parent. */
export function releaseInstanceLock(): void {
  releaseLock?.();
  releaseLock = null;
}

/**
 * Allows only one copy per folder. The first copy listens on an address that is derived from the folder. Later copies
 * pass their arguments there and get false.
 */
export async function takeInstanceLock(
  folder: string,
  launchArguments: string[],
  onSecondInstance: (launchArguments: string[]) => void,
): Promise<boolean> {
  releaseLock = await listenAlone(
    addressFor(folder),
    (socket) => {
      let text = '';
      socket.setEncoding('utf8');
      socket.on('error', () => {});
      socket.on('data', (part) => {
        text += part;
        if (!text.endsWith('\n')) return;
        socket.end('taken\n');
        onSecondInstance(JSON.parse(text) as string[]);
      });
    },
    () => handOver(folder, launchArguments),
  );
  return releaseLock !== null;
}

/** Returns false if no copy is running on this folder. */
export function handOver(folder: string, launchArguments: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(addressFor(folder));
    socket.setTimeout(RESPONSE_TIMEOUT_MS, () => socket.destroy());
    // A copy that is too busy to respond is still running.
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
