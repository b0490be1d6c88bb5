import { spawn, type ChildProcess } from 'node:child_process';
import { rmSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';
import { sparePort } from '../../settings/testPorts';
import { signTestToken, USER_POOL } from './testBackend';
import { createTestClient } from './testClient';

/** Starts the built backend in a separate process, which can be killed at any moment. */
export async function startBackendProcess(dataFolder: string) {
  const program = join(import.meta.dirname, '../../dist/programs/backend.js');
  const port = sparePort();
  const failures: unknown[] = [];
  let child: ChildProcess;

  async function start() {
    const env = {
      ...process.env,
      TVK_DATA_DIR: dataFolder,
      TVK_PAGE_BACKEND_PORT: String(port),
      TVK_PAGE_USER_POOL_ISSUER: USER_POOL.issuer,
      TVK_PAGE_USER_POOL_CLIENT_ID: USER_POOL.clientId,
    };
    child = spawn(process.execPath, ['--max-old-space-size=3072', '--max-semi-space-size=16', program], {
      env,
      stdio: ['ignore', 'ignore', 'inherit'],
    });
    while (!(await isListening(port))) {
      if (child.exitCode !== null) throw new Error(`The backend ended with ${child.exitCode}`);
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  }

  /** Simulates a power cut. */
  async function kill() {
    const ended = new Promise((resolve) => child.once('exit', resolve));
    child.kill('SIGKILL');
    await ended;
  }

  await start();
  const client = createTestClient({ port: () => port, ownToken: await signTestToken(), failures });
  return {
    ...client,
    port,
    get pid() {
      return child.pid as number;
    },
    start,
    kill,
    async stop() {
      client.closeAll();
      await kill();
      rmSync(dataFolder, { recursive: true });
    },
  };
}

function isListening(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(port, 'localhost');
    socket.on('error', () => resolve(false));
    socket.on('connect', () => {
      socket.destroy();
      resolve(true);
    });
  });
}
