/*
 * Keeps the Google session in localStorage and renews it with its refresh token. A token response
 * becomes a session, its refresh token is sealed, and that sealed copy is stored. Renewal waits
 * for several asynchronous steps, so it compares the stored entry with the one it started from
 * before replacing or removing it.
 */
import type { AuthSession } from '../reactiveVars';
import { postHostedTokenRequest, ProviderUnavailableError, type TokenResponse } from './hostedSignIn';
import { claimText, isFreshToken, storePoolClockOffset, readClaims } from './jwt';
import { sealToken, unsealToken } from './sealedTokens';

export interface GoogleSession extends AuthSession {
  authProvider: 'google';
  tokenType: string;
  /** The ID token's `exp` claim, in seconds. */
  expiresAt: number | null;
}

const SESSION_KEY = 'tavikKvCognitoOAuthSession';
export const PENDING_SIGN_IN_KEY = 'tavikKvCognitoOAuthPendingSignIn';

/**
 * A renewal response may lack a refresh token. `previousRefreshToken` is then carried over, so the
 * session can be renewed again.
 */
export function toGoogleSession(response: TokenResponse, previousRefreshToken = ''): GoogleSession {
  const idToken = response.id_token ?? '';
  const accessToken = response.access_token ?? '';
  const email = claimText(idToken, 'email').trim();
  if (!idToken || !accessToken || !email) {
    throw new Error('Google sign-in did not return a valid Cognito session.');
  }
  // This belongs here because the token was just issued. The `iat` claim of an older token would
  // give a wrong offset.
  storePoolClockOffset(idToken);
  const expiry = readClaims(idToken)?.exp;
  return {
    email,
    idToken,
    accessToken,
    refreshToken: response.refresh_token || previousRefreshToken,
    authProvider: 'google',
    tokenType: response.token_type || 'Bearer',
    expiresAt: typeof expiry === 'number' ? expiry : null,
  };
}

/** Encrypts the refresh token if the system has a key store. Call this before you store the session. */
export async function sealGoogleSession(session: GoogleSession): Promise<GoogleSession> {
  return { ...session, refreshToken: await sealToken(session.refreshToken) };
}

export function storeGoogleSession(sealedSession: GoogleSession): void {
  localStorage.setItem(SESSION_KEY, JSON.stringify(sealedSession));
}

export function clearGoogleSession(): void {
  localStorage.removeItem(SESSION_KEY);
  localStorage.removeItem(PENDING_SIGN_IN_KEY);
}

/**
 * Renews the session if it is about to expire and the provider is reachable. Returns null if there is no session or the
 * provider refuses it.
 */
export async function getGoogleSession(forceRefresh = false): Promise<GoogleSession | null> {
  const stored = readStoredSession();
  if (!stored?.idToken) return null;
  // The refresh token in this result is still in its stored form, unlike in a renewed session.
  if (!forceRefresh && isFreshToken(stored.idToken)) return stored;
  if (!stored.refreshToken) return null;
  const refreshToken = await unsealToken(stored.refreshToken);
  // A locked key store does not end the session, even if the ID token has expired.
  if (!refreshToken) return stored;

  try {
    const response = await postHostedTokenRequest({
      grant_type: 'refresh_token',
      refresh_token: refreshToken,
    });
    const renewed = toGoogleSession(response, refreshToken);
    const sealed = await sealGoogleSession(renewed);
    // A sign-out or another sign-in may have happened during the awaits. Storing now would bring
    // the old session back.
    if (!isStillStored(stored)) return null;
    storeGoogleSession(sealed);
    return renewed;
  } catch (error) {
    // An outage or overload says nothing about the account, so the session stays.
    if (error instanceof ProviderUnavailableError) return stored;
    if (isStillStored(stored)) clearGoogleSession();
    return null;
  }
}

function readStoredSession(): GoogleSession | null {
  try {
    return JSON.parse(localStorage.getItem(SESSION_KEY) ?? 'null') as GoogleSession | null;
  } catch {
    return null;
  }
}

function isStillStored(session: GoogleSession): boolean {
  const stored = readStoredSession();
  // Compares the refresh token in its stored form, so pass a session as it was read, not an
  // unsealed one.
  return stored?.idToken === session.idToken && stored.refreshToken === session.refreshToken;
}
