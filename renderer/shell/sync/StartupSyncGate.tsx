import type { ApolloClient } from '@apollo/client';
import { CombinedGraphQLErrors } from '@apollo/client/errors';
import { useApolloClient } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { useEffect, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { isBackendReachableVar } from '../../data/backendConnection';
import { GetStartupSyncDecisionDocument } from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import { isDesktopApp } from '../../data/runMode';
import { appearLate } from '../../ui/LazyScreen';

const NOT_READY_RETRY_MS = 1000;
const FAILURE_RETRY_MS = 2000;

interface StartupSyncGateProps {
  /** True while the stored sign-in is restored. */
  isRestoring: boolean;
  /** The signed-in account, or "". */
  account: string;
  /** True once the account's company is known. */
  enabled: boolean;
  children: ReactNode;
}

/** Shows its children once the local backend has loaded the account's data. */
export function StartupSyncGate({ isRestoring, account, enabled, children }: StartupSyncGateProps) {
  const { t } = useTranslation();
  // Starts to check before the company is known, so that the loading text does not flash.
  const isReady = useLocalSession(isDesktopApp && account ? account : null);
  const isWaiting = isDesktopApp && enabled && !isReady;
  if (!isRestoring && !isWaiting) return children;

  return (
    <Box
      sx={{
        height: '100vh',
        display: 'grid',
        placeItems: 'center',
        color: 'text.secondary',
        ...appearLate,
      }}
    >
      {t(isDesktopApp ? 'Preparing LOCAL session…' : 'Loading...')}
    </Box>
  );
}

function useLocalSession(account: string | null): boolean {
  const client = useApolloClient();
  const [readyAccount, setReadyAccount] = useState<string | null>(null);

  useEffect(() => {
    if (account === null) return undefined;
    let isCancelled = false;
    let timer: ReturnType<typeof setTimeout>;

    async function check(): Promise<void> {
      const isReady = await fetchIsReady(client).catch((error: unknown) => {
        // When the backend responds again, other failed queries are repeated.
        if (!isCancelled && !CombinedGraphQLErrors.is(error)) isBackendReachableVar(false);
        return null;
      });
      if (isCancelled) return;
      if (isReady !== null) setReadyAccount(isReady ? account : null);
      if (!isReady)
        timer = setTimeout(() => void check(), isReady === null ? FAILURE_RETRY_MS : NOT_READY_RETRY_MS);
    }

    void check();
    return () => {
      isCancelled = true;
      clearTimeout(timer);
    };
  }, [client, account]);
  return readyAccount === account;
}

/** Returns null if the response is invalid. */
async function fetchIsReady(client: ApolloClient): Promise<boolean | null> {
  const { data } = await client.query({
    query: GetStartupSyncDecisionDocument,
    fetchPolicy: 'network-only',
  });
  const decision = parseJsonObject<{ local_ready?: boolean; status?: string }>(data?.getStartupSyncDecision);
  return decision && (decision.local_ready === true || decision.status === 'UNAVAILABLE');
}
