/*
 * Connects a reader object to its peer in three ways: by accepting a TCP connection, by opening
 * one, or by posting batches over HTTP. Both TCP ways share one function that writes what the
 * reader's listeners receive and hands incoming lines back to the reader. The HTTP way queues
 * lines in memory and treats the reply as a command line. The reader outlives its connections, so
 * its readings, clock and started state carry over to the next one.
 */
import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { createInterface } from 'node:readline';
import type { PracticeReader } from './practiceReader';

const LOOPBACK = '127.0.0.1';
const RETRY_MS = 1000;
const STATUS_MS = 2000;
const REPORT_MS = 500;
const REPORT_TIMEOUT_MS = 5000;
const LINES_PER_REPORT = 2000;

function connectReader(reader: PracticeReader, socket: Socket): void {
  const send = (lines: string[]) => void socket.write(`${lines.join('\n')}\n`);
  socket.setNoDelay();
  // When the backend listens, it hangs up on a client whose data does not begin with a status, so
  // this goes out before the listener can send readings.
  send([reader.statusLine]);
  reader.listeners.add(send);
  // The backend drops a connection after about six seconds without data it understands. This keeps
  // an idle reader connected.
  const signsOfLife = setInterval(() => send([reader.statusLine]), STATUS_MS);
  socket
    .on('error', () => socket.destroy())
    .on('close', () => {
      clearInterval(signsOfLife);
      reader.listeners.delete(send);
    });
  createInterface({ input: socket })
    .on('line', (line) => reader.handleLine(line))
    .on('error', () => socket.destroy());
}

/** Waits for the backend to connect. Port 0 selects any free port. */
export async function serveReader(reader: PracticeReader, port = 0) {
  const sockets = new Set<Socket>();
  const server = createServer((socket) => {
    // Data that still arrives over an older connection was sent before that connection broke.
    for (const older of sockets) older.destroy();
    sockets.add(socket.on('close', () => sockets.delete(socket)));
    connectReader(reader, socket);
  });
  await once(server.listen(port, LOOPBACK), 'listening');
  return {
    port: (server.address() as AddressInfo).port,
    async close() {
      for (const socket of sockets) socket.destroy();
      await new Promise((closed) => server.close(closed));
    },
  };
}

/** Reconnects whenever the connection ends. Returns a function that disconnects. */
export function connectToBackend(reader: PracticeReader, port: number): () => void {
  let socket: Socket;
  let retry: NodeJS.Timeout | undefined;
  const callLater = () => void (retry = setTimeout(call, RETRY_MS));
  function call() {
    socket = connect(port, LOOPBACK, () => connectReader(reader, socket));
    // A failed attempt and a lost connection both end in 'close', so this one handler covers both.
    socket.on('error', () => socket.destroy()).on('close', callLater);
  }
  call();
  return () => {
    clearTimeout(retry);
    // The handler goes first, because destroying the socket emits 'close' and would schedule
    // another call.
    socket.off('close', callLater).destroy();
  };
}

interface CloudBoxOptions {
  cloudUrl: string;
  key: string;
  /** Called after each report to the cloud, with the error message or null. */
  onReported?: (problem: string | null) => void;
}

/** Keeps each line until the cloud has accepted it. Returns a function that stops the simulation. */
export function simulateCloudDevice(reader: PracticeReader, { cloudUrl, key, onReported }: CloudBoxOptions) {
  let waiting: string[] = [];
  let isPlaying = true;
  const keep = (lines: string[]) => void (waiting = waiting.concat(lines));
  reader.listeners.add(keep);

  async function report(): Promise<string | null> {
    const lines = waiting.slice(0, LINES_PER_REPORT);
    const response = await fetch(`${cloudUrl}/devices/report`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${key}` },
      body: [...lines, reader.statusLine].join('\n'),
      signal: AbortSignal.timeout(REPORT_TIMEOUT_MS),
    });
    const reply = await response.text();
    if (!response.ok) return `The cloud refuses: ${reply}`;
    // Removes only what was sent, since lines may arrive during the request: with 2500 waiting and
    // 30 new ones, 530 remain. After a failure nothing is removed, and the same lines are sent
    // again.
    waiting = waiting.slice(lines.length);
    reader.handleLine(reply);
    return null;
  }

  async function play() {
    while (isPlaying) {
      const problem = await report().catch(() => 'The cloud does not respond.');
      onReported?.(problem);
      await new Promise((resolve) => setTimeout(resolve, REPORT_MS));
    }
  }
  void play();
  return () => {
    // A report already under way still finishes and calls onReported.
    isPlaying = false;
    reader.listeners.delete(keep);
  };
}
