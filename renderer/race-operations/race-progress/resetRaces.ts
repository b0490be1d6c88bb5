import type { ApolloClient } from '@apollo/client';
import { ResetRaceDocument } from '../../data/generated/graphql';
import { clearPassingStores } from '../../data/live/livePassings';
import { isMutationSuccess } from '../../data/mutationResults';
import { errorMessage } from '../../domain/formats/errorMessage';
import { refetchRace } from './useProcessPassings';

interface ResetOutcome {
  resetTokens: string[];
  /** One entry for each race that was not reset: the error of its request, or null if the backend refused. */
  failures: (string | null)[];
}

/** Continues if one of the races cannot be reset. Then clears the page's passings of the races that were reset. */
export async function resetRaces(
  client: ApolloClient,
  event_token: string,
  raceTokens: readonly string[],
): Promise<ResetOutcome> {
  const outcome: ResetOutcome = { resetTokens: [], failures: [] };
  for (const race_token of new Set(raceTokens)) {
    try {
      const { data } = await client.mutate({
        mutation: ResetRaceDocument,
        variables: { event_token, race_token },
      });
      if (isMutationSuccess(data?.resetRace)) outcome.resetTokens.push(race_token);
      else outcome.failures.push(null);
    } catch (error) {
      outcome.failures.push(errorMessage(error) || null);
    }
  }
  if (outcome.resetTokens.length === 0) return outcome;

  for (const raceToken of outcome.resetTokens) clearPassingStores(event_token, raceToken);
  void refetchRace(client);
  return outcome;
}
