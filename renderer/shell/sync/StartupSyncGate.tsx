import type { ApolloClient } from '@apollo/client';
import { useApolloClient } from '@apollo/client/react';
import Box from '@mui/material/Box';
import { useEffect, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { isBackendThereVar } from '../../data/backendConnection';
import { GetStartupSyncDecisionDocument } from '../../data/generated/graphql';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import { isDesktopApp } from '../../data/runMode';

const NOT_READY_MS = 1000;
const FAILED_MS = 2000;

interface StartupSyncGateProps {
  /** Somebody is signed in, and the company is known. */
  enabled: boolean;
  companyKey: string;
  children: ReactNode;
}

/** Shows what works with event data once the local backend has brought up the company's data. */
export function StartupSyncGate({ enabled, companyKey, children }: StartupSyncGateProps) {
  const { t } = useTranslation();
  const isNeeded = enabled && isDesktopApp;
  const isReady = useLocalSession(isNeeded ? companyKey : null);
  if (!isNeeded || isReady) return children;

  return (
    <Box sx={{ height: '100vh', display: 'grid', placeItems: 'center', color: 'text.secondary' }}>
      {t('Preparing LOCAL session…')}
    </Box>
  );
}

/** Asks until the backend is ready for the company; later changes are not followed. */
function useLocalSession(companyKey: string | null): boolean {
  const client = useApolloClient();
  const [readyKey, setReadyKey] = useState<string | null>(null);

  useEffect(() => {
    if (companyKey === null) return undefined;
    let isOver = false;
    let timer: ReturnType<typeof setTimeout>;

    async function ask(): Promise<void> {
      const isReady = await askWhetherReady(client).catch(() => null);
      if (isOver) return;
      // What else was asked meanwhile has failed too, and is read again once the live messages flow.
      if (isReady === null) isBackendThereVar(false);
      else setReadyKey(isReady ? companyKey : null);
      if (!isReady) timer = setTimeout(() => void ask(), isReady === null ? FAILED_MS : NOT_READY_MS);
    }

    void ask();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [client, companyKey]);
  return readyKey === companyKey;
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
