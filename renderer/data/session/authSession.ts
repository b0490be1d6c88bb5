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
import { tellBackend } from './tellBackend';
import { withTimeLimit } from './withTimeLimit';

const CHECK_SPACING = 15_000;
const MAX_WAIT = 1000;

interface RefreshOption {
  forceRefresh?: boolean;
}

let sharedRefresh: Promise<AuthSession | null> | null = null;
/** On a clock that nobody sets. */
let lastRefreshCheck = -Infinity;
let selectionGeneration = 0;
/** Forbids handing out tokens until the next sign-in, also while `Credentials` still hold some. */
let isSignedOut = false;
/** The last refresh brought back the old token: the provider cannot be reached. */
let isProviderAway = false;

const hasJustChecked = () => performance.now() - lastRefreshCheck < CHECK_SPACING;

/** The ID token to send, or the empty text when nobody is signed in. Never fails. */
export async function getIdToken(option: RefreshOption = {}): Promise<string> {
  const session = await getAuthSession(option);
  const idToken = session?.idToken || credentialsVar().idToken;
  const selection = readAuthSelection();
  const isAllowed = !isSignedOut && selection?.provider !== 'signed-out';
  return isAllowed && isSelectedAccount(selection, idToken) ? idToken : '';
}

/** Renews an ID token that was refused. Answers whether there is another one now. */
export async function replaceRefusedToken(refused: string): Promise<boolean> {
  if (!refused) return false;
  // Right after a renewal the refusal is meant for the account, or the provider is away.
  const mayRenew = sharedRefresh !== null || !hasJustChecked();
  if (mayRenew && credentialsVar().idToken === refused) await getAuthSession({ forceRefresh: true });
  const { idToken } = credentialsVar();
  return idToken !== '' && idToken !== refused;
}

/**
 * The tokens of the signed-in account, fresh if its provider can be reached. Null when nobody is signed in, or the
 * provider refuses the account. Never fails.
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

  // A start signal does not wait for the internet: the old token goes with it.
  return isProviderAway ? known : withTimeLimit(refresh, MAX_WAIT).catch(() => known);
}

/** Remembers the account that has just signed in. `isRestarting`: this page hands out no token any more. */
export function selectAuthProvider(
  provider: AuthProvider,
  idToken: string,
  username?: string,
  isRestarting = false,
): void {
  changeSelection({ provider, subject: claimText(idToken, 'sub'), username }, isRestarting);
}

export function markSignedOut(): void {
  giveUp(credentialsVar().idToken);
  changeSelection({ provider: 'signed-out' }, true);
}

/** The backend takes an expired token of this page until it hears of its end. */
function giveUp(idToken: string): void {
  if (isDesktopApp && idToken) tellBackend(idToken, 'mutation { signOut }').catch(() => {});
}

function changeSelection(selection: AuthSelection, signedOut: boolean): void {
  isSignedOut = signedOut;
  selectionGeneration += 1;
  sharedRefresh = null;
  lastRefreshCheck = -Infinity;
  isProviderAway = false;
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
  // Another window of the page may change the selection too.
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
  if (!session) giveUp(credentialsVar().idToken);
  isProviderAway = session !== null && !isFreshToken(session.idToken);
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
