import {
  createRemoteJWKSet,
  customFetch,
  errors,
  jwksCache,
  jwtVerify,
  type JSONWebKeySet,
  type JWTPayload,
} from 'jose';
import type { ProfileRecords } from '../storage/profileRecords';

const KEYS_RECORD = 'user_pool_keys';

export interface IdToken {
  email: string;
  subject: string;
  /** In seconds of the user pool's clock. */
  signedAt: number;
  isExpired: boolean;
}

export interface UserPool {
  issuer: string;
  clientId: string;
}

/** Verifies ID tokens with the user pool's public keys, which are stored on disk for a start without internet. */
export class IdTokens {
  readonly #pool: UserPool;
  readonly #records: ProfileRecords;
  readonly #keys: ReturnType<typeof createRemoteJWKSet>;
  readonly #verified = new Map<string, JWTPayload>();
  /** How far this computer's clock is behind the user pool's clock, which decides when a token expires. */
  #clockErrorMs = 0;

  constructor(pool: UserPool, records: ProfileRecords) {
    this.#pool = pool;
    this.#records = records;
    const jwks = records.read<JSONWebKeySet>(KEYS_RECORD);
    this.#keys = createRemoteJWKSet(new URL(`${pool.issuer}/.well-known/jwks.json`), {
      cacheMaxAge: Infinity,
      [jwksCache]: jwks ? { jwks, uat: Date.now() } : {},
      [customFetch]: async (url, options) => {
        const response = await fetch(url, options);
        const serverTime = Date.parse(response.headers.get('date') ?? '');
        if (!Number.isNaN(serverTime)) this.#clockErrorMs = serverTime - Date.now();
        return response;
      },
    });
  }

  /** Returns null unless the token was signed by this application's user pool. */
  async read(token: string): Promise<IdToken | null> {
    const claims = this.#verified.get(token) ?? (await this.#verify(token));
    if (!claims?.sub || typeof claims.email !== 'string' || !claims.email) return null;
    const isExpired = (claims.exp ?? 0) * 1000 <= Date.now() + this.#clockErrorMs;
    const email = claims.email.trim().toLowerCase();
    return { email, subject: claims.sub, signedAt: claims.iat ?? 0, isExpired };
  }

  async #verify(token: string): Promise<JWTPayload | null> {
    try {
      const payload = await this.#checkedClaims(token);
      if (payload.token_use !== 'id') return null;
      if (this.#verified.size > 50) this.#verified.clear();
      this.#verified.set(token, payload);
      return payload;
    } catch (error) {
      if (error instanceof errors.JOSEError || error instanceof TypeError) return null;
      throw error;
    }
  }

  /** Accepts expired tokens too. The caller decides whether they are still valid. */
  async #checkedClaims(token: string): Promise<JWTPayload> {
    const { issuer, clientId: audience } = this.#pool;
    try {
      return (await jwtVerify(token, this.#keys, { issuer, audience, algorithms: ['RS256'] })).payload;
    } catch (error) {
      if (error instanceof errors.JWTExpired) return error.payload;
      throw error;
    }
  }

  /** Call this when the profile has an owner. Before that, nothing may be stored in the profile. */
  keepKeys(): void {
    const keys = this.#keys.jwks();
    if (keys) this.#records.write(KEYS_RECORD, keys);
  }
}
