/*
 * Holds the addresses of the local backend and a reactive flag that tells whether it responds.
 */
import { makeVar } from '@apollo/client';
import { withLaunch } from '../../settings/launch';
import { settings } from '../settings';

const { backendPort, launch } = settings;

export const backendGraphqlUrl = withLaunch(`http://localhost:${backendPort}/graphql`, launch);
export const backendSocketUrl = withLaunch(`ws://localhost:${backendPort}/subscriptions`, launch);

/** Always true in the web build. */
export const isBackendReachableVar = makeVar(true);

/** Also resolves when the backend hangs. */
export async function waitForBackendLoss(): Promise<void> {
  // `onNextChange` fires once, and from true the next change can only be to false. If the flag is
  // already false, the wait ends immediately.
  if (isBackendReachableVar()) await new Promise((resolve) => isBackendReachableVar.onNextChange(resolve));
}
