/*
 * Runs the Google sign-in as an authorization code flow with PKCE. Starting it saves a pending
 * entry in localStorage and gives the address of the hosted page. The callback is later checked
 * against that entry, and only then is its code exchanged for tokens. The entry is the only link
 * between the two halves, so they also work across a page load. The resulting session is returned
 * with an unsealed refresh token and is not stored here.
 */
import { desktopBridge } from '../desktopBridge';
import { isDesktopApp } from '../runMode';
import { PENDING_SIGN_IN_KEY, toGoogleSession, type GoogleSession } from './googleSession';
import {
  appClientId,
  hostedSignInUrl,
  isHostedSignInConfigured,
  postHostedTokenRequest,
  resolveOAuthRedirectUri,
} from './hostedSignIn';

export type GoogleSignInMode = 'signin' | 'signup';

/**
 * Saved as JSON until the callback arrives. The client, domain and redirect address are included
 * to detect settings that changed in the meantime.
 */
interface PendingGoogleSignIn {
  state: string;
  startedAt: number;
  clientId: string;
  domain: string;
  redirectUri: string;
  /**
   * Stays out of the hosted page's address, which contains only its hash. The token request later
   * reveals it to prove that both come from the same app.
   */
  codeVerifier: string;
  mode: GoogleSignInMode;
  /** 1 during the second sign-in, after the hosted page has linked two accounts. */
  linkRetryCount: number;
}

export interface GoogleSignInAvailability {
  available: boolean;
  /** Why Google sign-in is not available. */
  message?: string;
}

/** The hosted page has linked the Google identity to an existing account. A second sign-in opens that account. */
export class GoogleAccountLinkedError extends Error {
  /**
   * Carries the mode so that the second sign-in can be started in the same one.
   */
  constructor(readonly mode: GoogleSignInMode) {
    super('Google account linked. Completing sign-in.');
  }
}

const MAX_PENDING_MS = 600_000;
const CALLBACK_PARAMETERS = ['code', 'state', 'error', 'error_description'];

export const GOOGLE_COULD_NOT_BE_ENABLED =
  'Google sign-in could not be enabled in this app. Close and reopen the app, then try again.';

export async function getGoogleSignInAvailability(): Promise<GoogleSignInAvailability> {
  if (!isHostedSignInConfigured) {
    return { available: false, message: 'Google sign-in is not configured for this build.' };
  }
  if (isDesktopApp) {
    const capabilities = await desktopBridge?.getOAuthCapabilities();
    // Without a bridge, `capabilities` is undefined, and the code falls through to the general
    // message.
    if (capabilities?.nativeCallbackAvailable) return { available: true };
    // On macOS, only an application with an installer can register the callback address.
    if (capabilities?.platform === 'darwin') {
      return { available: false, message: 'Google sign-in is not available on macOS.' };
    }
    const message = capabilities?.development
      ? 'Google sign-in in local development is available in the packaged app or the local web app.'
      : GOOGLE_COULD_NOT_BE_ENABLED;
    return { available: false, message };
  }
  try {
    // Called only for its exception, which means that this page's address is not registered.
    resolveOAuthRedirectUri();
    return { available: true };
  } catch {
    const message = 'Google sign-in is not available at this address. Use the configured web app.';
    return { available: false, message };
  }
}

/** Replaces any earlier pending sign-in. Returns the address of the hosted page. */
export async function startGoogleSignIn(mode: GoogleSignInMode, linkRetryCount: number): Promise<string> {
  const pending: PendingGoogleSignIn = {
    state: randomBase64Url(32),
    startedAt: Date.now(),
    clientId: appClientId,
    domain: hostedSignInUrl,
    redirectUri: resolveOAuthRedirectUri(),
    codeVerifier: randomBase64Url(48),
    mode,
    linkRetryCount,
  };
  const query = new URLSearchParams({
    response_type: 'code',
    client_id: pending.clientId,
    redirect_uri: pending.redirectUri,
    state: pending.state,
    scope: 'openid email profile',
    identity_provider: 'Google',
    code_challenge_method: 'S256',
    code_challenge: await pkceChallenge(pending.codeVerifier),
  });
  // The entry must exist before the caller gets the address, because opening it may unload this
  // page.
  localStorage.setItem(PENDING_SIGN_IN_KEY, JSON.stringify(pending));
  return `${hostedSignInUrl}/oauth2/authorize?${query}`;
}

/** By default, reads the page's own address. Returns null if the address contains no result. */
export async function handleOAuthCallback(
  address?: string,
): Promise<(GoogleSession & { mode: GoogleSignInMode }) | null> {
  // An empty string also selects the page's own address.
  const callback = parseUrl(address || window.location.href);
  const code = callback?.searchParams.get('code');
  const error = callback?.searchParams.get('error');
  // Ordinary addresses end here, before a pending sign-in is read or removed.
  if (!callback || (!code && !error)) return null;

  const pending = readPendingSignIn();
  // An entry that is not valid JSON counts as missing too.
  if (!pending) {
    clearOAuthCallbackParams();
    throw new Error('OAUTH_REQUEST_MISSING: Google sign-in expired. Try again.');
  }
  // This comes before the error is handled, so a callback with a foreign state cannot choose the
  // message or cause a second sign-in.
  const problem = findCallbackProblem(callback, pending);
  if (problem) {
    clearPendingSignIn();
    throw new Error(`${problem}: Google sign-in could not be verified. Try again.`);
  }
  if (error) {
    clearPendingSignIn();
    const text = callback.searchParams.get('error_description') || error;
    // Only the first attempt counts as linked. At a retry count of 1, the same text becomes an
    // ordinary error, so the sign-in cannot repeat endlessly.
    const wasLinked = text.includes('Already found an entry for username') && pending.linkRetryCount === 0;
    throw wasLinked ? new GoogleAccountLinkedError(pending.mode) : new Error(text);
  }

  // `code` is set here, because an address with neither code nor error returned early and an error
  // has thrown. The redirect address must equal the one sent to the hosted page.
  const response = await postHostedTokenRequest({
    grant_type: 'authorization_code',
    code: code!,
    redirect_uri: pending.redirectUri,
    code_verifier: pending.codeVerifier,
  });
  const session = toGoogleSession(response);
  // Reached only with a usable session. If the exchange fails, the entry and the address
  // parameters remain.
  clearPendingSignIn();
  return { ...session, mode: pending.mode };
}

/** Returns the code of the first failed check. */
function findCallbackProblem(callback: URL, pending: PendingGoogleSignIn): string | null {
  const age = Date.now() - pending.startedAt;
  const expected = new URL(pending.redirectUri);

  // An empty saved state is refused even if the callback's state is empty as well.
  if (!pending.state || callback.searchParams.get('state') !== pending.state) return 'OAUTH_STATE_MISMATCH';
  // The negated range also refuses NaN, which results if the entry has no start time. A negative
  // age means that the clock was set back.
  if (!(age >= 0 && age <= MAX_PENDING_MS)) return 'OAUTH_REQUEST_EXPIRED';
  if (pending.clientId !== appClientId || pending.domain !== hostedSignInUrl) return 'OAUTH_CONTEXT_MISMATCH';
  if (pending.redirectUri !== resolveOAuthRedirectUri()) return 'OAUTH_CALLBACK_CONFIGURATION_CHANGED';
  // `host` does not include a user name or password, so the host check below would miss them.
  if (callback.username || callback.password) return 'OAUTH_CALLBACK_USERINFO_REJECTED';
  if (callback.protocol !== expected.protocol) return 'OAUTH_CALLBACK_SCHEME_MISMATCH';
  if (callback.host !== expected.host) return 'OAUTH_CALLBACK_HOST_MISMATCH';
  if (callback.pathname === expected.pathname) return null;

  const hasTrailingSlash = callback.pathname === `${expected.pathname}/`;
  if (!hasTrailingSlash) return 'OAUTH_CALLBACK_PATH_MISMATCH';
  // In the browser, `/signin/` is accepted for `/signin`. The desktop callback must match exactly.
  return isDesktopApp ? 'OAUTH_CALLBACK_TRAILING_SLASH_MISMATCH' : null;
}

function clearPendingSignIn(): void {
  localStorage.removeItem(PENDING_SIGN_IN_KEY);
  clearOAuthCallbackParams();
}

/** Otherwise, a reload would process the result again. */
function clearOAuthCallbackParams(): void {
  // In the desktop app, the callback is not the page's own address, so there is nothing to remove.
  if (isDesktopApp) return;
  const url = new URL(window.location.href);
  for (const name of CALLBACK_PARAMETERS) url.searchParams.delete(name);
  // Replaces the history entry without loading the page, so going back does not reach the result
  // either.
  window.history.replaceState(window.history.state, '', url);
}

function readPendingSignIn(): PendingGoogleSignIn | null {
  try {
    return JSON.parse(localStorage.getItem(PENDING_SIGN_IN_KEY) ?? 'null') as PendingGoogleSignIn | null;
  } catch {
    return null;
  }
}

function parseUrl(address: string): URL | null {
  return URL.canParse(address) ? new URL(address) : null;
}

/**
 * `length` counts bytes, not characters: 32 bytes give 43 characters and 48 give 64. PKCE requires
 * a verifier of 43 to 128 characters.
 */
function randomBase64Url(length: number): string {
  return toBase64Url(crypto.getRandomValues(new Uint8Array(length)));
}

async function pkceChallenge(verifier: string): Promise<string> {
  // Hashes the verifier's text as it is sent, not the random bytes it encodes.
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(verifier));
  return toBase64Url(new Uint8Array(digest));
}

function toBase64Url(bytes: Uint8Array): string {
  // Each byte becomes one character, as `btoa` requires. Spreading suits these short inputs, but a
  // very large array would exceed the argument limit.
  return btoa(String.fromCharCode(...bytes))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '');
}
