import { GraphQLError } from 'graphql';
import { Refusal } from '../refusals';

/** Without a good line, what is stored here has to serve soon. */
const PATIENCE_MS = 5000;

/** The cloud could not be asked, or its answer not be read. Thrown in a resolver, it is the operation's refusal. */
export class CloudUnavailable extends Refusal<'CloudUnavailable'> {
  constructor() {
    super('CloudUnavailable');
  }
}

interface AskOptions {
  /** The caller's; without one the owner's, for what the backend does by itself. */
  idToken?: string;
  patienceMs?: number;
}

interface Answer<Value> {
  data?: Record<string, Value> | null;
  errors?: { message: string }[];
}

/** The backend's one way to the cloud's GraphQL service. */
export class CloudClient {
  constructor(
    private readonly graphqlUrl: string,
    private readonly ownerToken: () => string,
  ) {}

  /** The value of the document's one root field. Rejects with the cloud's own refusal, or with `CloudUnavailable`. */
  async ask<Value>(query: string, variables: object, options: AskOptions = {}): Promise<Value> {
    const { idToken = this.ownerToken(), patienceMs = PATIENCE_MS } = options;
    const answer = await fetch(this.graphqlUrl, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: idToken },
      body: JSON.stringify({ query, variables }),
      redirect: 'error',
      signal: AbortSignal.timeout(patienceMs),
    })
      .then((response) => response.json() as Promise<Answer<Value> | null>)
      .catch(() => null);
    const refusal = answer?.errors?.[0];
    if (refusal) throw new GraphQLError(refusal.message);
    if (!answer?.data) throw new CloudUnavailable();
    return Object.values(answer.data)[0] as Value;
  }
}
