import type { ApolloLink } from '@apollo/client';
import { CombinedGraphQLErrors } from '@apollo/client/errors';
import { ErrorLink } from '@apollo/client/link/error';
import { from, mergeMap, of } from 'rxjs';
import { replaceRefusedToken } from '../session/authSession';

/**
 * Repeats a refused operation once with a renewed token. A token that looks valid on this computer may have expired by
 * the server's clock.
 */
export function createRenewalLink(): ApolloLink {
  return new ErrorLink(({ error, result, operation, forward }) => {
    const isRefused =
      CombinedGraphQLErrors.is(error) && error.errors.some(({ message }) => message === 'NotAuthorized');
    if (!isRefused || !result) return;
    const { headers } = operation.getContext() as { headers?: { Authorization?: string } };
    return from(replaceRefusedToken(headers?.Authorization ?? '')).pipe(
      mergeMap((isReplaced) => (isReplaced ? forward(operation) : of(result))),
    );
  });
}
