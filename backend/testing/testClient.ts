import { parse, print, separateOperations } from 'graphql';
import { createClient } from 'graphql-ws';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import WebSocket from 'ws';
import type { Mutation, Query, Subscription } from '../../renderer/domain/generated/records';

type Roots = Query & Mutation;
type AnswerOf<Name extends string> =
  Uncapitalize<Name> extends keyof Roots ? NonNullable<Roots[Uncapitalize<Name>]> : unknown;
type MessageOf<Name extends string> =
  Uncapitalize<Name> extends keyof Subscription ? NonNullable<Subscription[Uncapitalize<Name>]> : unknown;

interface CallOptions {
  /** By default, the token of the test account. An empty string means that nobody is signed in. */
  idToken?: string;
  origin?: string;
}

export interface TestSubscription<Item> {
  received: Item[];
  /** Returns the next matching message, even if it arrived before this call. Fails after fifteen seconds. */
  next(matches?: (message: Item) => boolean): Promise<Item>;
  close(): void;
}

const documents = readDocuments(join(import.meta.dirname, '../../renderer/data/operations'));

function readDocuments(folder: string): Map<string, string> {
  const texts = readdirSync(folder)
    .filter((file) => file.endsWith('.graphql'))
    .map((file) => readFileSync(join(folder, file), 'utf8'));
  const operations = Object.entries(separateOperations(parse(texts.join('\n'))));
  return new Map(operations.map(([name, operation]) => [name, print(operation)]));
}

interface TestClientOptions {
  port: () => number;
  ownToken: string;
  failures: unknown[];
  /** Used to wait until a subscription is active. If missing, the client waits for a short time instead. */
  subscriberCount?: (name: keyof Subscription) => number;
}

/** Sends the same requests as the page. */
export function createTestClient({ port, ownToken, failures, subscriberCount }: TestClientOptions) {
  const clients = new Set<{ dispose(): void }>();

  function requestOf(
    name: string,
    variables: Record<string, unknown> = {},
    { idToken = ownToken, origin }: CallOptions = {},
  ) {
    const query = documents.get(name);
    if (!query) throw new Error(`The page has no document "${name}"`);
    const headers = {
      'Content-Type': 'application/json',
      Authorization: idToken,
      ...(origin && { Origin: origin }),
    };
    const body = JSON.stringify({ operationName: name, query, variables });
    return { url: `http://localhost:${port()}/graphql`, init: { method: 'POST', headers, body } };
  }

  /** Rejects with the message of a GraphQL error. */
  async function call<Name extends string>(
    name: Name,
    variables?: Record<string, unknown>,
    options?: CallOptions,
  ): Promise<AnswerOf<Name>> {
    const { url, init } = requestOf(name, variables, options);
    const response = await fetch(url, init);
    const answer = (await response.json()) as {
      data?: Record<string, unknown>;
      errors?: { message: string }[];
    };
    if (answer.errors?.[0]) throw new Error(answer.errors[0].message, { cause: failures.at(-1) });
    return Object.values(answer.data ?? {})[0] as AnswerOf<Name>;
  }

  /** Each subscription has its own socket. Resolves when it is active. */
  async function subscribe<Name extends string>(
    name: Name,
    variables: Record<string, unknown> = {},
    { idToken = ownToken, origin }: CallOptions = {},
  ): Promise<TestSubscription<MessageOf<Name>>> {
    class Socket extends WebSocket {
      constructor(url: string, protocols: string) {
        super(url, protocols, origin ? { headers: { origin } } : {});
      }
    }
    const client = createClient({
      url: `ws://localhost:${port()}/subscriptions`,
      webSocketImpl: Socket,
      connectionParams: { Authorization: idToken },
      lazy: false,
      retryAttempts: 0,
      onNonLazyError: () => undefined,
    });
    clients.add(client);
    const subscription = uncapitalized(name);
    const before = subscriberCount?.(subscription);
    const received: MessageOf<Name>[] = [];
    const waiting = new Set<() => void>();
    const close = client.subscribe<Record<string, MessageOf<Name>>>(
      { query: documents.get(name)!, operationName: name, variables },
      {
        next: ({ data }) => {
          received.push(Object.values(data ?? {})[0] as MessageOf<Name>);
          for (const check of waiting) check();
        },
        error: (error) => failures.push(error),
        complete: () => undefined,
      },
    );
    const next = (matches: (message: MessageOf<Name>) => boolean = () => true) =>
      new Promise<MessageOf<Name>>((resolve, reject) => {
        const timer = setTimeout(() => reject(new Error(`No message of ${name}`)), 15_000);
        const check = () => {
          const index = received.findIndex(matches);
          if (index < 0) return;
          clearTimeout(timer);
          waiting.delete(check);
          resolve(received.splice(index, 1)[0] as MessageOf<Name>);
        };
        waiting.add(check);
        check();
      });
    if (!subscriberCount) await pause(200);
    else while (subscriberCount(subscription) === before) await pause(5);
    return { received, next, close };
  }

  return {
    requestOf,
    call,
    subscribe,
    closeAll() {
      for (const client of clients) client.dispose();
    },
  };
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const uncapitalized = (name: string) => (name[0]!.toLowerCase() + name.slice(1)) as keyof Subscription;
