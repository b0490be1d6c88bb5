import { GraphQLError } from 'graphql';
import { Refusal } from '../refusals';

/** After this time, the caller continues with what is stored on this computer. */
const TIMEOUT_MS = 5000;

/** The cloud was unreachable, or its response was unreadable. A resolver that throws this refuses the operation. */
export class CloudUnavailable extends Refusal<'CloudUnavailable'> {
  constructor() {
    super('CloudUnavailable');
  }
}

interface AskOptions {
  /** The caller's token. Without it, the owner's token is used, for requests that the backend makes on its own. */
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
   * Returns the value of the document's only root field. Rejects with the cloud's refusal or with `CloudUnavailable`.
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
