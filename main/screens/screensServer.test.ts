/*
 * Tests the screens server through real sockets on the loopback address. One server runs for the
 * whole file; its root holds an index page and an asset, and a secret file lies beside the root to
 * reveal any request that gets out. A helper sends raw request lines and collects the response
 * until the connection closes. Other tests hold many connections or unread responses open to check
 * the limits, and the last two call the build lookup and the address list directly.
 */
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import type { NetworkInterfaceInfo } from 'node:os';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { sparePort } from '../../settings/testPorts';
import {
  findScreensBuild,
  listLanUrls,
  startScreensServer,
  type RunningScreensServer,
} from './screensServer';

let folder: string;
let running: RunningScreensServer;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'tvk-screens-'));
  const rootDir = join(folder, 'root');
  mkdirSync(join(rootDir, 'assets'), { recursive: true });
  writeFileSync(join(rootDir, 'index.html'), 'index');
  // The upper-case extension tests that the content type lookup ignores case.
  writeFileSync(join(rootDir, 'assets', 'LOGO.PNG'), 'logo');
  writeFileSync(join(folder, 'secret.txt'), 'secret');
  running = await startScreensServer({ rootDir, port: sparePort(), host: '127.0.0.1' });
});
afterAll(() => {
  running.server.close();
  rmSync(folder, { recursive: true });
});

/** A browser or `fetch` would normalize the target. */
function request(target: string, method = 'GET'): Promise<{ status: number; head: string; body: string }> {
  return new Promise((resolve, reject) => {
    const socket = connect(running.port, running.host);
    let text = '';
    socket.on('data', (part) => (text += part));
    socket.on('error', reject);
    socket.on('close', () => {
      const [head = '', body = ''] = text.split('\r\n\r\n');
      resolve({ status: Number(head.split(' ')[1]), head, body });
    });
    // 'Connection: close' makes the server end the socket after one response, so the close event
    // marks a complete answer.
    socket.write(`${method} ${target} HTTP/1.1\r\nHost: x\r\nConnection: close\r\n\r\n`);
  });
}

describe('the screens server', () => {
  // '/../secret.txt' gives 404, not 403, because URL parsing removes the '..' and the file is then
  // sought inside the root. In '..%2f' the slash appears only after decoding, so the path does
  // leave the root. '//' names an empty host and cannot be parsed. Of a full URL, only the path
  // counts, here '/'.
  it.each([
    ['/', 200],
    ['/event-token/screen/arrivals?x=1', 200],
    ['/assets', 200],
    ['/assets/LOGO.PNG', 200],
    ['/missing.js', 404],
    ['/../secret.txt', 404],
    ['/..%2fsecret.txt', 403],
    ['/%2e%2e%2f%2e%2e%2fetc%2fpasswd', 403],
    ['/%zz', 400],
    ['//', 400],
    ['/%00.js', 400],
    ['http://other.example/', 200],
  ])('responds to %s with status %i', async (target, status) => {
    const answer = await request(target);
    expect(answer.status).toBe(status);
    expect(answer.body).not.toContain('secret');
    // Shows that the server still works after the unusual target.
    expect((await request('/')).status).toBe(200);
  });

  it('serves the index page for every route, and other files with their content type', async () => {
    const route = await request('/event-token/screen/arrivals');
    expect(route.body).toContain('index');
    expect(route.head).toContain('Content-Type: text/html; charset=utf-8');
    expect(route.head).toContain('Cache-Control: no-cache');
    expect((await request('/assets/LOGO.PNG')).head).toContain('Content-Type: image/png');
  });

  // Only Linux shows which files a process has open.
  it.runIf(process.platform === 'linux')(
    'opens only one file at a time for a client that never reads its responses',
    async () => {
      const large = join(running.rootDir, 'assets', 'large.js');
      // Far more than the socket buffers hold, so the file stays open as long as the client does
      // not read.
      writeFileSync(large, 'x'.repeat(20_000_000));
      // The server runs in the test's own process, so its open files appear among this process's
      // descriptors.
      const filesOpen = () =>
        readdirSync('/proc/self/fd').filter((fd) => {
          // A descriptor from the listing may be closed by the time its link is read.
          try {
            return readlinkSync(`/proc/self/fd/${fd}`) === large;
          } catch {
            return false;
          }
        }).length;
      const send = (times: number) => {
        const socket = connect(running.port, running.host).on('error', () => {});
        socket.pause();
        socket.write('GET /assets/large.js HTTP/1.1\r\nHost: x\r\n\r\n'.repeat(times));
        return socket;
      };
      // Stays below the limit of 20 waiting requests, so this connection survives with one
      // response stuck and the others queued.
      const patient = send(15);
      await vi.waitFor(() => expect(filesOpen()).toBe(1));
      // Far above the limit, so the server destroys this connection. The client must read again to
      // notice the close.
      const greedy = send(1000);
      await once(greedy.resume(), 'close');
      // The one file left open belongs to the patient client.
      expect(filesOpen()).toBe(1);
      patient.destroy();
      await vi.waitFor(() => expect(filesOpen()).toBe(0));
    },
  );

  it('accepts a display even if another client has taken all connections', async () => {
    // As many connections as the server allows in total, so the next request succeeds only if one
    // of these gives way.
    const idle = Array.from({ length: 1500 }, () => connect(running.port, running.host));
    for (const socket of idle) socket.on('error', () => {});
    await Promise.all(idle.map((socket) => once(socket, 'connect')));
    expect((await request('/')).status).toBe(200);
    for (const socket of idle) socket.destroy();
  });

  it('accepts only GET and HEAD requests', async () => {
    expect(await request('/', 'HEAD')).toMatchObject({ status: 200, body: '' });
    expect((await request('/', 'POST')).status).toBe(405);
  });
});

it('uses the build folder that the environment names', () => {
  const root = join(folder, 'root');
  expect(findScreensBuild({}, ['/nowhere', root])).toBe(root);
  expect(findScreensBuild({ TVK_SCREENS_PATH: root }, [])).toBe(root);
  // This folder exists but holds no index page itself. The lookup must fail and not fall back to
  // the valid place in the list.
  expect(() => findScreensBuild({ TVK_SCREENS_PATH: folder }, [root])).toThrow('SCREENS_BUILD_MISSING');
});

it('lists the LAN addresses in the order of the network interfaces', () => {
  const address = (address: string, family = 'IPv4', internal = false) =>
    ({ address, family, internal }) as NetworkInterfaceInfo;
  // Of these four addresses, the internal one and the IPv6 one drop out, and wired stays ahead of
  // wireless.
  const interfaces = {
    lo: [address('127.0.0.1', 'IPv4', true)],
    wired: [address('fe80::1', 'IPv6'), address('192.168.1.5')],
    wireless: [address('10.0.0.7')],
  };
  expect(listLanUrls(3721, '0.0.0.0', interfaces)).toEqual([
    'http://192.168.1.5:3721',
    'http://10.0.0.7:3721',
  ]);
  // A server bound to one address is reachable only there, and one bound to loopback has no LAN
  // address.
  expect(listLanUrls(3721, '10.0.0.7', interfaces)).toEqual(['http://10.0.0.7:3721']);
  expect(listLanUrls(3721, '127.0.0.1', interfaces)).toEqual([]);
});
