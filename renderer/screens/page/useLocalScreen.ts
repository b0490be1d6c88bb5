import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useEffect, useMemo, useState } from 'react';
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
  const [text, setText] = useState<string | null>();
  const [staleSince, setStaleSince] = useState<number | null>(null);

  useEffect(() => {
    if (!event_token || !screen_token) return;
    let isOver = false;
    let isAsking = false;
    let answeredAt = Date.now();

    const poll = async () => {
      if (Date.now() - answeredAt > STALE_MS) setStaleSince(answeredAt);
      if (isAsking) return;
      isAsking = true;
      const variables = { event_token, screen_token };
      const answer = await client
        .query({ query: GetScreenViewDocument, variables, fetchPolicy: 'no-cache' })
        .catch(() => null);
      isAsking = false;
      if (isOver) return;
      if (!answer) return setText((last) => last ?? null);
      answeredAt = Date.now();
      setStaleSince(null);
      setText(answer.data?.getScreenView ?? null);
    };

    void poll();
    const timer = setInterval(() => void poll(), POLL_MS);
    return () => {
      isOver = true;
      clearInterval(timer);
    };
  }, [client, event_token, screen_token]);

  const answer = useMemo(() => parseJsonAnswer<ScreenViewAnswer>(text), [text]);
  return { view: answer?.view, event: answer?.event, loading: text === undefined, staleSince };
}
