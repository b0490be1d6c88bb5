import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished } from 'vitest';
import { connectionContext } from '../../renderer/domain/contracts/connectorProtocol';
import type { Settings } from '../../settings/settings';
import type { MainProcessState } from '../MainProcessState';
import type { ShellWindow } from '../shell/DesktopShell';
import { ConnectorGate } from './ConnectorGate';

const pageUrl = 'file:///page/index.html';
const window = { isDestroyed: () => false } as ShellWindow;
const sender = { window, frame: { id: 'top', parentId: null, url: pageUrl } };
const userPool = { issuer: 'pool', clientId: 'desktop' } as Settings['userPool'];

function tokenWith(changes = {}) {
  const claims = { iss: 'pool', aud: 'desktop', token_use: 'id', sub: 'ada', exp: 2 ** 32, ...changes };
  return `head.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.secret`;
}

async function gateTo(service: RequestListener) {
  const server = createServer(service);
  await new Promise<void>((resolve) => server.listen(0, 'localhost', resolve));
  onTestFinished(() => void server.close().closeAllConnections());
  const connector = {
    baseUrl: `http://localhost:${(server.address() as AddressInfo).port}`,
    clientId: 'assistant',
  };
  const logged: unknown[] = [];
  const gate = new ConnectorGate({
    state: { mainWindow: window } as MainProcessState,
    settings: { connector, userPool },
    pageUrl,
    log: { info: (...values) => logged.push(values) },
  });
  return { gate, connector, logged };
}

it.each<[string, RequestListener, object]>([
  [
    'valid',
    ({ headers }, response) => response.end(JSON.stringify(headers.authorization)),
    { ok: true, value: `Bearer ${tokenWith()}` },
  ],
  ['huge', (_, response) => response.end(`"${'x'.repeat(2 ** 20)}"`), { code: 'MCP_RESPONSE_TOO_LARGE' }],
  [
    'redirected',
    (_, response) => response.writeHead(307, { location: '/other' }).end(),
    { code: 'MCP_NETWORK_ERROR' },
  ],
  ['malformed', (_, response) => response.end('<html>'), { code: 'MCP_INVALID_RESPONSE' }],
  ['failed', (_, response) => response.writeHead(403).end(), { code: 'MCP_HTTP_ERROR', status: 403 }],
])('returns the value or an error code for a %s response', async (_, service, result) => {
  const { gate, logged } = await gateTo(service);
  expect(await gate.handleRequest('bootstrap', sender, { token: tokenWith(), body: {} })).toMatchObject(
    result,
  );
  expect(JSON.stringify(logged)).not.toContain('secret');
});

it('sends no request for an untrusted page or token', async () => {
  let requests = 0;
  const { gate, connector, logged } = await gateTo((_, response) => response.end(String(++requests)));
  const context = connectionContext('ada', 'club', connector);
  const good = { token: tokenWith(), body: { context } };
  const answers = await Promise.all([
    gate.handleRequest('status', { window, frame: { ...sender.frame, parentId: 'top' } }, good),
    gate.handleRequest('status', { window, frame: { ...sender.frame, url: `${pageUrl}?other` } }, good),
    gate.handleRequest('status', sender, { ...good, token: tokenWith({ aud: 'other' }) }),
    gate.handleRequest('status', sender, { ...good, token: tokenWith({ exp: 1 }) }),
    gate.handleRequest('status', sender, {
      ...good,
      body: { context: { ...context, resourceId: 'https://evil.example/mcp' } },
    }),
    gate.handleRequest('revoke', sender, { ...good, body: { context, grantId: 'g', confirmed: false } }),
  ]);
  expect(answers.filter(({ ok }) => ok)).toEqual([]);
  expect(JSON.stringify(logged)).toContain('MCP_UNTRUSTED_SENDER');
  expect(await gate.handleRequest('status', sender, good)).toEqual({ ok: true, value: 1 });

  const open = (address: string) => () => gate.validateConnectorLink(sender, new URL(address));
  expect(open(`${connector.baseUrl}/link#tvk-review=abc`)).not.toThrow();
  expect(open('https://evil.example/link#tvk-review=abc')).toThrow('MCP_INVALID_LINK');
});
