import { GraphQLError } from 'graphql';
import { Refusal } from '../refusals';

/** After this time, the caller continues with the data on this computer. */
const TIMEOUT_MS = 5000;

/** The cloud is unreachable, or its response is unreadable. In a resolver, this refuses the operation. */
export class CloudUnavailable extends Refusal<'CloudUnavailable'> {
  constructor() {
    super('CloudUnavailable');
  }
}

interface AskOptions {
  /** If missing, the token of the profile's owner is used. */
  idToken?: string;
  timeoutMs?: number;
}

interface Answer<Value> {
  data?: Record<string, Value> | null;
  errors?: { message: string }[];
}

export class CloudClient {
  constructor(
    private readonly graphqlUrl: string,
    private readonly ownerToken: () => string,
  ) {}

  /**
   * The document must have a single root field, whose value is returned. Rejects with the cloud's refusal or with
   * `CloudUnavailable`.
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
