/*
 * Assembles the cloud's HTTP server from independent services. The database and keys are opened
 * first, then the user, token, account and device stores are built on them and gathered in one
 * Cloud object that the service factories share. Each service hands back routes, sockets and
 * resolvers, which are merged into lookup tables for one Node server. Requests are counted while
 * they run, so that at shutdown the database closes after the last of them has ended.
 */
import { EventEmitter } from 'node:events';
import { createServer, type Server } from 'node:http';
import type { Settings } from '../settings/settings';
import { createCamerasService } from './cameras/camerasService';
import { openCloudDatabase } from './cloudDatabase';
import { openCloudKeys } from './cloudKeys';
import type { Cloud, CloudService } from './cloudService';
import { createConnections } from './connections/connections';
import { CloudDevices } from './devices/cloudDevices';
import { createDevicesService } from './devices/devicesService';
import { BackendProxy } from './proxy/backendProxy';
import { createEventsService } from './events/eventsService';
import { createSharingService } from './events/sharingService';
import { createAccountResolvers } from './accounts/accountResolvers';
import { Accounts } from './accounts/accounts';
import { CloudApi } from './graphql/cloudApi';
import { createGraphqlRoute } from './graphql/graphqlRoute';
import { createRealtimeRoute } from './graphql/realtimeRoute';
import { helpRoutes } from './helpPages';
import { createHostedSignIn } from './hosted-sign-in/hostedSignIn';
import { createJudgesService } from './judges/judgesService';
import { createListings } from './listings/listings';
import { Notifications } from './notifications/notifications';
import { createPublicationService } from './publication/publicationService';
import { createReferenceImportsService } from './reference-imports/referenceImportsService';
import { createScreensService } from './screens/screensService';
import { sendHtmlPage } from './server/htmlPage';
import { sendJson, type Route } from './server/http';
import { below, routeRequests, routeSockets } from './server/router';
import { createSyncActivityService } from './sync-activity/syncActivityService';
import { createForgotPasswordPage } from './user-pool/forgotPasswordPage';
import { createLanguagePage } from './user-pool/languagePage';
import { PoolUsers } from './user-pool/poolUsers';
import { PoolTokens } from './user-pool/tokens';
import { createUserPool } from './user-pool/userPool';
import { createUserPoolRoute } from './user-pool/userPoolRoute';

export interface CloudOptions {
  settings: Settings;
  /** For the accounts and keys. Only the owner can read it. */
  folder: string;
  tokenLifeInSeconds: number;
  /** Email addresses of the users who may share an event with another company. */
  platformAdmins?: readonly string[];
  /**
   * Returns nothing, so a caller can't learn here whether the email was delivered.
   */
  sendEmail(to: string, text: string): void;
  /** Called before each startup step that may take long. */
  reportStep?(step: string): void;
}

interface CloudServer {
  server: Server;
  /** Resolves when the server is closed and no request is running any more. */
  closed: Promise<void>;
}

/**
 * The returned server isn't listening yet: the caller has to start it, and should wait for
 * `closed` before it reuses or removes the folder. If the keys can't be opened, the promise
 * rejects and no server is created.
 */
export async function createCloudServer(options: CloudOptions): Promise<CloudServer> {
  const { settings, folder, tokenLifeInSeconds, sendEmail, reportStep } = options;
  const { userPool } = settings;
  reportStep?.(`opening its accounts in ${folder}`);
  const database = openCloudDatabase(folder);
  reportStep?.('preparing its keys');
  const keys = await openCloudKeys(folder);
  const users = new PoolUsers(database);
  const tokens = new PoolTokens(userPool, keys, tokenLifeInSeconds);
  // Takes the part between the first and second underscore: "region_Abc" gives "Abc". An ID
  // without an underscore would give undefined, which the `!` hides from the type checker.
  const poolName = userPool.poolId.split('_')[1]!;
  const pool = createUserPool({ poolName, users, tokens, keys, sendEmail });
  const accounts = new Accounts(database, options.platformAdmins);
  const notifications = new Notifications(accounts);
  const devices = new CloudDevices(database);
  // The services receive this same object, so an event emitted on `eventLifecycle` by one service
  // reaches the listeners that others have registered on it.
  const cloud: Cloud = {
    settings,
    folder,
    database,
    keys,
    tokens,
    accounts,
    notifications,
    devices,
    backend: new BackendProxy(settings),
    eventLifecycle: new EventEmitter(),
    sendEmail,
  };

  const signIn: CloudService = {
    routes: {
      'POST /user-pool/': createUserPoolRoute(pool),
      // Publishes the public key as a JSON Web Key Set under the pool's ID, where clients can
      // fetch it to check token signatures.
      [`GET /${userPool.poolId}/.well-known/jwks.json`]: ({ response }) =>
        sendJson(response, 200, { keys: [keys.publicKey] }),
      ...below('/sign-in', createHostedSignIn(userPool.clientId, users, tokens, sendEmail)),
      ...below('/account', createForgotPasswordPage(pool)),
      ...createLanguagePage(cloud),
      'GET /signed-out.html': ({ response }) =>
        sendHtmlPage(response, 'You are signed out', '<p>Go back to the application to sign in again.</p>'),
    },
    resolvers: createAccountResolvers(users, accounts),
  };

  // The factories run from top to bottom, and their routes are merged in the same order. If two
  // services declare the same route name, the later one in this list wins.
  return serveServices(cloud, [
    signIn,
    createDevicesService(cloud),
    createListings(cloud),
    createConnections(cloud),
    createCamerasService(cloud),
    { routes: helpRoutes },
    { sockets: { '/dev': notifications.route, '/dev/': notifications.route } },
    createPublicationService(cloud),
    createJudgesService(cloud),
    createSyncActivityService(cloud),
    createEventsService(cloud),
    createSharingService(cloud),
    createReferenceImportsService(cloud),
    createScreensService(cloud),
  ]);
}

/**
 * Merges what the services offer and ties the lifetime of the database to that of the server.
 */
function serveServices(cloud: Cloud, services: CloudService[]): CloudServer {
  const resolvers = services.map((service) => service.resolvers ?? {});
  const api = new CloudApi(resolvers, cloud);
  // A Map keeps the last value for a repeated key, so a service that declares "GET /alive" or
  // "POST /graphql" would replace the entry above it.
  const routes = new Map<string, Route>([
    ['GET /alive', ({ response }) => void response.writeHead(204).end()],
    ['POST /graphql', createGraphqlRoute(api, cloud.backend)],
    ...services.flatMap((service) => Object.entries(service.routes ?? {})),
  ]);
  const sockets = new Map(services.flatMap((service) => Object.entries(service.sockets ?? {})));
  // Set after the merge, so this path belongs to the realtime route even if a service declares it
  // too.
  sockets.set('/graphql/realtime', createRealtimeRoute(api, cloud.backend));

  // Holds one promise for each request or socket upgrade whose handler hasn't ended yet.
  const running = new Set<Promise<void>>();
  const tracked =
    <Request extends unknown[]>(handle: (...request: Request) => Promise<void>) =>
    (...request: Request) => {
      // The callback of `finally` runs in a later microtask, even if the handler has already
      // finished. So `ended` is assigned and added to the set before it is deleted, and no
      // finished entry stays behind.
      const ended = handle(...request).finally(() => running.delete(ended));
      running.add(ended);
    };
  const server = createServer(tracked(routeRequests(routes, cloud.settings.launch)));
  server.on('upgrade', tracked(routeSockets(sockets, cloud.settings.launch)));
  // Node emits "close" once the server accepts no connections and the existing ones have ended, so
  // the set gains no new entries when it is read below. For example, with two handlers still
  // running at that moment, the database stays open until both have ended.
  const closed = new Promise((resolve) => server.on('close', resolve))
    // Requests whose client has disconnected are still running, and need the database.
    .then(() => Promise.all(running))
    .then(() => void cloud.database.close());
  return { server, closed };
}
