import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { parse, print, type OperationDefinitionNode } from 'graphql';
import { createClient } from 'graphql-ws';
import { exportJWK, generateKeyPair, SignJWT } from 'jose';
import WebSocket from 'ws';
import type { Mutation, Query, Subscription } from '../../renderer/domain/generated/records';
import type { LoadAccount } from '../server/accounts';
import { startBackend, type RunningBackend } from '../server/startBackend';
import { KeptRecords } from '../storage/keptRecords';

const USER_POOL = { issuer: 'http://localhost:9/test-pool', clientId: 'test-client' };
export const TEST_ACCOUNT = { email: 'timer@example.org', company_api_token: 'COMPANY1' };

type Roots = Query & Mutation;
type AnswerOf<Name extends string> =
  Uncapitalize<Name> extends keyof Roots ? NonNullable<Roots[Uncapitalize<Name>]> : unknown;
type MessageOf<Name extends string> =
  Uncapitalize<Name> extends keyof Subscription ? NonNullable<Subscription[Uncapitalize<Name>]> : unknown;

interface CallOptions {
  /** Default: the test account's; the empty text: nobody is signed in. */
  idToken?: string;
  origin?: string;
}

export interface TestSubscription<Item> {
  received: Item[];
  /** The first message that fits, also one that came before; fails after five seconds. */
  next(fits?: (message: Item) => boolean): Promise<Item>;
  close(): void;
}

/** The page's own documents, each by its operation name. */
const documents = readDocuments(join(import.meta.dirname, '../../renderer/data/operations'));

function readDocuments(folder: string): Map<string, string> {
  const texts = readdirSync(folder)
    .filter((file) => file.endsWith('.graphql'))
    .map((file) => readFileSync(join(folder, file), 'utf8'));
  const definitions = parse(texts.join('\n')).definitions;
  const fragments = definitions.filter((definition) => definition.kind === 'FragmentDefinition');
  const operations = definitions.filter(
    (definition): definition is OperationDefinitionNode => definition.kind === 'OperationDefinition',
  );
  return new Map(
    operations.map((operation) => {
      const used = fragments.filter((fragment) => print(operation).includes(`...${fragment.name.value}`));
      return [operation.name!.value, [operation, ...used].map(print).join('\n')];
    }),
  );
}

const keys = generateKeyPair('RS256', { extractable: true });

/** An ID token as the user pool signs it. */
export async function signTestToken(email = TEST_ACCOUNT.email, expiresAt: string | number = '1h') {
  return new SignJWT({ email, email_verified: true, token_use: 'id' })
    .setProtectedHeader({ alg: 'RS256', kid: 'test' })
    .setSubject(`subject of ${email}`)
    .setIssuer(USER_POOL.issuer)
    .setAudience(USER_POOL.clientId)
    .setIssuedAt()
    .setExpirationTime(expiresAt)
    .sign((await keys).privateKey);
}

interface TestBackendOptions {
  /** False: a profile in which nobody has signed in yet. */
  hasOwner?: boolean;
  loadAccount?: LoadAccount;
}

/** A real backend on a free port, with a database of its own in a temporary folder. */
export async function startTestBackend(options: TestBackendOptions = {}) {
  const { hasOwner = true, loadAccount = () => Promise.reject(new Error('offline')) } = options;
  const dataFolder = mkdtempSync(join(tmpdir(), 'tvk-backend-'));
  const records = new KeptRecords(dataFolder);
  if (hasOwner) records.write('user_info', TEST_ACCOUNT);
  const publicKey = { ...(await exportJWK((await keys).publicKey)), kid: 'test', alg: 'RS256' };
  records.write('user_pool_keys', { keys: [publicKey] });

  const ownToken = await signTestToken();
  const failures: unknown[] = [];
  const start = (port: number) =>
    startBackend({
      dataFolder,
      port,
      userPool: USER_POOL,
      loadAccount,
      log: { info: () => undefined, error: (_message, error) => failures.push(error) },
    });
  let running: RunningBackend = await start(0);
  const clients = new Set<{ dispose(): void }>();

  /** Sends one of the page's documents and answers its root field; a GraphQL error rejects with its message. */
  async function call<Name extends string>(
    name: Name,
    variables: Record<string, unknown> = {},
    { idToken = ownToken, origin }: CallOptions = {},
  ): Promise<AnswerOf<Name>> {
    const query = documents.get(name);
    if (!query) throw new Error(`The page has no document "${name}"`);
    const response = await fetch(`http://localhost:${running.port}/graphql`, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Authorization: idToken,
        ...(origin && { Origin: origin }),
      },
      body: JSON.stringify({ operationName: name, query, variables }),
    });
    const answer = (await response.json()) as {
      data?: Record<string, unknown>;
      errors?: { message: string }[];
    };
    if (answer.errors?.[0]) throw new Error(answer.errors[0].message, { cause: failures.at(-1) });
    return Object.values(answer.data ?? {})[0] as AnswerOf<Name>;
  }

  /** Opens one of the page's subscriptions on a socket of its own; ready when this resolves. */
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
      url: `ws://localhost:${running.port}/subscriptions`,
      webSocketImpl: Socket,
      connectionParams: { Authorization: idToken },
      lazy: false,
      onNonLazyError: () => undefined,
    });
    clients.add(client);
    const subscription = uncapitalized(name);
    const before = running.publisher.subscriberCount(subscription);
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
    const next = (fits: (message: MessageOf<Name>) => boolean = () => true) =>
      new Promise<MessageOf<Name>>((resolve, reject) => {
        const timer = setTimeout(() => reject(new Error(`No message of ${name}`)), 5000);
        const check = () => {
          const index = received.findIndex(fits);
          if (index < 0) return;
          clearTimeout(timer);
          waiting.delete(check);
          resolve(received.splice(index, 1)[0] as MessageOf<Name>);
        };
        waiting.add(check);
        check();
      });
    while (running.publisher.subscriberCount(subscription) === before)
      await new Promise((resolve) => setTimeout(resolve, 5));
    return { received, next, close };
  }

  return {
    dataFolder,
    /** What went wrong inside, for a test that fails. */
    failures,
    get backend() {
      return running;
    },
    call,
    subscribe,
    /** Ends the backend in order and starts it again on the same port and data. */
    async restart() {
      await running.close();
      // Lets `fetch` notice that its kept connections have ended.
      await new Promise((resolve) => setTimeout(resolve, 20));
      running = await start(running.port);
    },
    async stop() {
      for (const client of clients) client.dispose();
      await running.close();
      rmSync(dataFolder, { recursive: true });
    },
  };
}

const uncapitalized = (name: string) => (name[0]!.toLowerCase() + name.slice(1)) as keyof Subscription;
export type TestBackend = Awaited<ReturnType<typeof startTestBackend>>;
