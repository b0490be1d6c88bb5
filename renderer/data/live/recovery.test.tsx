// @vitest-environment-options { "url": "http://localhost:5173/" }
import { cleanup, render } from '@testing-library/react';
import { execFileSync } from 'node:child_process';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { TimingDatabase } from '../../../backend/storage/timingDatabase';
import { startBackendProcess } from '../../../backend/testing/backendProcess';
import { createTestProfile, signTestToken, TEST_ACCOUNT } from '../../../backend/testing/testBackend';

// The page signs in with a token made by the test, so no login takes place.
vi.mock('../session/authSession', () => ({ getIdToken: () => signTestToken() }));
// This and the next mock give fixed answers, so the results do not depend on the network of the
// computer.
vi.mock('../useConnectivity', () => ({ useConnectivity: () => 'offline' }));
vi.mock('../cloudOnline', () => ({ useCloudOnline: () => false }));

// Each test starts a backend process, and expectInStep alone may wait 20 seconds for a page, so
// the limits have to be generous.
vi.setConfig({ testTimeout: 40_000, hookTimeout: 30_000 });
// The test runs the built backend.
beforeAll(() => void execFileSync(process.execPath, ['scripts/build.mjs', 'programs']), 60_000);

let backend: Awaited<ReturnType<typeof startRace>>;
let network: Awaited<ReturnType<typeof startNetwork>>;
beforeEach(async () => {
  vi.stubEnv('TVK_PAGE_DEVELOPMENT_ORIGINS', location.origin);
  backend = await startRace();
  // The proxy needs the port of the running backend, so it starts second. The page is still told
  // the backend's own port; the stubbed WebSocket below leads its socket connections through the
  // proxy.
  network = await startNetwork(backend.port);
  vi.stubEnv('TVK_PAGE_BACKEND_PORT', String(backend.port));
  vi.stubGlobal('WebSocket', network.Socket);
});
afterEach(async () => {
  // Unmounts the pages first, while the stubs and the backend they use are still there.
  cleanup();
  vi.useRealTimers();
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  network.stop();
  await backend.stop();
});

async function startRace() {
  const dataFolder = await createTestProfile();
  const database = new TimingDatabase(dataFolder);
  const event = { event_token: 'E', company_api_token: TEST_ACCOUNT.company_api_token, name: 'Test' };
  const legs = [
    { checkpoint_token: 'S', checkpoint_type: 'START', lap_id: 0 },
    { checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999 },
  ];
  // The finish has the one reader. The 5000 participants leave a separate bib for each reading of
  // the largest test, which goes up to bib 4012.
  database.createEvent(event, {
    put: {
      races: [
        {
          race_token: 'R',
          timing_format: 'CLASSICAL',
          process_passings: true,
          start_timestamp: '2025-06-01T10:00:00.000',
          checkpoints: legs,
        },
      ],
      checkpoints: legs.map(({ checkpoint_token }) => ({ checkpoint_token, process_passings: true })),
      devices: [{ device_token: 'READER', process_passings: true, checkpoints: ['F'] }],
      participants: Array.from({ length: 5000 }, (_, index) => ({
        participant_token: `P${index + 1}`,
        bib: String(index + 1),
        race_token: 'R',
      })),
    },
  });
  // Closed before the backend process starts on the same folder, so that two processes do not hold
  // the database at once.
  database.close();
  return startBackendProcess(dataFolder);
}

/** A proxy that can break or freeze the connections between the pages and the backend. */
async function startNetwork(backendPort: number) {
  const connections = new Set<{ page: Socket; upstream: Socket }>();
  // Counts the bytes sent by the backend over all connections together. Infinity means no cut is
  // planned.
  let bytesUntilCut = Infinity;
  const server = createServer((page) => {
    const upstream = connect(backendPort);
    const connection = { page, upstream };
    connections.add(connection);
    page.pipe(upstream).pipe(page);
    upstream.on('data', ({ length }) => {
      bytesUntilCut -= length;
      if (bytesUntilCut > 0) return;
      // Reset before the cut, so that one connection breaks and the page's next connection gets
      // through.
      bytesUntilCut = Infinity;
      page.destroy();
    });
    // Runs for either socket and often more than once. Deleting and destroying again has no
    // effect.
    const end = () => {
      connections.delete(connection);
      page.destroy();
      upstream.destroy();
    };
    // Without a listener, an error event on a socket would be thrown and end the test run.
    for (const socket of [page, upstream]) socket.on('error', end).on('close', end);
  });
  // Port 0 lets the system choose a free port, which is read from the address afterwards.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const { port } = server.address() as AddressInfo;

  return {
    /** Connects as a live screen, because live screens store an event's passings. */
    Socket: class extends WebSocket {
      constructor(url: string, protocols: string) {
        // Keeps the host of the original URL. Otherwise the header would name the port of the
        // proxy instead of the backend's.
        const headers = { host: new URL(url).host };
        super(url.replace(/:\d+/, `:${port}`), protocols, { origin: 'http://localhost:3721', headers });
      }
    },
    cutAfter(bytes: number) {
      bytesUntilCut = bytes;
    },
    /** The connections stay open but deliver nothing more. */
    killSilently() {
      // Resuming discards the incoming data. If the upstream were merely paused, the backend would
      // run into back pressure and could notice the stall.
      for (const { page, upstream } of connections) upstream.unpipe(page).resume();
    },
    // Refuses new connections only. Open ones end when one of their sides closes.
    stop: () => server.close(),
  };
}

/** Returns a function that reads the page's passings. */
async function openPage() {
  // Fresh modules give each page its own client and stores, so two calls act like two windows.
  // Importing here also means that the modules load after the stubs are set.
  vi.resetModules();
  const [{ graphqlClient }, { ApolloProvider }, live, passings, { getPassingsStore }] = await Promise.all([
    import('../graphqlClient'),
    import('@apollo/client/react'),
    import('./SubscriptionProvider'),
    import('../event/PassingsProvider'),
    import('../../domain/stores/passingsStore'),
  ]);
  function Screen() {
    passings.usePassingsScope(null, { consumerName: 'Screen' });
    return null;
  }
  render(
    <ApolloProvider client={graphqlClient}>
      <live.SubscriptionProvider event_token="E">
        <passings.PassingsProvider event_token="E">
          <Screen />
        </passings.PassingsProvider>
      </live.SubscriptionProvider>
    </ApolloProvider>,
  );
  // Bound to the store module of this call, so it reads this page's passings even after another
  // page has been opened.
  return () => getPassingsStore('E').getPassingsByScope();
}

type Page = Awaited<ReturnType<typeof openPage>>;

/** One reading per second at the finish, starting an hour after the start of the race. */
async function read(from: number, count: number): Promise<void> {
  // The bib and the second are both from + index: read(1, 3) gives bibs 1 to 3 at 11:00:01 to
  // 11:00:03. Seconds above 59 carry over into minutes and hours. The month 5 is June, and the
  // slice removes the final Z.
  const passings = Array.from({ length: count }, (_, index) => ({
    bib: String(from + index),
    device_token: 'READER',
    timestamp: new Date(Date.UTC(2025, 5, 1, 11, 0, from + index)).toISOString().slice(0, -1),
  }));
  expect(await backend.call('AddPassingsFromListV2', { event_token: 'E', passings })).toBe('SUCCESS');
}

const feed = async () => (await backend.call('GetPassingsFeed', { event_token: 'E' })) ?? [];

async function deletePassings(...bibs: string[]): Promise<void> {
  const passing_tokens = (await feed())
    .filter(({ bib }) => bibs.includes(bib!))
    .map((passing) => passing.passing_token);
  // Fails early if a bib has no stored passing, since the deletion would otherwise cover less than
  // the test assumes.
  expect(passing_tokens).toHaveLength(bibs.length);
  const deletion = { event_token: 'E', participant_token: '-', passing_tokens };
  expect(await backend.call('DeletePassings', deletion)).toBe('SUCCESS');
}

/** Waits until the pages have the same passings as the backend. */
async function expectInStep(count: number, ...pages: Page[]): Promise<void> {
  // Read once, so the changes must be finished in the backend before this is called.
  const stored = await feed();
  expect(stored).toHaveLength(count);
  // Sorted by number because the page and the backend may hold the passings in different orders.
  const inOrder = (passings: readonly { passing_token?: string | null }[]) =>
    passings.toSorted((a, b) => Number(a.passing_token) - Number(b.passing_token));
  for (const page of pages) {
    // The count gets the long limit, as reconnecting takes time. The next line then compares
    // contents, which also catches changes that leave the count alone. Extra fields on the page's
    // side are allowed.
    await vi.waitFor(() => expect(page()).toHaveLength(count), { timeout: 20_000, interval: 50 });
    await vi.waitFor(() => expect(inOrder(page())).toMatchObject(inOrder(stored)));
  }
}

it('reloads missed passings after the backend was killed and restarted', async () => {
  const page = await openPage();
  await read(1, 3);
  await expectInStep(3, page);
  await read(4, 1);
  await expectInStep(4, page);

  await backend.kill();
  await backend.start();
  // Two passings go and two come, so the count is 4 again, and a page that missed this is found by
  // its contents.
  await deletePassings('1', '4');
  await read(5, 2);
  await expectInStep(4, page);
});

it('reloads missed passings after a connection broke during a batch', async () => {
  const page = await openPage();
  await read(1, 10);
  await expectInStep(10, page);

  // Cuts the connection after 100,000 more bytes from the backend, while the 4000 readings below
  // are being delivered. Of 4010 passings one is deleted, which leaves 4009.
  network.cutAfter(100_000);
  await read(11, 4000);
  await deletePassings('3');
  await expectInStep(4009, page);
  await read(4011, 2);
  await expectInStep(4011, page);
});

it('reloads missed passings after the computer has slept for an hour', async () => {
  // setTimeout stays real, so that code waiting on it goes on while the test controls the clock
  // and the intervals.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  const page = await openPage();
  await read(1, 3);
  await expectInStep(3, page);

  network.killSilently();
  await deletePassings('2', '3');
  await read(4, 2);
  // Moves the clock by an hour without firing intervals, as a sleeping computer would. The 30
  // seconds after it then fire those that are due, and they find the large gap.
  vi.setSystemTime(Date.now() + 3_600_000);
  vi.advanceTimersByTime(30_000);
  await expectInStep(3, page);
});

it('shows changes from one window in all windows', async () => {
  const pages = [await openPage(), await openPage()];
  await read(1, 5);
  await expectInStep(5, ...pages);

  await deletePassings('5');
  await expectInStep(4, ...pages);
  const { passing_token } = (await feed())[0]!;
  const change = { event_token: 'E', passing_tokens: [passing_token], new_status: 'INVALIDATED_BY_USER' };
  expect(await backend.call('ChangePassingsStatus', change)).toBe('SUCCESS');
  // The count was 4 before the change of status, so here the comparison of contents is what proves
  // the update.
  await expectInStep(4, ...pages);

  expect(await backend.call('ResetRace', { event_token: 'E', race_token: 'R' })).toBe('SUCCESS');
  await expectInStep(0, ...pages);
  // New readings after the reset show that the emptied pages still follow the backend.
  await read(6, 2);
  await expectInStep(2, ...pages);
});
