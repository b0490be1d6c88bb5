/*
 * Loads the screens of an event and finds the one from the link, with two separate rules for
 * retries. A failed request is repeated for as long as it fails, while an answer without the
 * screen leads to at most two more requests. The search counts as pending until these are used up.
 */
import { useQuery } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import { GetEventScreensDocument } from '../../data/generated/variants/graphql';

/** Somebody may open a link before its screen has reached the cloud. */
const SCREEN_LOOKUP_RETRY_DELAYS_MS = [750, 1750];
/** Nobody operates a display, so failed requests are repeated automatically. */
const FAILURE_RETRY_MS = 5000;

export function useCloudScreenList(event_token: string, screenToken: string) {
  const { data, loading, error, refetch } = useQuery(GetEventScreensDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
    notifyOnNetworkStatusChange: true,
  });
  const screens = data?.getEventScreens;
  const screen = screens?.find(({ screen_token }) => screen_token === screenToken);
  // False again while a request is running. This change restarts the effect below, so another
  // failure sets a new timer.
  const hasFailed = !loading && (error !== undefined || !screens);

  useEffect(() => {
    if (!hasFailed) return;
    const timer = setTimeout(() => void refetch().catch(() => undefined), FAILURE_RETRY_MS);
    return () => clearTimeout(timer);
  }, [hasFailed, refetch]);

  const [retries, setRetries] = useState(0);
  // Undefined ends the search: the screen was found, the other effect handles a failure, or the
  // index is past the last delay.
  const delay = screen || hasFailed ? undefined : SCREEN_LOOKUP_RETRY_DELAYS_MS[retries];
  useEffect(() => {
    if (loading || delay === undefined) return;
    const timer = setTimeout(() => {
      refetch().catch(() => undefined);
      setRetries((count) => count + 1);
    }, delay);
    return () => clearTimeout(timer);
  }, [loading, delay, refetch]);

  return {
    screen,
    hasFailed,
    isPending: loading || delay !== undefined,
    reload: () => void refetch().catch(() => undefined),
  };
}
