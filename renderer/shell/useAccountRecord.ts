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

/** Loads the signed-in account's record (its company and language) and keeps trying while it cannot be had. */
export function useAccountRecord(credentials: Credentials): void {
  const { isAuthenticated, email, accountSetupRequiredEmail, companyApiToken } = credentials;
  const client = useApolloClient();
  const online = useConnectivity('online');
  const [failedFor, setFailedFor] = useState<{ email: string } | null>(null);

  const loadUserInfo = useCallback(
    async (wanted: string) => {
      if (!isSignedInAs(wanted) || credentialsVar().accountSetupRequiredEmail) return;
      setFailedFor(null);
      try {
        const { data } = await client.query({
          query: GetUserInfoByEmailDocument,
          variables: { email: wanted },
          fetchPolicy: 'network-only',
        });
        if (isSignedInAs(wanted)) await receiveRecord(wanted, data?.getUserInfoByEmail);
      } catch (error) {
        if (isSignedInAs(wanted) && isTemporary(wanted, error)) setFailedFor({ email: wanted });
      }
    },
    [client],
  );

  useEffect(() => {
    if (isAuthenticated && email && !accountSetupRequiredEmail) void loadUserInfo(email);
  }, [isAuthenticated, email, accountSetupRequiredEmail, loadUserInfo]);

  const mustRetry = isAuthenticated && failedFor?.email === email;
  // The desktop asks the local backend, which needs no internet.
  const mayAsk = online || (isDesktopApp && companyApiToken === '');
  useEffect(() => {
    if (!mustRetry || !mayAsk) return;
    const timer = setTimeout(() => void loadUserInfo(email), RETRY_DELAY);
    return () => clearTimeout(timer);
  }, [mustRetry, failedFor, mayAsk, email, loadUserInfo]);

  // Without internet the first lookup can come before the local backend listens; its next sign of life repeats it.
  useSubscription(RealmUpdatedDocument, {
    skip: !isDesktopApp || !isAuthenticated || companyApiToken !== '',
    ignoreResults: true,
    onData: () => {
      if (mustRetry) void loadUserInfo(email);
    },
  });
}

function isSignedInAs(email: string): boolean {
  const current = credentialsVar();
  return email !== '' && current.isAuthenticated && current.email === email;
}

type AccountRecord = Parameters<typeof operations.setUserInfo>[0];

async function receiveRecord(wanted: string, record: AccountRecord | null | undefined): Promise<void> {
  const belongsToOther = record?.email && normalizeEmail(record.email) !== normalizeEmail(wanted);
  if (belongsToOther) return;
  if (!record?.company_api_token) return operations.setCloudAccountRequired(wanted);

  if (record.preferred_language) void i18next.changeLanguage(record.preferred_language);
  await operations.setUserInfo({ ...record, email: record.email || wanted });
}

/** Whether asking again may help; other errors end the sign-in with their reason. */
function isTemporary(email: string, error: unknown): boolean {
  if (errorMessage(error).includes('UserNotFound')) operations.setCloudAccountRequired(email);
  else if (isAccountProfileError(error)) operations.setAccountLoadError(error);
  else return true;
  return false;
}
