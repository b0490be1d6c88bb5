/*
 * Handles the cloud side of an account around sign-in and sign-out. Registration reports a failure
 * by throwing, because the account must exist before the caller goes on, while the login record
 * and the hosted sign-out swallow their errors.
 */
import { settings } from '../../settings';
import { desktopBridge } from '../desktopBridge';
import { RegisterLoginMetadataDocument } from '../generated/graphql';
import { graphqlClient } from '../graphqlClient';
import { isMutationSuccess } from '../mutationResults';
import { isDesktopApp } from '../runMode';
import { loginMetadata, normalizeEmail } from '../session/accessMetadata';
import { getSignOutUrl } from '../session/hostedSignIn';
import { WEB_VERSION } from '../webVersion';

const REGISTRATION_TIMEOUT_MS = 15_000;

export async function registerCloudUser(email: string, idToken: string): Promise<void> {
  const { graphqlUrl } = settings.cloudApi;
  if (!graphqlUrl || !idToken) throw new Error('VERIFIED_SIGN_IN_REQUIRED');

  // The request carries the token passed in by the caller, in the header as it is, without a
  // scheme such as "Bearer".
  const response = await fetch(graphqlUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Authorization: idToken },
    body: JSON.stringify({
      query: 'mutation RegisterUser($email: AWSEmail!) { registerUser(email: $email) }',
      variables: { email: normalizeEmail(email) },
    }),
    signal: AbortSignal.timeout(REGISTRATION_TIMEOUT_MS),
  });
  const result = (await response.json()) as {
    data?: { registerUser?: string };
    errors?: { message?: string }[];
  };
  // GraphQL can report a failure with HTTP status 200, so the status, the `errors` list and the
  // mutation's own answer must all agree. Only the first error's message reaches the caller.
  const error = result.errors?.[0];
  if (response.ok && !error && isMutationSuccess(result.data?.registerUser)) return;
  throw new Error(error?.message || 'Account setup failed. Please try signing in again.');
}

/** Never rejects, because nothing depends on this record. */
export async function registerLoginMetadata(email: string): Promise<void> {
  try {
    const metadata = loginMetadata(await appVersion());
    await graphqlClient.mutate({ mutation: RegisterLoginMetadataDocument, variables: { email, metadata } });
  } catch {
    // The sign-in is valid without this record.
  }
}

async function appVersion(): Promise<string> {
  // Without the bridge, or if its call rejects, the web version is used. `||` also replaces an
  // empty version string.
  return (await desktopBridge?.getAppVersion().catch(() => null)) || WEB_VERSION;
}

/** Never rejects. */
export async function openHostedSignOut({ redirectWeb = false } = {}): Promise<void> {
  try {
    const address = getSignOutUrl();
    if (!address) return;
    // In a browser, `assign` leaves the current page, so it happens only if the caller asks for
    // it.
    if (isDesktopApp) await desktopBridge?.openExternalUrl(address);
    else if (redirectWeb) window.location.assign(address);
  } catch {
    // The application itself is already signed out.
  }
}
