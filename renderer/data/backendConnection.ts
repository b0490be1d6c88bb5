import { makeVar } from '@apollo/client';
import { ofLaunch } from '../../settings/launch';
import { settings } from '../settings';

const { backendPort, launch } = settings;

export const backendGraphqlUrl = ofLaunch(`http://localhost:${backendPort}/graphql`, launch);
export const backendSocketUrl = ofLaunch(`ws://localhost:${backendPort}/subscriptions`, launch);

/** False while the local timing backend is unreachable. Always true in the web build. */
export const isBackendThereVar = makeVar(true);

/** Resolves when the backend becomes unreachable, which includes a backend that hangs. */
export async function backendLost(): Promise<void> {
  if (isBackendThereVar()) await new Promise((resolve) => isBackendThereVar.onNextChange(resolve));
}
