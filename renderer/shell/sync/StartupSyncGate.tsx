import type { ApolloClient } from '@apollo/client';
import { CombinedGraphQLErrors } from '@apollo/client/errors';
import { useApolloClient } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { useEffect, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { isBackendThereVar } from '../../data/backendConnection';
import { GetStartupSyncDecisionDocument } from '../../data/generated/graphql';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import { isDesktopApp } from '../../data/runMode';
import { appearLate } from '../../ui/LazyScreen';

const NOT_READY_MS = 1000;
const FAILED_MS = 2000;

interface StartupSyncGateProps {
  /** The sign-in of the last run comes back: nobody knows yet whether to show the events or the sign-in. */
  isRestoring: boolean;
  /** Who is signed in; "" for nobody. */
  account: string;
  /** The account's company is known, and with it which data to show. */
  enabled: boolean;
  children: ReactNode;
}

/** Shows what works with event data once the local backend has brought up the account's data. */
export function StartupSyncGate({ isRestoring, account, enabled, children }: StartupSyncGateProps) {
  const { t } = useTranslation();
  // Asked for as soon as somebody is signed in, the answer is there with the company, and the screen stays as it is.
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

/** Asks until the backend is ready for the account; later changes are not followed. */
function useLocalSession(account: string | null): boolean {
  const client = useApolloClient();
  const [readyAccount, setReadyAccount] = useState<string | null>(null);

  useEffect(() => {
    if (account === null) return undefined;
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;

    async function ask(): Promise<void> {
      const isReady = await askWhetherReady(client).catch((error: unknown) => {
        // What else was asked meanwhile has failed too, and is read again once the live messages flow.
        if (!isOver && !CombinedGraphQLErrors.is(error)) isBackendThereVar(false);
        return null;
      });
      if (isOver) return;
      if (isReady !== null) setReadyAccount(isReady ? account : null);
      if (!isReady) timer = setTimeout(() => void ask(), isReady === null ? FAILED_MS : NOT_READY_MS);
    }

    void ask();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [client, account]);
  return readyAccount === account;
}

/** Null: the answer cannot be read. */
async function askWhetherReady(client: ApolloClient): Promise<boolean | null> {
  const { data } = await client.query({
    query: GetStartupSyncDecisionDocument,
    fetchPolicy: 'network-only',
  });
  const decision = parseJsonAnswer<{ local_ready?: boolean; status?: string }>(data?.getStartupSyncDecision);
  return decision && (decision.local_ready === true || decision.status === 'UNAVAILABLE');
}
