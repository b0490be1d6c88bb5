import { ofLaunch } from './launch';

/**
 * Every address, client id, key and port of the system, in one record.
 * The programs read it from their environment at start, the page from its build
 * and from what it is handed (`TVK_PAGE_…` variables). The defaults are the stand-ins on this computer.
 */
export interface Settings {
  /** The launch of the application to which its window and its programs belong; empty for everybody else. */
  launch: string;
  /** Port of the local timing backend, on every computer the same. */
  backendPort: number;
  /** Further pages that may use the backend, such as one served by a development server. */
  developmentOrigins: string[];
  /** First port of the live-screen web server; the next ones are tried when it is busy. */
  screensPort: number;
  /** With the stand-in, the application serves the web page on this port, to this computer only. */
  webPort: number;
  /** Where a browser finds the web page. */
  webOrigin: string;
  /** Live screens in the cloud. A blank host is none. */
  publicScreens: {
    /** A screen page on this host, or on one below it, reads from the cloud. */
    domain: string;
    /** What cloud links begin with. */
    url: string;
    /** The host and the service of the test stage, which never mix with the others. */
    stageHost: string;
    stageGraphqlUrl: string;
    apiKey: string;
  };
  cloudUrl: string;
  /** The cloud is the stand-in on this computer, on whichever port: the application starts it. */
  usesStandIn: boolean;
  /** The cloud's GraphQL service. */
  cloudApi: {
    graphqlUrl: string;
    region: string;
    /** What authorises an operation by default: the user's ID token, or the API key. */
    authenticationType: 'AMAZON_COGNITO_USER_POOLS' | 'API_KEY';
    /** The service's public key for operations that need no signed-in user. */
    apiKey: string;
  };
  /** The socket on which the cloud tells what it has finished, without its path. */
  notificationsUrl: string;
  /** The GraphQL service of the finish cameras. */
  cameraGraphqlUrl: string;
  /** The site on which cameras are paired: an origin, without a path. */
  cloudSiteOrigin: string;
  userPool: {
    /** Address of the user pool's API; null: the provider's own for the pool's region. */
    endpoint: string | null;
    poolId: string;
    clientId: string;
    /** Issuer of the ID tokens. */
    issuer: string;
  };
  /** Address of the user pool's hosted sign-in; empty: no sign-in with Google. */
  hostedSignInUrl: string;
  /** Addresses to which the hosted sign-in may send the web build back; none: its own one with "/signin". */
  signInCallbackUrls: string[];
  /** Where the hosted sign-out leaves the browser after a sign-out of the desktop application. */
  signedOutUrl: string;
  /** Where the page sends analytics events; null: nowhere. */
  analyticsUrl: string | null;
  analyticsMeasurementId: string | null;
  /** Addresses outside, tried in order: the first that answers at all means that the internet is there. */
  connectivityProbeUrls: string[];
  /** The service through which an AI assistant is linked to an account: an origin, and the assistant's client id. */
  connector: { baseUrl: string; clientId: string };
  /** The repository whose releases are the application's updates: its web address, and its list of releases. */
  updates: { releasesUrl: string; apiUrl: string };
  map: {
    /** A template with {s}, {z}, {x}, {y} and {r}; with the key of the service, where it needs one. */
    tileUrl: string;
    tileSubdomains: string;
    /** Markup. */
    tileAttribution: string;
    /** These two speak the Nominatim API. */
    placeSearchUrl: string;
    placeReverseUrl: string;
  };
  helpUrl: string;
  cloudAccountUrl: string;
  publicEventsUrl: string;
  /** Installers of the desktop application, which the web build offers; empty: not offered. */
  installerUrls: Record<InstallerPlatform, string>;
}

export type InstallerPlatform = 'mac-arm64' | 'mac-x64' | 'win';

export type SettingsSource = Record<string, string | boolean | undefined>;

/** How many ports the live-screen web server tries, from `screensPort` on. */
export const SCREENS_PORT_COUNT = 10;

/** Marks a request that the stand-in for the cloud passes on to the backend for a web page. */
export const DOOR_HEADER = 'x-tvk-door';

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
  const ownStandIn = (path: string) => ofLaunch(`${cloudUrl}${path}`, usesStandIn ? launch : '');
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
