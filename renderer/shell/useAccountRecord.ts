/*
 * Loads the record of the signed-in account and passes the outcome to the account operations. A
 * temporary failure is kept as state, which starts a timer and also lets a message from the local
 * backend trigger an earlier attempt. The sign-in can change while a request runs, so results and
 * errors are checked against the live credentials before they are used.
 */
import { useApolloClient, useSubscription } from '@apollo/client/react';
import i18next from 'i18next';
import { useCallback, useEffect, useState } from 'react';
import { authOperations } from '../data/account/authOperations';
import { GetUserInfoByEmailDocument, RealmUpdatedDocument } from '../data/generated/graphql';
import { credentialsVar, type Credentials } from '../data/reactiveVars';
import { isDesktopApp } from '../data/runMode';
import { isAccountProfileError, normalizeEmail } from '../data/session/accessMetadata';
import { useConnectivity } from '../data/useConnectivity';
import { errorMessage } from '../domain/formats/errorMessage';

const RETRY_DELAY = 5000;
const { operations } = authOperations(credentialsVar);

/** Loads the company and language of the signed-in account. Retries until this succeeds. */
export function useAccountRecord(credentials: Credentials): void {
  const { isAuthenticated, email, accountSetupRequiredEmail, companyApiToken } = credentials;
  const client = useApolloClient();
  const online = useConnectivity('online');
  // Names the account whose last attempt failed temporarily, and is null while an attempt runs.
  // Each failure creates a new object, which restarts the timer effect.
  const [failedFor, setFailedFor] = useState<{ email: string } | null>(null);

  const loadUserInfo = useCallback(
    async (requestedEmail: string) => {
      // Reads the live variable, because the credentials of the render may be outdated when a
      // timer or a message starts this call.
      if (!isSignedInAs(requestedEmail) || credentialsVar().accountSetupRequiredEmail) return;
      // Clearing the failure also cancels a waiting timer through the effect cleanup, so an
      // attempt started by a message is not doubled.
      setFailedFor(null);
      try {
        // `network-only` makes each attempt ask the backend instead of the Apollo cache.
        const { data } = await client.query({
          query: GetUserInfoByEmailDocument,
          variables: { email: requestedEmail },
          fetchPolicy: 'network-only',
        });
        // `await` keeps an error from storing the record inside this `try`, so it is sorted like a
        // request error.
        if (isSignedInAs(requestedEmail)) await receiveRecord(requestedEmail, data?.getUserInfoByEmail);
      } catch (error) {
        if (isSignedInAs(requestedEmail) && isTemporary(requestedEmail, error))
          setFailedFor({ email: requestedEmail });
      }
    },
    [client],
  );

  useEffect(() => {
    if (isAuthenticated && email && !accountSetupRequiredEmail) void loadUserInfo(email);
  }, [isAuthenticated, email, accountSetupRequiredEmail, loadUserInfo]);

  // A failure of the previous account does not count after a switch to another one.
  const needsRetry = isAuthenticated && failedFor?.email === email;
  // On the desktop, the request goes to the local backend, so a retry can succeed while offline.
  const canRetry = online || (isDesktopApp && companyApiToken === '');
  // Each failure gets one timer. Going offline may clear it, and coming back then starts the full
  // five seconds again.
  useEffect(() => {
    if (!needsRetry || !canRetry) return;
    const timer = setTimeout(() => void loadUserInfo(email), RETRY_DELAY);
    return () => clearTimeout(timer);
  }, [needsRetry, failedFor, canRetry, email, loadUserInfo]);

  // The first request may fail while the local backend is still starting. Its first message triggers a retry.
  useSubscription(RealmUpdatedDocument, {
    skip: !isDesktopApp || !isAuthenticated || companyApiToken !== '',
    ignoreResults: true,
    // `needsRetry` is false during an attempt and after a success, so messages start nothing then.
    onData: () => {
      if (needsRetry) void loadUserInfo(email);
    },
  });
}

function isSignedInAs(email: string): boolean {
  const current = credentialsVar();
  return email !== '' && current.isAuthenticated && current.email === email;
}

type AccountRecord = Parameters<typeof operations.setUserInfo>[0];

async function receiveRecord(
  requestedEmail: string,
  record: AccountRecord | null | undefined,
): Promise<void> {
  // A record without an email counts as the requested account's record and receives the requested
  // address below.
  const belongsToOther = record?.email && normalizeEmail(record.email) !== normalizeEmail(requestedEmail);
  if (belongsToOther) return;
  if (!record?.company_api_token) return operations.setCloudAccountRequired(requestedEmail);

  if (record.preferred_language) void i18next.changeLanguage(record.preferred_language);
  await operations.setUserInfo({ ...record, email: record.email || requestedEmail });
}

/** Errors that are not temporary end the sign-in and are shown to the operator. */
function isTemporary(email: string, error: unknown): boolean {
  // This test comes first, so 'UserNotFound' asks for a cloud account even if the error would also
  // count as a profile error.
  if (errorMessage(error).includes('UserNotFound')) operations.setCloudAccountRequired(email);
  else if (isAccountProfileError(error)) operations.setAccountLoadError(error);
  else return true;
  return false;
}
