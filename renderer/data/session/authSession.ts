import { credentialsVar, type AuthProvider, type AuthSession } from '../reactiveVars';
import { isDesktopApp } from '../runMode';
import {
  isSelectedAccount,
  readAuthSelection,
  storeAuthSelection,
  type AuthSelection,
} from './authSelection';
import { getGoogleSession } from './googleSession';
import { claimText, isFreshToken } from './jwt';
import { getPasswordSession } from './passwordSession';
import { sendToBackend } from './sendToBackend';
import { withTimeLimit } from './withTimeLimit';

const MIN_CHECK_INTERVAL_MS = 15_000;
const MAX_WAIT_MS = 1000;

interface RefreshOption {
  forceRefresh?: boolean;
}

let sharedRefresh: Promise<AuthSession | null> | null = null;
/** Monotonic time, so that changes to the computer's clock have no effect. */
let lastRefreshCheck = -Infinity;
let selectionGeneration = 0;
/** Blocks all tokens until the next sign-in, even if `Credentials` still contains one. */
let isSignedOut = false;
/** True if the last refresh returned the old token because the provider was unreachable. */
let isProviderUnreachable = false;

const hasJustChecked = () => performance.now() - lastRefreshCheck < MIN_CHECK_INTERVAL_MS;

/** Returns an empty string if nobody is signed in. Never rejects. */
export async function getIdToken(option: RefreshOption = {}): Promise<string> {
  const session = await getAuthSession(option);
  const idToken = session?.idToken || credentialsVar().idToken;
  const selection = readAuthSelection();
  const isAllowed = !isSignedOut && selection?.provider !== 'signed-out';
  return isAllowed && isSelectedAccount(selection, idToken) ? idToken : '';
}

/** Returns whether there is a different token now. */
export async function replaceRefusedToken(refused: string): Promise<boolean> {
  if (!refused) return false;
  // If a token is refused right after a renewal, another renewal would not help.
  const mayRenew = sharedRefresh !== null || !hasJustChecked();
  if (mayRenew && credentialsVar().idToken === refused) await getAuthSession({ forceRefresh: true });
  const { idToken } = credentialsVar();
  return idToken !== '' && idToken !== refused;
}

/**
 * Renews the tokens if the provider is reachable. Returns null if nobody is signed in or the provider refuses the
 * account. Never rejects.
 */
export async function getAuthSession({
  forceRefresh = false,
}: RefreshOption = {}): Promise<AuthSession | null> {
  const selection = readAuthSelection();
  if (isSignedOut || selection?.provider === 'signed-out') return null;

  const known = knownSession(selection);
  if (known && !forceRefresh) {
    if (isFreshToken(known.idToken)) return known;
    if (!sharedRefresh && hasJustChecked()) return known;
  }
  const refresh = (sharedRefresh ??= startRefresh(selection, forceRefresh));
  lastRefreshCheck = performance.now();
  if (!known || forceRefresh) return refresh;

  // Waits only briefly for a new token, because the start signal of a race must not depend on the internet.
  return isProviderUnreachable ? known : withTimeLimit(refresh, MAX_WAIT_MS).catch(() => known);
}

/** If `isRestarting` is true, this page behaves as if the user had signed out. */
export function selectAuthProvider(
  provider: AuthProvider,
  idToken: string,
  username?: string,
  isRestarting = false,
): void {
  changeSelection({ provider, subject: claimText(idToken, 'sub'), username }, isRestarting);
}

export function markSignedOut(): void {
  invalidateAtBackend(credentialsVar().idToken);
  changeSelection({ provider: 'signed-out' }, true);
}

/** The backend would otherwise continue to accept an expired token from this page. */
function invalidateAtBackend(idToken: string): void {
  if (isDesktopApp && idToken) sendToBackend(idToken, 'mutation { signOut }').catch(() => {});
}

function changeSelection(selection: AuthSelection, signedOut: boolean): void {
  isSignedOut = signedOut;
  selectionGeneration += 1;
  sharedRefresh = null;
  lastRefreshCheck = -Infinity;
  isProviderUnreachable = false;
  storeAuthSelection(selection);
}

function knownSession(selection: AuthSelection | null): AuthSession | null {
  const { email, idToken, accessToken, refreshToken, authProvider } = credentialsVar();
  if (!idToken || !isSelectedAccount(selection, idToken)) return null;
  return { email, idToken, accessToken, refreshToken, authProvider: authProvider || 'password' };
}

function startRefresh(selection: AuthSelection | null, forceRefresh: boolean): Promise<AuthSession | null> {
  const refresh = refreshSession(selection, forceRefresh)
    .catch(() => null)
    .finally(() => {
      if (sharedRefresh === refresh) sharedRefresh = null;
    });
  return refresh;
}

async function refreshSession(
  selection: AuthSelection | null,
  forceRefresh: boolean,
): Promise<AuthSession | null> {
  const generation = selectionGeneration;
  // Another window may have changed the stored selection.
  const isCurrent = () =>
    generation === selectionGeneration &&
    !isSignedOut &&
    JSON.stringify(readAuthSelection()) === JSON.stringify(selection);

  const isGoogle = selection?.provider === 'google';
  let session = isGoogle
    ? await getGoogleSession(forceRefresh)
    : await getPasswordSession(forceRefresh, selection?.username);
  if (!isCurrent()) return null;

  if (!session && !selection) {
    session = await getGoogleSession(forceRefresh);
    if (!isCurrent()) return null;
  }
  if (!session) invalidateAtBackend(credentialsVar().idToken);
  isProviderUnreachable = session !== null && !isFreshToken(session.idToken);
  if (!session || !isSelectedAccount(selection, session.idToken)) return null;

  const { email, idToken, accessToken, refreshToken, authProvider } = session;
  credentialsVar({
    ...credentialsVar(),
    isAuthenticated: true,
    email,
    idToken,
    accessToken,
    refreshToken,
    authProvider,
  });
  return session;
}
