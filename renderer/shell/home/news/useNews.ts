import { useQuery } from '@apollo/client/react';
import { useEffect, useMemo } from 'react';
import { GetPublishedTvkNewsDocument } from '../../../data/generated/graphql';
import { readNewsCache, writeNewsCache } from './newsCache';
import { MAX_NEWS, normalizeNewsItems } from './newsModel';

/** The backend or the cloud may not be available yet when the page opens. */
const RETRY_MS = 5000;

/** If loading fails, returns the cached news. */
export function useNews() {
  const { data, error, loading, refetch } = useQuery(GetPublishedTvkNewsDocument, {
    variables: { limit: MAX_NEWS },
    fetchPolicy: 'cache-and-network',
    errorPolicy: 'all',
    notifyOnNetworkStatusChange: false,
  });
  const response = error ? null : data?.getPublishedTvkNews;
  const items = useMemo(() => (response ? normalizeNewsItems(response) : readNewsCache()), [response]);

  useEffect(() => {
    if (response) writeNewsCache(items);
  }, [response, items]);

  const hasFailed = error !== undefined;
  useEffect(() => {
    if (!hasFailed) return;
    const timer = setInterval(() => void refetch().catch(() => {}), RETRY_MS);
    return () => clearInterval(timer);
  }, [hasFailed, refetch]);

  return { items, loading };
}
