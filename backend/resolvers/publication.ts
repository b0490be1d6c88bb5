import { GraphQLError } from 'graphql';
import type { PublicationRuntime } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { eventOf, type BackendContext } from './backendContext';

const AT_REST: PublicationRuntime = {
  dirty: false,
  dirty_reasons: [],
  dirty_mark_count: 0,
  affected_count: 0,
  affected_race_tokens: [],
  is_publishing: false,
  has_pending_publication: false,
  publish_count: 0,
  auto_publish_count: 0,
  manual_publish_count: 0,
};

const CLOUD_UNAVAILABLE = 'CloudUnavailable';

/** Publishing needs the cloud: some screens show a refusal that is answered, others only an error. */
function refuse(_root: unknown, { event_token }: { event_token: string }, context: BackendContext): string {
  eventOf(context, event_token);
  return CLOUD_UNAVAILABLE;
}

function refuseWithError(
  _root: unknown,
  { event_token }: { event_token: string },
  context: BackendContext,
): never {
  eventOf(context, event_token);
  throw new GraphQLError(CLOUD_UNAVAILABLE);
}

export const publicationResolvers: Resolvers = {
  Query: {
    getAutoPublicationStatus: (_root, { event_token }, context) => {
      eventOf(context, event_token);
      return { event_token, participants: AT_REST, progress: AT_REST, results: AT_REST };
    },
  },
  Mutation: {
    publishEvent: (_root, { event_token }, context) => {
      eventOf(context, event_token);
      return JSON.stringify({
        description: CLOUD_UNAVAILABLE,
        details: 'The event cannot be published: this computer is not connected to the cloud service.',
      });
    },
    updatePublication: refuseWithError,
    makeTeamCupPublicationWithCore: refuseWithError,
    makeAthletesPublicationWithCore: refuse,
    makeProgressPublicationWithCore: refuse,
    makeResultsPublicationWithCore: refuse,
  },
};
