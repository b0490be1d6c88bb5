import { GraphQLError } from 'graphql';
import type { PublicationKind } from '../../renderer/domain/contracts/publicLists';
import { CloudUnavailable } from '../cloud/cloudClient';
import { isPublished } from '../cloud/publication/publications';
import { sendPublicEvent } from '../cloud/publication/publicCopy';
import type { Resolvers } from '../generated/resolvers';
import type { PodiumChoice } from '../readmodels/publicLists';
import { Refusal, type RefusalReason } from '../refusals';
import { eventOf, type BackendContext } from './backendContext';
import { eventWithCup } from './teamCups';

const NOT_PUBLISHED: RefusalReason = 'EventNotPublished';
const NO_CLOUD: RefusalReason =
  'The event cannot be published: this computer is not connected to the cloud service.';

interface ListArguments extends PodiumChoice {
  event_token: string;
  /** If missing, all races are published. */
  race_token?: string | null;
}

/** Returns the reason for a refusal as a string, because the page shows it. */
const publishByHand =
  (kind: PublicationKind, nothingToPublish: RefusalReason) =>
  async (_root: unknown, { event_token, race_token, ...podium }: ListArguments, context: BackendContext) => {
    const store = eventOf(context, event_token);
    if (!isPublished(store)) return NOT_PUBLISHED;
    const races = race_token ? [race_token] : [...store.races.keys()];
    if (race_token && !store.races.has(race_token)) return nothingToPublish;
    try {
      const isSent = await context.backend.publications.publishByHand(store, kind, races, podium);
      return isSent ? 'SUCCESS' : nothingToPublish;
    } catch (error) {
      if (error instanceof GraphQLError) return error.message;
      throw error;
    }
  };

export const publicationResolvers: Resolvers = {
  Query: {
    getAutoPublicationStatus: (_root, { event_token }, context) =>
      context.backend.publications.statusOf(eventOf(context, event_token)),
  },
  Mutation: {
    // The page saves the event's status afterwards.
    publishEvent: async (_root, { event_token }, context) => {
      const answer = await sendPublicEvent(context.backend.cloud, eventOf(context, event_token)).then(
        (slug) => ({ description: 'SUCCESS', payload: slug }),
        (error: Error) => ({
          description: error.message,
          details: error instanceof CloudUnavailable ? NO_CLOUD : error.message,
        }),
      );
      return JSON.stringify(answer);
    },

    updatePublication: async (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      if (!isPublished(store)) throw new Refusal(NOT_PUBLISHED);
      await sendPublicEvent(context.backend.cloud, store);
      return 'SUCCESS';
    },

    makeAthletesPublicationWithCore: publishByHand('participants', 'NoParticipantsToPublish'),
    makeProgressPublicationWithCore: publishByHand('progress', 'NoProgressToPublish'),
    makeResultsPublicationWithCore: publishByHand('results', 'NoResultsToPublish'),

    makeTeamCupPublicationWithCore: async (_root, { event_token, team_cup_id }, context) => {
      const store = eventWithCup(context, event_token, team_cup_id);
      if (!isPublished(store)) throw new Refusal(NOT_PUBLISHED);
      const isSent = await context.backend.publications.publishTeamCup(store, team_cup_id);
      return isSent ? 'SUCCESS' : ('NoResultsToPublish' satisfies RefusalReason);
    },
  },
};
