import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { GetEventScreensDocument, GetScreenViewDocument } from '../../data/generated/graphql';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import type { ScreenViewAnswer } from '../../domain/results/screenViews';

const POLL_MS = 5000;
/** A request or two may get lost without anybody being told. */
const STALE_MS = 15_000;

/** The event's screens. A display may start before the backend: it asks until it is answered. */
export function useEventScreens(event_token: string | undefined) {
  const { data, previousData, loading, error, refetch } = useQuery(
    GetEventScreensDocument,
    event_token ? { variables: { event_token }, fetchPolicy: 'cache-and-network' } : skipToken,
  );
  useEffect(() => {
    if (!error || loading) return;
    const timer = setTimeout(() => void refetch().catch(() => undefined), POLL_MS);
    return () => clearTimeout(timer);
  }, [error, loading, refetch]);
  return { screens: (data ?? previousData)?.getEventScreens ?? null, loading };
}

/** A screen's view, asked for every few seconds. After a request that fails the last one stays. */
export function useScreenView(event_token: string | undefined, screen_token: string | undefined) {
  const client = useApolloClient();
  /** Undefined until the first request has ended. */
  const [shown, setShown] = useState<ScreenViewAnswer | null>();
  const [staleSince, setStaleSince] = useState<number | null>(null);

  useEffect(() => {
    if (!event_token || !screen_token) return;
    let isOver = false;
    let isAsking = false;
    let answeredAt = Date.now();
    let known_version: string | undefined;

    const poll = async () => {
      if (Date.now() - answeredAt > STALE_MS) setStaleSince(answeredAt);
      if (isAsking) return;
      isAsking = true;
      const variables = { event_token, screen_token, known_version };
      const answer = await client
        .query({ query: GetScreenViewDocument, variables, fetchPolicy: 'no-cache' })
        .catch(() => null);
      isAsking = false;
      if (isOver) return;
      if (!answer) return setShown((last) => last ?? null);
      answeredAt = Date.now();
      setStaleSince(null);
      const fresh = parseJsonAnswer<ScreenViewAnswer>(answer.data?.getScreenView);
      if (fresh?.unchanged) return;
      known_version = fresh?.version;
      setShown(fresh);
    };

    void poll();
    const timer = setInterval(() => void poll(), POLL_MS);
    return () => {
      isOver = true;
      clearInterval(timer);
    };
  }, [client, event_token, screen_token]);

  const { screen, view, event } = shown ?? {};
  return { screen, view, event, loading: shown === undefined, staleSince };
}
