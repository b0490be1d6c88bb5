import { useQuery } from '@apollo/client/react';
import { useEffect, useMemo } from 'react';
import { GetPublishedTvkNewsDocument } from '../../../data/generated/graphql';
import { readNewsCache, writeNewsCache } from './newsCache';
import { MOST_NEWS, normalizeNewsItems } from './newsModel';

/** Backend and cloud may start after the page. */
const RETRY_MS = 5000;

/** The maker's news; while they cannot be had, those of the last good answer. */
export function useNews() {
  const { data, error, loading, refetch } = useQuery(GetPublishedTvkNewsDocument, {
    variables: { limit: MOST_NEWS },
    fetchPolicy: 'cache-and-network',
    errorPolicy: 'all',
    notifyOnNetworkStatusChange: false,
  });
  const answer = error ? null : data?.getPublishedTvkNews;
  const items = useMemo(() => (answer ? normalizeNewsItems(answer) : readNewsCache()), [answer]);

  useEffect(() => {
    if (answer) writeNewsCache(items);
  }, [answer, items]);

  const hasFailed = error !== undefined;
  useEffect(() => {
    if (!hasFailed) return;
    const timer = setInterval(() => void refetch().catch(() => {}), RETRY_MS);
    return () => clearInterval(timer);
  }, [hasFailed, refetch]);

  return { items, loading };
}
