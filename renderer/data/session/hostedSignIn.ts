/*
 * Builds the redirect and sign-out addresses and sends requests to the hosted token endpoint.
 * Sign-in, callback check and sign-out share one rule for the redirect address, so they agree on
 * it. Failed token requests are split into outages and refusals, which lets a caller keep a
 * session during an outage.
 */
import { settings } from '../../settings';
import { isDesktopApp } from '../runMode';

const DESKTOP_CALLBACK = 'tavik-kv://oauth/callback';
const CALLBACK_PATH = '/signin';
const REQUEST_TIMEOUT_MS = 10_000;

export const hostedSignInUrl = settings.hostedSignInUrl;
export const appClientId = settings.userPool.clientId;
export const isHostedSignInConfigured = hostedSignInUrl !== '' && appClientId !== '';

/** Throws if this page's address is not registered. */
export function resolveOAuthRedirectUri(purpose: 'signIn' | 'signOut' = 'signIn'): string {
  if (isDesktopApp) return purpose === 'signOut' ? settings.signedOutUrl : DESKTOP_CALLBACK;

  const { origin } = window.location;
  const allowed = settings.signInCallbackUrls;
  // An empty list means no restriction: the page's own origin is used.
  if (allowed.length === 0) return origin + CALLBACK_PATH;
  // The whole address must match, including the port and the path.
  const callbackUrl = allowed.find((address) => address === origin + CALLBACK_PATH);
  if (!callbackUrl) throw new Error('Google sign-in is not configured for this address.');
  return callbackUrl;
}

/**
 * In the browser, this also throws if the page's address is not registered.
 */
export function getSignOutUrl(): string | null {
  if (!isHostedSignInConfigured) return null;
  const query = new URLSearchParams({
    client_id: appClientId,
    logout_uri: resolveOAuthRedirectUri('signOut'),
  });
  return `${hostedSignInUrl}/logout?${query}`;
}

export interface TokenResponse {
  id_token?: string;
  access_token?: string;
  refresh_token?: string;
  token_type?: string;
}

/** Thrown if the provider is unreachable or overloaded. The account may still be valid. */
export class ProviderUnavailableError extends Error {}

export async function postHostedTokenRequest(form: Record<string, string>): Promise<TokenResponse> {
  const response = await fetch(`${hostedSignInUrl}/oauth2/token`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams({ ...form, client_id: appClientId }),
    signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
  }).catch((error: unknown) => {
    // A network failure and a timeout both count as an outage, not as a refusal.
    throw new ProviderUnavailableError(error instanceof Error ? error.message : String(error));
  });

  type Refusal = { error?: string; error_description?: string };
  // A body that is not JSON becomes null, so the status still decides the outcome.
  const result = (await response.json().catch(() => null)) as (TokenResponse & Refusal) | null;
  if (response.ok) return result ?? {};

  const text = result?.error_description || result?.error || 'Google sign-in failed.';
  // For example, 503 keeps a stored Google session during renewal, while 400 ends it.
  const isUnavailable = response.status === 429 || response.status >= 500;
  throw isUnavailable ? new ProviderUnavailableError(text) : new Error(text);
}
