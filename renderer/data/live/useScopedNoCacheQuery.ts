import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { useApolloClient } from '@apollo/client/react';
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';

interface ScopedRead<Data, Variables> {
  query: TypedDocumentNode<Data, Variables>;
  variables: Variables;
  /** Like new variables, a new scope discards pending responses and runs the query again. */
  scope?: string | number;
  /** Called when a request is sent. The returned function receives its data. */
  onRead: () => (data: Data) => void;
}

/**
 * For live views that must know when each request was sent. Also refetches when the page refetches all active queries.
 */
export function useScopedNoCacheQuery<Data, Variables extends OperationVariables>(
  read: ScopedRead<Data, Variables>,
) {
  const client = useApolloClient();
  const key = JSON.stringify([read.variables, read.scope]);
  const [status, setStatus] = useState({ key, isLoading: true, hasFailed: false });
  const reread = useRef<() => Promise<void>>(null);

  const beginRead = useEffectEvent(() => read.onRead());
  const watch = useEffectEvent(() =>
    client.watchQuery<Data>({
      query: read.query as TypedDocumentNode<Data>,
      variables: read.variables,
      fetchPolicy: 'no-cache',
    }),
  );

  useEffect(() => {
    const query = watch();
    let handleData: ((data: Data) => void) | undefined;
    const subscription = query.subscribe(({ loading, error, data }) => {
      if (loading) handleData = beginRead();
      else if (data && !error) handleData?.(data as Data);
      setStatus((before) => ({
        key,
        isLoading: loading,
        hasFailed: loading ? before.key === key && before.hasFailed : error !== undefined,
      }));
    });
    reread.current = oneAtATime(async () => subscription.closed || query.refetch());
    return () => subscription.unsubscribe();
  }, [client, key]);

  /** Resolves when the new request has succeeded or failed. */
  const refresh = useCallback(async () => reread.current?.(), []);
  const { isLoading, hasFailed } = status.key === key ? status : { isLoading: true, hasFailed: false };
  return { isLoading, hasFailed, refresh };
}

/** All calls during a run share one more run, which starts when the current run ends. */
function oneAtATime(work: () => Promise<unknown>): () => Promise<void> {
  let running: Promise<void> | null = null;
  let isRequested = false;
  async function run(): Promise<void> {
    while (isRequested) {
      isRequested = false;
      await work().catch(() => undefined);
    }
    running = null;
  }
  return () => {
    isRequested = true;
    return (running ??= run());
  };
}
