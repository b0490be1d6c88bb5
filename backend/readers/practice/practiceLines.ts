import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { createInterface } from 'node:readline';
import type { PracticeReader } from './practiceReader';

const LOOPBACK = '127.0.0.1';
const RETRY_MS = 1000;
const STATUS_MS = 2000;
const REPORT_MS = 500;
const REPORT_PATIENCE_MS = 5000;
const LINES_OF_A_REPORT = 2000;

function speakOver(reader: PracticeReader, socket: Socket): void {
  const send = (lines: string[]) => void socket.write(`${lines.join('\n')}\n`);
  socket.setNoDelay();
  send([reader.statusLine]);
  reader.listeners.add(send);
  const signsOfLife = setInterval(() => send([reader.statusLine]), STATUS_MS);
  socket
    .on('error', () => socket.destroy())
    .on('close', () => {
      clearInterval(signsOfLife);
      reader.listeners.delete(send);
    });
  createInterface({ input: socket })
    .on('line', (line) => reader.obeyLine(line))
    .on('error', () => socket.destroy());
}

/** Waits for the backend's call; port 0 takes any free one. `close` cuts the line too. */
export async function serveReader(reader: PracticeReader, port = 0) {
  const sockets = new Set<Socket>();
  const server = createServer((socket) => {
    // What still comes over an older line was sent before it broke.
    for (const older of sockets) older.destroy();
    sockets.add(socket.on('close', () => sockets.delete(socket)));
    speakOver(reader, socket);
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

/** Calls a backend that listens, again and again. Answers how to stop. */
export function callBackend(reader: PracticeReader, port: number): () => void {
  let socket: Socket;
  let retry: NodeJS.Timeout | undefined;
  const callLater = () => void (retry = setTimeout(call, RETRY_MS));
  function call() {
    socket = connect(port, LOOPBACK, () => speakOver(reader, socket));
    socket.on('error', () => socket.destroy()).on('close', callLater);
  }
  call();
  return () => {
    clearTimeout(retry);
    socket.off('close', callLater).destroy();
  };
}

interface CloudBoxOptions {
  cloudUrl: string;
  key: string;
  /** Told after each report what went wrong; null when nothing did. */
  onReported?: (problem: string | null) => void;
}

/** Reports to the cloud as a box does; lines wait until the cloud has taken them. Answers how to stop. */
export function playCloudBox(reader: PracticeReader, { cloudUrl, key, onReported }: CloudBoxOptions) {
  let waiting: string[] = [];
  let isPlaying = true;
  const keep = (lines: string[]) => void (waiting = waiting.concat(lines));
  reader.listeners.add(keep);

  async function report(): Promise<string | null> {
    const lines = waiting.slice(0, LINES_OF_A_REPORT);
    const response = await fetch(`${cloudUrl}/devices/report`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${key}` },
      body: [...lines, reader.statusLine].join('\n'),
      signal: AbortSignal.timeout(REPORT_PATIENCE_MS),
    });
    const answer = await response.text();
    if (!response.ok) return `The cloud refuses: ${answer}`;
    waiting = waiting.slice(lines.length);
    reader.obeyLine(answer);
    return null;
  }

  async function play() {
    while (isPlaying) {
      const problem = await report().catch(() => 'The cloud does not answer.');
      onReported?.(problem);
      await new Promise((resolve) => setTimeout(resolve, REPORT_MS));
    }
  }
  void play();
  return () => {
    isPlaying = false;
    reader.listeners.delete(keep);
  };
}
