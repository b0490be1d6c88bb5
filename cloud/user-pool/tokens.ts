import { jwtVerify, SignJWT, type JWTPayload } from 'jose';
import { randomUUID } from 'node:crypto';
import type { Settings } from '../../settings/settings';
import type { CloudKeys } from '../cloudKeys';
import type { PoolUser } from './poolUsers';

export interface VerifiedToken {
  userId: string;
  email: string;
}

export class PoolTokens {
  constructor(
    private readonly pool: Settings['userPool'],
    private readonly keys: CloudKeys,
    readonly lifeInSeconds: number,
  ) {}

  async sign(user: PoolUser): Promise<{ idToken: string; accessToken: string }> {
    const session = { origin_jti: randomUUID(), 'cognito:username': user.user_id };
    const profile = {
      email: user.email,
      email_verified: true,
      given_name: user.given_name || undefined,
      family_name: user.family_name || undefined,
    };
    const { clientId } = this.pool;
    return {
      idToken: await this.signClaims(user, { ...session, ...profile, token_use: 'id', aud: clientId }),
      accessToken: await this.signClaims(user, { ...session, token_use: 'access', client_id: clientId }),
    };
  }

  private signClaims(user: PoolUser, claims: JWTPayload): Promise<string> {
    const now = Math.floor(Date.now() / 1000);
    return new SignJWT({ ...claims, auth_time: now })
      .setProtectedHeader({ alg: 'RS256', kid: this.keys.publicKey.kid })
      .setSubject(user.user_id)
      .setIssuer(this.pool.issuer)
      .setIssuedAt(now)
      .setExpirationTime(now + this.lifeInSeconds)
      .setJti(randomUUID())
      .sign(this.keys.signingKey);
  }

  /** Returns null if the token is forged, foreign or expired. */
  async verifyIdToken(token: string): Promise<VerifiedToken | null> {
    return this.verify(token, 'id');
  }

  async verifyAccessToken(token: string): Promise<VerifiedToken | null> {
    return this.verify(token, 'access');
  }

  private async verify(token: string, use: 'id' | 'access'): Promise<VerifiedToken | null> {
    const { issuer, clientId } = this.pool;
    try {
      const { payload } = await jwtVerify(token, this.keys.publicKey, { issuer, algorithms: ['RS256'] });
      const client = use === 'id' ? payload.aud : payload.client_id;
      if (payload.token_use !== use || client !== clientId) return null;
      return { userId: payload.sub ?? '', email: String(payload.email ?? '') };
    } catch {
      return null;
    }
  }
}
