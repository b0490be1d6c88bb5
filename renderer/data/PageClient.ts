import { ApolloClient, type DocumentNode } from '@apollo/client';
import { getOperationAST } from 'graphql';
import type * as documents from './generated/graphql';

/**
 * The name of a generated operation, checked by the compiler. For the long lists of the first screen, which would
 * otherwise bring the documents of all other screens with them. A `refetchQueries` list names documents.
 */
export type OperationName = NameOf<keyof typeof documents>;
type NameOf<Export> = Export extends `${infer Name}Document` ? Name : never;

/**
 * Apollo's client, with two differences. A request from before a change never answers for one after it. And a document
 * in a refetch list stands for every query of its name: Apollo compares the whole text, so it would miss an operation's
 * second document (`operations/variants/`) and warn of those not in use.
 */
export class PageClient extends ApolloClient {
  constructor(options: ApolloClient.Options) {
    super({ queryDeduplication: false, ...options });
    const mutate = this.mutate as (options: ApolloClient.MutateOptions) => unknown;
    this.mutate = ((mutation: ApolloClient.MutateOptions) => {
      const { refetchQueries: list } = mutation;
      // Looked up when the answer is there: a screen may have opened meanwhile.
      return mutate(
        Array.isArray(list) ? { ...mutation, refetchQueries: () => this.#inUse(list) } : mutation,
      );
    }) as ApolloClient['mutate'];
  }

  override refetchQueries: ApolloClient['refetchQueries'] = (options) => {
    const { include } = options;
    return super.refetchQueries(
      Array.isArray(include) ? { ...options, include: this.#inUse(include) } : options,
    );
  };

  #inUse<Entry>(list: Entry[]): (Entry | string)[] {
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
