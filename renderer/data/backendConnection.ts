import { makeVar } from '@apollo/client';
import { settings } from '../settings';

export const backendGraphqlUrl = `http://localhost:${settings.backendPort}/graphql`;

/** False while the local timing backend is known to be away. The web build knows of none. */
export const isBackendThereVar = makeVar(true);

/** Resolves once the backend is away, also when it only hangs. */
export async function backendLost(): Promise<void> {
  if (isBackendThereVar()) await new Promise((resolve) => isBackendThereVar.onNextChange(resolve));
}
