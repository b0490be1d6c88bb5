import { ApolloLink, InMemoryCache, Observable, type ApolloCache, type ApolloClient } from '@apollo/client';
import { SchemaLink } from '@apollo/client/link/schema';
import { buildSchema, OperationTypeNode } from 'graphql';
import { readdirSync, readFileSync } from 'node:fs';
import { PageClient } from '../data/PageClient';

const schemaFolder = 'backend/schema';
const schemaTexts = readdirSync(schemaFolder).map((file) => readFileSync(`${schemaFolder}/${file}`, 'utf8'));
const schema = buildSchema(schemaTexts.join('\n'));

type Resolvers = Record<string, (args: Record<string, unknown>) => unknown>;

export class FakeBackend {
  readonly requests: string[] = [];
  readonly client: ApolloClient;
  readonly #subscribers = new Map<string, ((data: object) => void)[]>();

  constructor(resolvers: Resolvers, cache: ApolloCache = new InMemoryCache()) {
    const requestLog = new ApolloLink((operation, forward) => {
      this.requests.push(operation.operationName ?? '');
      return forward(operation);
    });
    const messages = new ApolloLink(
      ({ operationName = '' }) =>
        new Observable((observer) => {
          const subscribers = this.#subscribers.get(operationName) ?? [];
          this.#subscribers.set(operationName, [...subscribers, (data) => observer.next({ data })]);
        }),
    );
    const link = ApolloLink.split(
      ({ operationType }) => operationType === OperationTypeNode.SUBSCRIPTION,
      messages,
      new SchemaLink({ schema, rootValue: resolvers }),
    );
    this.client = new PageClient({ cache, link: requestLog.concat(link) });
  }

  send(operationName: string, data: object): void {
    for (const deliver of this.#subscribers.get(operationName) ?? []) deliver(data);
  }

  count(operationName: string): number {
    return this.requests.filter((name) => name === operationName).length;
  }
}
