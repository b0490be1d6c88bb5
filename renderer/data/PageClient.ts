import { ApolloClient, type DocumentNode } from '@apollo/client';
import { getOperationAST } from 'graphql';
import type * as documents from './generated/graphql';

/**
 * The name of a generated operation. Code of the first screen uses names, because importing the documents would load
 * those of all other screens too.
 */
export type OperationName = NameOf<keyof typeof documents>;
type NameOf<Export> = Export extends `${infer Name}Document` ? Name : never;

/**
 * Apollo's client, with two differences:
 * - A query sent after a change never shares the response to an earlier request.
 * - A document in a refetch list refetches every active query with the same operation name. Apollo compares the whole
 *   document, so it would miss the variants of an operation (`operations/variants/`) and warn about inactive queries.
 */
export class PageClient extends ApolloClient {
  constructor(options: ApolloClient.Options) {
    super({ queryDeduplication: false, ...options });
    const mutate = this.mutate as (options: ApolloClient.MutateOptions) => unknown;
    this.mutate = ((mutation: ApolloClient.MutateOptions) => {
      const { refetchQueries: list } = mutation;
      // Evaluated after the mutation, because a new screen may have opened in the meantime.
      return mutate(
        Array.isArray(list) ? { ...mutation, refetchQueries: () => this.#selectActive(list) } : mutation,
      );
    }) as ApolloClient['mutate'];
  }

  override refetchQueries: ApolloClient['refetchQueries'] = (options) => {
    const { include } = options;
    return super.refetchQueries(
      Array.isArray(include) ? { ...options, include: this.#selectActive(include) } : options,
    );
  };

  #selectActive<Entry>(list: Entry[]): (Entry | string)[] {
    const names = new Set([...this.getObservableQueries('all')].map(({ queryName }) => queryName));
    return list.flatMap<Entry | string>((entry) => {
      const name = isDocument(entry) ? getOperationAST(entry)?.name?.value : undefined;
      if (name === undefined) return [entry];
      return names.has(name) ? [name] : [];
    });
  }
}

function isDocument(entry: unknown): entry is DocumentNode {
  return typeof entry === 'object' && entry !== null && 'definitions' in entry;
}
