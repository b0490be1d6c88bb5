import { GraphQLError, type GraphQLResolveInfo } from 'graphql';
import type { VerifiedToken } from '../user-pool/tokens';

/** The third argument of every resolver. */
export type CloudContext = {
  caller: VerifiedToken | null;
  /** The token as it was sent, valid or not. */
  idToken: string;
  company: string | null;
  hasPublicKey: boolean;
};

export interface OfEvent {
  event_token: string;
}

/** Each resolver declares the type of its own arguments. */
type CloudResolver = (root: unknown, args: never, context: CloudContext, info: GraphQLResolveInfo) => unknown;

export type CloudResolvers = Partial<
  Record<'Query' | 'Mutation' | 'Subscription', Record<string, CloudResolver>>
>;

/** Throws if the request names another company. */
export function companyOf({ company }: CloudContext, named?: string | null): string {
  if (!company || (named && named !== company)) throw new GraphQLError('NotAuthorized');
  return company;
}
