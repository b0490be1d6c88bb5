import { GraphQLError, type GraphQLResolveInfo } from 'graphql';
import type { VerifiedToken } from '../user-pool/tokens';

/** The third argument of every resolver. */
export type CloudContext = {
  /** The owner of the request's ID token. */
  caller: VerifiedToken | null;
  /** As sent, valid or not. */
  idToken: string;
  /** The key of the caller's company. */
  company: string | null;
  hasPublicKey: boolean;
};

export interface OfEvent {
  event_token: string;
}

/** Each resolver names the type of its own arguments. */
type CloudResolver = (root: unknown, args: never, context: CloudContext, info: GraphQLResolveInfo) => unknown;

export type CloudResolvers = Partial<
  Record<'Query' | 'Mutation' | 'Subscription', Record<string, CloudResolver>>
>;

/** The signed-in caller's company; one that a request names must be it. */
export function companyOf({ company }: CloudContext, named?: string | null): string {
  if (!company || (named && named !== company)) throw new GraphQLError('NotAuthorized');
  return company;
}
