import { useQuery, useSubscription } from '@apollo/client/react';
import { useMemo, useState, type RefObject } from 'react';
import {
  GetTeamCupsDocument,
  GetTeamCupStateDocument,
  RaceResetDocument,
} from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import type { TeamCup } from '../../domain/generated/records';
import type { TeamCupState } from '../../domain/results/teamCupStandings';
import { raceTokensOf } from '../../domain/rules/teamCup';
import { useCupFlowCorrelation } from './diagnostics/useCupFlowCorrelation';
import {
  buildResetPendingTeamCupState,
  isTeamCupReadPending,
  selectTeamCupReadState,
  type RememberedCupState,
} from './teamCupReadState';
import { useCupRefresh } from './useCupRefresh';

const REFRESH_ON_MOUNT = { fetchPolicy: 'cache-and-network', nextFetchPolicy: 'cache-first' } as const;

/** Refetches the standings when they change. `root` is the page element that shows them. */
export function useTeamCupState(
  event_token: string,
  team_cup_id: string,
  root: RefObject<HTMLElement | null>,
) {
  const cups = useQuery(GetTeamCupsDocument, { variables: { event_token }, ...REFRESH_ON_MOUNT });
  const listedCup: TeamCup | undefined = (cups.data ?? cups.previousData)?.getTeamCups?.find(
    ({ id }) => id === team_cup_id,
  );

  const variables = { event_token, team_cup_id };
  const { data, loading, error, ...query } = useQuery(GetTeamCupStateDocument, {
    variables,
    ...REFRESH_ON_MOUNT,
  });
  const incoming = useMemo(() => parseJsonObject<TeamCupState>(data?.getTeamCupState), [data]);
  /** Never rejects, because `error` reports the failure. */
  const refetch = () => query.refetch().catch(() => null);

  const [previous, setPrevious] = useState<RememberedCupState | null>(null);
  const { state, remember, refreshing } = selectTeamCupReadState({
    eventToken: event_token,
    cupId: team_cup_id,
    expectedCup: listedCup,
    incoming,
    previous,
    loading,
    error: error !== undefined,
  });
  const [rememberedResponse, setRememberedResponse] = useState<TeamCupState | null>(null);
  if (remember && (rememberedResponse !== incoming || remember.scopeKey !== previous?.scopeKey)) {
    setRememberedResponse(incoming);
    setPrevious(remember);
  }

  const cup = listedCup ?? state?.teamCup ?? null;
  const raceTokens = state?.raceTokens ?? raceTokensOf(cup).sort();
  useCupRefresh({ event_token, raceTokens, isPending: isTeamCupReadPending(incoming), refetch });
  useCupFlowCorrelation(query.observable, data, state, root);

  useSubscription(RaceResetDocument, {
    // A reset of the whole event has no race token.
    variables: { event_token },
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: ({ data: message, client }) => {
      const reset = message.data?.raceReset;
      if (reset?.event_token !== event_token) return;
      if (reset.race_token && raceTokens.length > 0 && !raceTokens.includes(reset.race_token)) return;
      setPrevious(null);
      const getTeamCupState = state && JSON.stringify(buildResetPendingTeamCupState(state));
      client.writeQuery({ query: GetTeamCupStateDocument, variables, data: { getTeamCupState } });
      void refetch();
    },
  });

  return { cup, listedCup, state, raceTokens, refreshing, hasFailed: error !== undefined, refetch };
}
