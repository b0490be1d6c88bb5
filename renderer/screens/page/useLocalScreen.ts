/*
 * Loads an event's list of screens and the view of one screen through Apollo. The list is a cached
 * query that is repeated only after an error, while the view is polled at a fixed interval,
 * bypasses the cache and lives in component state. Neither hook sends a request until its tokens
 * are known.
 */
import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { GetEventScreensDocument, GetScreenViewDocument } from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import type { ScreenViewResponse } from '../../domain/results/screenViews';

const POLL_MS = 5000;
/** One or two failed requests cause no warning. */
const STALE_MS = 15_000;

/** Failed requests are repeated, because a display may start before the backend. */
export function useEventScreens(event_token: string | undefined) {
  const { data, previousData, loading, error, refetch } = useQuery(
    GetEventScreensDocument,
    event_token ? { variables: { event_token }, fetchPolicy: 'cache-and-network' } : skipToken,
  );
  useEffect(() => {
    // A new timer starts each time loading ends with an error, and the cleanup clears it, so at
    // most one retry is waiting.
    if (!error || loading) return;
    const timer = setTimeout(() => void refetch().catch(() => undefined), POLL_MS);
    return () => clearTimeout(timer);
  }, [error, loading, refetch]);
  return { screens: (data ?? previousData)?.getEventScreens ?? null, loading };
}

/** After a failed request, the last data is kept. */
export function useScreenView(event_token: string | undefined, screen_token: string | undefined) {
  const client = useApolloClient();
  /** Undefined until the first response or failure. */
  const [shown, setShown] = useState<ScreenViewResponse | null>();
  const [staleSince, setStaleSince] = useState<number | null>(null);

  useEffect(() => {
    if (!event_token || !screen_token) return;
    let isCancelled = false;
    let isRequesting = false;
    let respondedAt = Date.now();
    let known_version: string | undefined;

    const poll = async () => {
      // This check comes before the one for a pending request, so a request that hangs still leads
      // to a warning. The limit is strict: a response at 0.2 s is 14.8 s old at the 15 s tick, so
      // `staleSince` is set at the 20 s tick.
      if (Date.now() - respondedAt > STALE_MS) setStaleSince(respondedAt);
      if (isRequesting) return;
      isRequesting = true;
      const variables = { event_token, screen_token, known_version };
      const response = await client
        .query({ query: GetScreenViewDocument, variables, fetchPolicy: 'no-cache' })
        .catch(() => null);
      isRequesting = false;
      if (isCancelled) return;
      // A failure before the first response turns undefined into null, which ends the loading
      // state.
      if (!response) return setShown((last) => last ?? null);
      respondedAt = Date.now();
      setStaleSince(null);
      const fresh = parseJsonObject<ScreenViewResponse>(response.data?.getScreenView);
      if (fresh?.unchanged) return;
      known_version = fresh?.version;
      setShown(fresh);
    };

    void poll();
    const timer = setInterval(() => void poll(), POLL_MS);
    return () => {
      isCancelled = true;
      clearInterval(timer);
    };
  }, [client, event_token, screen_token]);

  const { screen, view, event } = shown ?? {};
  return { screen, view, event, loading: shown === undefined, staleSince };
}
