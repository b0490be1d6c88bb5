import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { Settings } from '../settings/settings';
import { openCloudDatabase } from './cloudDatabase';
import { openCloudKeys } from './cloudKeys';
import { createAccountResolvers } from './graphql/accountResolvers';
import { Accounts } from './graphql/accounts';
import { createGraphqlRoute } from './graphql/graphqlRoute';
import { helpPages } from './helpPages';
import { createHostedSignIn } from './hosted-sign-in/hostedSignIn';
import { sendHtmlPage } from './server/htmlPage';
import { BodyTooLarge, sendJson, type Route } from './server/http';
import { createForgotPasswordPage } from './user-pool/forgotPasswordPage';
import { PoolUsers } from './user-pool/poolUsers';
import { PoolTokens } from './user-pool/tokens';
import { createUserPool } from './user-pool/userPool';
import { createUserPoolRoute } from './user-pool/userPoolRoute';

export interface CloudOptions {
  settings: Settings;
  /** Holds the accounts and keys; readable by its owner only. */
  folder: string;
  tokenLifeInSeconds: number;
  sendEmail(to: string, text: string): void;
}

/** The stand-in for the cloud services: user pool, hosted sign-in, account site, help and GraphQL service. */
export async function createCloudServer(options: CloudOptions): Promise<Server> {
  const { settings, folder, tokenLifeInSeconds, sendEmail } = options;
  const { userPool } = settings;
  const database = openCloudDatabase(folder);
  const keys = await openCloudKeys(folder);
  const users = new PoolUsers(database);
  const tokens = new PoolTokens(userPool, keys, tokenLifeInSeconds);
  const poolName = userPool.poolId.split('_')[1]!;
  const pool = createUserPool({ poolName, users, tokens, keys, sendEmail });

  const routes = new Map<string, Route>([
    ['POST /user-pool/', createUserPoolRoute(pool)],
    [
      `GET /${userPool.poolId}/.well-known/jwks.json`,
      ({ response }) => sendJson(response, 200, { keys: [keys.publicKey] }),
    ],
    ['POST /graphql', createGraphqlRoute(createAccountResolvers(users, new Accounts(database)), tokens)],
    ...below('/sign-in', createHostedSignIn(userPool.clientId, users, tokens)),
    ...below('/account', createForgotPasswordPage(pool)),
    ...helpPages,
    [
      'GET /signed-out.html',
      ({ response }) =>
        sendHtmlPage(response, 'You are signed out', '<p>Go back to the application to sign in again.</p>'),
    ],
  ]);

  const server = createServer((request, response) => {
    serve(request, response, routes).catch((error: unknown) => {
      if (error instanceof BodyTooLarge)
        return sendJson(response, 413, { message: 'The request is too large.' });
      console.error('The stand-in for the cloud failed:', error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  });
  server.on('close', () => database.close());
  return server;
}

const THIS_COMPUTER = '(localhost|127\\.0\\.0\\.1|\\[::1\\])(:\\d+)?';
/** A website can give this computer a name of its own, and would then read as its page whatever is answered. */
const OWN_HOST = new RegExp(`^${THIS_COMPUTER}$`);
/** The application's page is a file. Any website's script could otherwise sign in with an account of this computer. */
const OWN_PAGE = new RegExp(`^(file://|https?://${THIS_COMPUTER})$`);

async function serve(
  request: IncomingMessage,
  response: ServerResponse,
  routes: Map<string, Route>,
): Promise<void> {
  const { method, headers } = request;
  if (!OWN_HOST.test(headers.host ?? '')) {
    response.writeHead(403).end();
    return;
  }
  if (headers.origin && OWN_PAGE.test(headers.origin)) {
    response.setHeader('Access-Control-Allow-Origin', headers.origin);
  }
  if (method === 'OPTIONS') {
    response.writeHead(204, {
      'Access-Control-Allow-Methods': 'GET, POST',
      'Access-Control-Allow-Headers': headers['access-control-request-headers'] ?? '',
      'Access-Control-Max-Age': '86400',
    });
    response.end();
    return;
  }
  const address = `http://${headers.host}${request.url}`;
  const url = URL.canParse(address) ? new URL(address) : null;
  const route = url && routes.get(`${method} ${url.pathname}`);
  if (route) return route({ request, response, url });
  sendHtmlPage(response, 'Not here', '<p>The stand-in for the cloud has no such page.</p>', 404);
}

function below(path: string, routes: Record<string, Route>): [string, Route][] {
  return Object.entries(routes).map(([name, route]) => [name.replace(' /', ` ${path}/`), route]);
}
