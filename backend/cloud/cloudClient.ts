import { GraphQLError } from 'graphql';
import { Refusal } from '../refusals';

/** If the cloud has not responded after this time, the caller continues with the data on this computer. */
const TIMEOUT_MS = 5000;

/** Thrown if the cloud is unreachable or its response is unreadable. In a resolver, this refuses the operation. */
export class CloudUnavailable extends Refusal<'CloudUnavailable'> {
  constructor() {
    super('CloudUnavailable');
  }
}

interface AskOptions {
  /**
   * The caller's ID token. If missing, the token of the profile's owner is used, for requests that the backend makes on
   * its own.
   */
  idToken?: string;
  timeoutMs?: number;
}

interface Answer<Value> {
  data?: Record<string, Value> | null;
  errors?: { message: string }[];
}

/** Sends the backend's requests to the cloud's GraphQL service. */
export class CloudClient {
  constructor(
    private readonly graphqlUrl: string,
    private readonly ownerToken: () => string,
  ) {}

  /**
   * Sends a document with a single root field, and returns the value of that field. Rejects with the cloud's refusal or
   * with `CloudUnavailable`.
   */
  async request<Value>(query: string, variables: object, options: AskOptions = {}): Promise<Value> {
    const { idToken = this.ownerToken(), timeoutMs = TIMEOUT_MS } = options;
    const result = await fetch(this.graphqlUrl, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: idToken },
      body: JSON.stringify({ query, variables }),
      redirect: 'error',
      signal: AbortSignal.timeout(timeoutMs),
    })
      .then((response) => response.json() as Promise<Answer<Value> | null>)
      .catch(() => null);
    const refusal = result?.errors?.[0];
    if (refusal) throw new GraphQLError(refusal.message);
    if (!result?.data) throw new CloudUnavailable();
    return Object.values(result.data)[0] as Value;
  }
}
