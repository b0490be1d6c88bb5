import { connect } from 'node:net';
import { addressFor, listenAlone } from '../../scripts/listenAlone.mjs';

const ANSWER_TIMEOUT_MS = 3_000;

let endLock: (() => void) | null = null;

/** Lets the next copy run: this process stays as its parent. */
export function releaseInstanceLock(): void {
  endLock?.();
  endLock = null;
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
  endLock = await listenAlone(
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
  return endLock !== null;
}

/** Gives the arguments to the copy that runs on this folder; false when there is none. */
export function handOver(folder: string, launchArguments: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(addressFor(folder));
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
