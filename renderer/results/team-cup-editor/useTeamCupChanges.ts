import { useApolloClient, useMutation } from '@apollo/client/react';
import { stripTypename } from '@apollo/client/utilities';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  DeleteTeamCupDocument,
  GetTeamCupsDocument,
  GetTeamCupsSummaryDocument,
  SaveTeamCupDocument,
} from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationResults';
import { refreshPublicationSoon } from '../../data/publication/publicationRefresh';
import type { TeamCup } from '../../domain/generated/records';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';

/** The promises resolve once the lists of cups are refetched, and reject if the change fails. */
export function useTeamCupChanges(event_token: string) {
  const client = useApolloClient();
  const isPublished = useAppConfiguration().eventConfig?.status === EVENT_STATUS.PUBLISHED;
  const variables = { event_token };
  const options = {
    refetchQueries: [GetTeamCupsDocument, GetTeamCupsSummaryDocument].map((query) => ({ query, variables })),
    awaitRefetchQueries: true,
  };
  const [save] = useMutation(SaveTeamCupDocument, options);
  const [remove] = useMutation(DeleteTeamCupDocument, options);

  return {
    saveTeamCup: async (cup: TeamCup): Promise<void> => {
      await save({ variables: { event_token, team_cup: stripTypename(cup) } });
    },
    deleteTeamCup: async (team_cup_id: string): Promise<void> => {
      const result = (await remove({ variables: { event_token, team_cup_id } })).data?.deleteTeamCup;
      if (!isMutationSuccess(result)) throw new Error(result ?? '');
      if (isPublished) refreshPublicationSoon(client, event_token);
    },
  };
}
