import { createServer, type Server } from 'node:http';
import type { Settings } from '../settings/settings';
import { createListings } from './listings/listings';
import { createConnections } from './connections/connections';
import { openCloudDatabase } from './cloudDatabase';
import { openCloudKeys } from './cloudKeys';
import type { Cloud, CloudService } from './cloudService';
import { CloudDevices } from './devices/cloudDevices';
import { createDevicesService } from './devices/devicesService';
import { createAccountResolvers } from './graphql/accountResolvers';
import { Accounts } from './graphql/accounts';
import { createGraphqlRoute } from './graphql/graphqlRoute';
import { helpPages } from './helpPages';
import { createHostedSignIn } from './hosted-sign-in/hostedSignIn';
import { createJudgesService } from './judges/judgesService';
import { Notifications } from './notifications/notifications';
import { createPublicationService } from './publication/publicationService';
import { sendHtmlPage } from './server/htmlPage';
import { sendJson, type Route } from './server/http';
import { below, routeRequests, routeSockets } from './server/router';
import { syncActivityService } from './sync-activity/syncActivityService';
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

/** The stand-in for the cloud services. */
export async function createCloudServer(options: CloudOptions): Promise<Server> {
  const { settings, folder, tokenLifeInSeconds, sendEmail } = options;
  const { userPool } = settings;
  const database = openCloudDatabase(folder);
  const keys = await openCloudKeys(folder);
  const users = new PoolUsers(database);
  const tokens = new PoolTokens(userPool, keys, tokenLifeInSeconds);
  const poolName = userPool.poolId.split('_')[1]!;
  const pool = createUserPool({ poolName, users, tokens, keys, sendEmail });
  const accounts = new Accounts(database);
  const notifications = new Notifications(accounts);
  const devices = new CloudDevices(database);
  const cloud: Cloud = {
    settings,
    folder,
    database,
    keys,
    tokens,
    accounts,
    notifications,
    devices,
    sendEmail,
  };

  const signIn: CloudService = {
    routes: {
      'POST /user-pool/': createUserPoolRoute(pool),
      [`GET /${userPool.poolId}/.well-known/jwks.json`]: ({ response }) =>
        sendJson(response, 200, { keys: [keys.publicKey] }),
      ...below('/sign-in', createHostedSignIn(userPool.clientId, users, tokens, sendEmail)),
      ...below('/account', createForgotPasswordPage(pool)),
      'GET /signed-out.html': ({ response }) =>
        sendHtmlPage(response, 'You are signed out', '<p>Go back to the application to sign in again.</p>'),
    },
    resolvers: createAccountResolvers(users, accounts),
  };

  return serveAll(cloud, [
    signIn,
    createDevicesService(cloud),
    createListings(cloud),
    createConnections(cloud),
    { routes: Object.fromEntries(helpPages) },
    { sockets: { '/dev': notifications.route, '/dev/': notifications.route } },
    createPublicationService(cloud),
    createJudgesService(cloud),
    syncActivityService,
  ]);
}

function serveAll(cloud: Cloud, services: CloudService[]): Server {
  const resolvers = services.map((service) => service.resolvers ?? {});
  const routes = new Map<string, Route>([
    ['GET /alive', ({ response }) => void response.writeHead(204).end()],
    ['POST /graphql', createGraphqlRoute(resolvers, cloud)],
    ...services.flatMap((service) => Object.entries(service.routes ?? {})),
  ]);
  const sockets = new Map(services.flatMap((service) => Object.entries(service.sockets ?? {})));
  return createServer(routeRequests(routes))
    .on('upgrade', routeSockets(sockets))
    .on('close', () => cloud.database.close());
}
