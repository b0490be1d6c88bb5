import { withLaunch } from './launch';

/**
 * Every address, client id, key and port of the system.
 * The programs read them from their environment at startup. The page reads them from its build, and from the settings
 * that a program passes to it (`TVK_PAGE_…` variables). By default, they point to the stand-in cloud on this computer.
 */
export interface Settings {
  /** The id of one launch of the application, shared by its window and programs. Otherwise empty. */
  launch: string;
  /** The same on every computer. */
  backendPort: number;
  /** Other origins whose pages may send requests to the backend, such as a development server. */
  developmentOrigins: string[];
  /** First port that the live-screen web server tries. If it is taken, the server tries the next ones. */
  screensPort: number;
  /**
   * The port on which the application serves the web app, if the cloud is the stand-in. Only this computer can reach
   * it.
   */
  webPort: number;
  webOrigin: string;
  /** Live screens in the cloud. An empty host means that there are none. */
  publicScreens: {
    /** Screen pages on this host or its subdomains read their data from the cloud. */
    domain: string;
    /** The beginning of every link to a live screen in the cloud. */
    url: string;
    /** The host and service of the test stage, which are separate from those in production. */
    stageHost: string;
    stageGraphqlUrl: string;
    apiKey: string;
  };
  cloudUrl: string;
  /** Whether the cloud is the stand-in on this computer. The application then starts it. */
  usesStandIn: boolean;
  cloudApi: {
    graphqlUrl: string;
    region: string;
    /** How requests are authorised by default: with the user's ID token or with the API key. */
    authenticationType: 'AMAZON_COGNITO_USER_POOLS' | 'API_KEY';
    /** The service's public key, for operations without a signed-in user. */
    apiKey: string;
  };
  /** The URL, without its path, of the WebSocket on which the cloud reports finished work. */
  notificationsUrl: string;
  cameraGraphqlUrl: string;
  cloudSiteOrigin: string;
  userPool: {
    /** The URL of the user pool's API. If null, the provider's default for the pool's region is used. */
    endpoint: string | null;
    poolId: string;
    clientId: string;
    issuer: string;
  };
  /** The URL of the user pool's hosted sign-in. If empty, users cannot sign in with Google. */
  hostedSignInUrl: string;
  /** URLs to which the hosted sign-in may return to the web app. If empty, this is the web app's own "/signin". */
  signInCallbackUrls: string[];
  /** The page that the browser shows after a user signs out of the desktop application. */
  signedOutUrl: string;
  /** If null, the page sends no analytics events. */
  analyticsUrl: string | null;
  analyticsMeasurementId: string | null;
  /** External URLs, tried in order. A response from any of them means that the internet is reachable. */
  connectivityProbeUrls: string[];
  /** The service that links an AI assistant to an account: its origin, and the assistant's client id. */
  connector: { baseUrl: string; clientId: string };
  /** The repository with the application's updates: its web address, and the URL of its release list. */
  updates: { releasesUrl: string; apiUrl: string };
  map: {
    /**
     * A URL template with {s}, {z}, {x}, {y} and {r}. It includes the API key of the tile service, if the service needs
     * one.
     */
    tileUrl: string;
    tileSubdomains: string;
    /** HTML. */
    tileAttribution: string;
    /** Both URLs use the Nominatim API. */
    placeSearchUrl: string;
    placeReverseUrl: string;
  };
  helpUrl: string;
  cloudAccountUrl: string;
  publicEventsUrl: string;
  /** If one of these URLs is empty, the web app's home page does not offer any installer. */
  installerUrls: Record<InstallerPlatform, string>;
}

export type InstallerPlatform = 'mac-arm64' | 'mac-x64' | 'win';

export type SettingsSource = Record<string, string | boolean | undefined>;

/** How many ports the live-screen web server tries, starting with `screensPort`. */
export const SCREENS_PORT_COUNT = 10;

/** Marks requests that the stand-in cloud forwards from the web app to the backend. */
export const PROXY_HEADER = 'x-tvk-door';

export function readSettings(source: SettingsSource): Settings {
  const text = (name: string, fallback: string) => String(source[`TVK_PAGE_${name}`] || fallback);
  const optional = (name: string) => (source[`TVK_PAGE_${name}`] ? String(source[`TVK_PAGE_${name}`]) : null);
  const list = (name: string, fallback = '') =>
    text(name, fallback)
      .split(',')
      .map((entry) => entry.trim())
      .filter((entry) => entry !== '');

  const standInUrl = `http://localhost:${text('STAND_IN_PORT', '5002')}`;
  const cloudUrl = text('CLOUD_URL', standInUrl);
  const usesStandIn = cloudUrl === standInUrl;
  const launch = text('LAUNCH', '');
  const ownStandIn = (path: string) => withLaunch(`${cloudUrl}${path}`, usesStandIn ? launch : '');
  const repository = text('UPDATE_REPOSITORY', 'tvk/desktop');
  const poolId = text('USER_POOL_ID', 'local_TVKACCOUNTS');
  const screensDomain = text('PUBLIC_SCREENS_DOMAIN', 'tvk.localhost');
  const webPort = Number(text('WEB_PORT', '5003'));
  const webOrigin = text(
    'WEB_ORIGIN',
    usesStandIn ? `http://${screensDomain}:${webPort}` : `https://${screensDomain}`,
  );
  const authentication = text('CLOUD_AUTHENTICATION', usesStandIn ? 'AMAZON_COGNITO_USER_POOLS' : 'API_KEY');
  const placeSearchUrl = text('MAP_PLACE_SEARCH_URL', 'https://nominatim.openstreetmap.org/search');
  return {
    launch,
    backendPort: Number(text('BACKEND_PORT', '5001')),
    developmentOrigins: list('DEVELOPMENT_ORIGINS'),
    screensPort: Number(text('SCREENS_PORT', '3721')),
    webPort,
    webOrigin,
    publicScreens: {
      domain: screensDomain,
      url: text('PUBLIC_SCREENS_URL', webOrigin),
      stageHost: text('STAGE_SCREENS_HOST', ''),
      stageGraphqlUrl: text('STAGE_GRAPHQL_ENDPOINT', ''),
      apiKey: text('SCREENS_PUBLIC_API_KEY', ''),
    },
    cloudUrl,
    usesStandIn,
    cloudApi: {
      graphqlUrl: text('CLOUD_GRAPHQL_URL', ownStandIn('/graphql')),
      region: text('CLOUD_REGION', 'us-east-1'),
      authenticationType: authentication === 'API_KEY' ? 'API_KEY' : 'AMAZON_COGNITO_USER_POOLS',
      apiKey: text('CLOUD_API_KEY', usesStandIn ? 'tvk-local' : ''),
    },
    notificationsUrl: text('NOTIFICATIONS_URL', cloudUrl.replace(/^http/, 'ws')),
    cameraGraphqlUrl: text('VISTREL_GRAPHQL_ENDPOINT', ownStandIn('/graphql')),
    cloudSiteOrigin: text('CLOUD_SITE_ORIGIN', cloudUrl),
    userPool: {
      endpoint: optional('USER_POOL_ENDPOINT') ?? (usesStandIn ? ownStandIn('/user-pool/') : null),
      poolId,
      clientId: text('USER_POOL_CLIENT_ID', 'tvk-desktop'),
      issuer: text('USER_POOL_ISSUER', `${cloudUrl}/${poolId}`),
    },
    hostedSignInUrl: text('HOSTED_SIGN_IN_URL', usesStandIn ? `${cloudUrl}/sign-in` : '').replace(/\/+$/, ''),
    signInCallbackUrls: list('SIGN_IN_CALLBACK_URLS'),
    signedOutUrl: text('SIGNED_OUT_URL', `${cloudUrl}/signed-out.html`),
    analyticsUrl: optional('ANALYTICS_URL'),
    analyticsMeasurementId: optional('ANALYTICS_MEASUREMENT_ID'),
    connectivityProbeUrls: list(
      'CONNECTIVITY_PROBE_URLS',
      'https://www.gstatic.com/generate_204,https://cp.cloudflare.com/generate_204',
    ),
    connector: {
      baseUrl: text('CONNECTOR_URL', cloudUrl),
      clientId: text('CONNECTOR_CLIENT_ID', 'tvk-assistant'),
    },
    updates: {
      releasesUrl: `${text('UPDATE_WEB_URL', cloudUrl)}/${repository}`,
      apiUrl: `${text('UPDATE_API_URL', cloudUrl)}/repos/${repository}/releases?per_page=100`,
    },
    map: {
      tileUrl: text('MAP_TILE_URL', 'https://tile.openstreetmap.org/{z}/{x}/{y}.png'),
      tileSubdomains: text('MAP_TILE_SUBDOMAINS', 'abcd'),
      tileAttribution: text('MAP_TILE_ATTRIBUTION', '&copy; OpenStreetMap contributors'),
      placeSearchUrl,
      placeReverseUrl: text('MAP_PLACE_REVERSE_URL', placeSearchUrl.replace(/\/search\/?$/, '/reverse')),
    },
    helpUrl: text('HELP_URL', `${cloudUrl}/help`),
    cloudAccountUrl: text('CLOUD_ACCOUNT_URL', `${cloudUrl}/account`),
    publicEventsUrl: text('PUBLIC_EVENTS_URL', `${cloudUrl}/events`),
    installerUrls: {
      'mac-arm64': text('INSTALLER_URL_MAC_ARM64', ''),
      'mac-x64': text('INSTALLER_URL_MAC_X64', ''),
      win: text('INSTALLER_URL_WIN', ''),
    },
  };
}
