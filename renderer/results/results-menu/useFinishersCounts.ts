import { useQuery, useSubscription } from '@apollo/client/react';
import { GetResultsMenuSummaryDocument, RaceResetDocument } from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import { PARTICIPANTS_REFETCH_MIN_INTERVAL_MS } from '../../domain/stores/passingEvents';
import { useRefetchInMenu } from '../../tabs/useRefetchInMenu';

interface ResultsMenuSummary {
  races?: { race_token?: string; finishers_count?: unknown }[];
}

/** Refetches the numbers of finishers after new passings and after a race is reset. */
export function useFinishersCounts(event_token: string) {
  const { data, refetch } = useQuery(GetResultsMenuSummaryDocument, {
    variables: { event_token },
    fetchPolicy: 'cache-and-network',
  });
  useSubscription(RaceResetDocument, {
    variables: { event_token },
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: () => void refetch().catch(() => undefined),
  });
  useRefetchInMenu({ event_token, race_token: null }, PARTICIPANTS_REFETCH_MIN_INTERVAL_MS, refetch);

  const races = parseJsonObject<ResultsMenuSummary>(data?.getResultsMenuSummary)?.races;
  const counted = Array.isArray(races) ? races : [];
  return (raceToken: string | null | undefined) =>
    Number(counted.find((race) => race.race_token === raceToken)?.finishers_count) || 0;
}
