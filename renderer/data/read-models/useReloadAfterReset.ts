import { useSubscription } from '@apollo/client/react';
import { useRef, useState } from 'react';
import type { Query } from '../../domain/generated/records';
import type { RaceScope } from '../../domain/contracts/readModels';
import { RaceResetDocument } from '../generated/graphql';

interface Reload {
  /** Queries whose cached results are removed. */
  staleQueries: readonly (keyof Query)[];
  forget: () => void;
  /** Must not reject. */
  refetch: () => Promise<unknown>;
}

/** Also reloads after a reset in another window. Returns whether the race is still loading. */
export function useReloadAfterReset(
  { event_token, race_token }: RaceScope,
  { staleQueries, forget, refetch }: Reload,
): boolean {
  const [resetting, setResetting] = useState(false);
  const generation = useRef(0);

  useSubscription(RaceResetDocument, {
    // Omits `race_token`, because a reset of the whole event names no race.
    variables: { event_token },
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: ({ data, client }) => {
      const reset = data.data?.raceReset;
      if (reset?.event_token !== event_token) return;
      if (reset.race_token && reset.race_token !== race_token) return;

      const current = ++generation.current;
      setResetting(true);
      forget();
      for (const fieldName of staleQueries) {
        client.cache.evict({ id: 'ROOT_QUERY', fieldName });
      }
      client.cache.gc();
      void refetch().then(() => {
        if (generation.current === current) setResetting(false);
      });
    },
  });
  return resetting;
}
