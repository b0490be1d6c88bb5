/*
 * Answers the GraphQL requests with which signed-in users read and register their account and
 * record a login. The email argument serves only as a check against the verified caller.
 * `ownUserId` makes that check and returns the caller's user id, which the lookups and updates
 * then use. The queries need an account that `registerUser` has created before.
 */
import { GraphQLError } from 'graphql';
import type { PoolUsers } from '../user-pool/poolUsers';
import type { Accounts } from './accounts';
import type { CloudContext } from './cloudContext';

interface EmailArguments {
  email: string;
}

/** Callers can access only their own account. */
export function createAccountResolvers(users: PoolUsers, accounts: Accounts) {
  function ownUserId({ email }: EmailArguments, { caller }: CloudContext): string {
    if (!caller) throw new GraphQLError('VERIFIED_SIGN_IN_REQUIRED');
    // Capitals and outer spaces in the argument do not matter, but the caller's email must already
    // be in lower case to match.
    if (caller.email !== email.trim().toLowerCase()) throw new GraphQLError('NotAuthorized');
    return caller.userId;
  }

  function ownAccount(args: EmailArguments, context: CloudContext) {
    const account = accounts.find(ownUserId(args, context));
    if (!account) throw new GraphQLError('UserNotFound');
    return account;
  }

  return {
    Query: {
      getUserInfoByEmail(_: unknown, args: EmailArguments, context: CloudContext) {
        // The metadata is stored as JSON text, so it is taken out here and returned parsed. It
        // stays null if no login has been recorded.
        const { last_login_meta, ...account } = ownAccount(args, context);
        return {
          ...account,
          user_type: 'OWNER',
          is_platform_admin: accounts.isPlatformAdmin(account.email),
          last_login_meta: last_login_meta && (JSON.parse(last_login_meta) as unknown),
        };
      },
      getUserByCredentials(_: unknown, args: EmailArguments, context: CloudContext) {
        const { user_id, email, company_api_token } = ownAccount(args, context);
        return {
          id: user_id,
          email,
          cognito_id: user_id,
          authenticated_cognito_id: user_id,
          company_api_token,
        };
      },
    },
    Mutation: {
      registerUser(_: unknown, args: EmailArguments, context: CloudContext) {
        // Reads the user pool and not the accounts, because the account may not exist yet.
        // Repeating the call changes nothing and still returns SUCCESS.
        const user = users.find(ownUserId(args, context));
        if (!user) throw new GraphQLError('VERIFIED_SIGN_IN_REQUIRED');
        accounts.register(user);
        return 'SUCCESS';
      },
      registerLoginMetadata(
        _: unknown,
        { email, metadata }: EmailArguments & { metadata: unknown },
        context: CloudContext,
      ) {
        accounts.recordLogin(ownUserId({ email }, context), metadata);
        return 'SUCCESS';
      },
    },
  };
}
