import { ApolloLink, HttpLink } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { OperationTypeNode } from 'graphql';
import { timeout } from 'rxjs';
import type { Settings } from '../../../settings/settings';
import { createRealtimeLink } from '../../data/links/realtimeLink';
import { createSocketLink } from '../../data/links/socketLink';

type PublicScreens = Settings['publicScreens'];

/** Without a timeout, requests would stay open for minutes after the network connection is lost. */
const REQUEST_TIMEOUT_MS = 30_000;

const isHost = (hostName: string, setting: string) => setting !== '' && hostName === setting.toLowerCase();

export function isPublicScreenHost(hostName: string, { domain, stageHost }: PublicScreens): boolean {
  const name = hostName.toLowerCase();
  const isBelowDomain = domain !== '' && name.endsWith(`.${domain.toLowerCase()}`);
  return isHost(name, stageHost) || isHost(name, domain) || isBelowDomain;
}

/** Throws if the host is for production and the settings are for the stage environment, or the reverse. */
export function publicScreensKey(hostName: string, { publicScreens, cloudApi }: Settings): string {
  const isIsolated = isHost(hostName.toLowerCase(), publicScreens.stageHost);
  const usesStage = cloudApi.graphqlUrl === publicScreens.stageGraphqlUrl;
  if (isIsolated && !usesStage) throw new Error('SCREENS_STAGE_ENDPOINT_MISMATCH');
  if (!isIsolated && usesStage) throw new Error('SCREENS_ENVIRONMENT_MISMATCH');
  return isIsolated ? publicScreens.apiKey : publicScreens.apiKey || cloudApi.apiKey;
}

/** Public hosts use the cloud. Other hosts use the timing backend of the computer that served the page. */
export function createScreensLink(hostName: string, settings: Settings): ApolloLink {
  if (isPublicScreenHost(hostName, settings.publicScreens)) {
    const { graphqlUrl } = settings.cloudApi;
    const key = { 'x-api-key': publicScreensKey(hostName, settings) };
    const authorize = () => Promise.resolve(key);
    return joinLinks(createRealtimeLink(graphqlUrl, authorize), graphqlUrl, authorize);
  }
  const backend = `${hostName || 'localhost'}:${settings.backendPort}`;
  const subscriptions = createSocketLink(`ws://${backend}/subscriptions`, identity);
  return joinLinks(subscriptions, `http://${backend}/graphql`, identity);
}

async function identity(): Promise<Record<string, string>> {
  // The screens server has no sign-in, so its bundle does not include the sign-in code.
  if (import.meta.env.MODE === 'screens') return {};
  const idToken = await (await import('../../data/session/authSession')).getIdToken();
  return idToken ? { Authorization: idToken } : {};
}

function joinLinks(subscriptions: ApolloLink, uri: string, authorize: () => Promise<Record<string, string>>) {
  const timeLimit = new ApolloLink((operation, forward) =>
    forward(operation).pipe(timeout(REQUEST_TIMEOUT_MS)),
  );
  const authorization = new SetContextLink(async () => ({ headers: await authorize() }));
  return ApolloLink.split(
    ({ operationType }) => operationType === OperationTypeNode.SUBSCRIPTION,
    subscriptions,
    ApolloLink.from([timeLimit, authorization, new HttpLink({ uri })]),
  );
}
