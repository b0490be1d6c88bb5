import { createHash, randomBytes, randomUUID } from 'node:crypto';
import type { CloudDatabase } from '../cloudDatabase';

export interface PoolUser {
  user_id: string;
  email: string;
  is_confirmed: number;
  is_google_linked: number;
  given_name: string;
  family_name: string;
  /** Null for an account that only signs in with Google. */
  sealed_password: string | null;
}

const REFRESH_TOKEN_LIFETIME_MS = 30 * 24 * 3600 * 1000;

export class PoolUsers {
  constructor(private readonly database: CloudDatabase) {}

  /** The client identifies a user by email before the sign-in, and by id after it. */
  find(name: string): PoolUser | undefined {
    const statement = this.database.prepare('SELECT * FROM pool_users WHERE email = ? OR user_id = ?');
    return statement.get(name.trim().toLowerCase(), name) as PoolUser | undefined;
  }

  add(user: Partial<PoolUser> & { email: string }): PoolUser {
    const row: PoolUser = {
      user_id: randomUUID(),
      is_confirmed: 0,
      is_google_linked: 0,
      given_name: '',
      family_name: '',
      sealed_password: null,
      ...user,
    };
    const columns = Object.keys(row);
    this.database
      .prepare(`INSERT INTO pool_users (${columns}) VALUES (${columns.map((column) => `@${column}`)})`)
      .run(row);
    return row;
  }

  confirm(userId: string): void {
    this.database.prepare('UPDATE pool_users SET is_confirmed = 1 WHERE user_id = ?').run(userId);
  }

  linkGoogle(userId: string): void {
    this.database
      .prepare('UPDATE pool_users SET is_google_linked = 1, is_confirmed = 1 WHERE user_id = ?')
      .run(userId);
  }

  setPassword(userId: string, sealedPassword: string): void {
    this.database
      .prepare('UPDATE pool_users SET sealed_password = ? WHERE user_id = ?')
      .run(sealedPassword, userId);
  }

  issueRefreshToken(userId: string): string {
    const token = randomBytes(48).toString('base64url');
    this.database
      .prepare('INSERT INTO refresh_tokens (token_hash, user_id, issued_at) VALUES (?, ?, ?)')
      .run(hashToken(token), userId, Date.now());
    return token;
  }

  findByRefreshToken(token: string): PoolUser | undefined {
    const statement = this.database.prepare(
      'SELECT pool_users.* FROM refresh_tokens JOIN pool_users USING (user_id) WHERE token_hash = ? AND issued_at > ?',
    );
    return statement.get(hashToken(token), Date.now() - REFRESH_TOKEN_LIFETIME_MS) as PoolUser | undefined;
  }

  revokeRefreshToken(token: string): void {
    this.database.prepare('DELETE FROM refresh_tokens WHERE token_hash = ?').run(hashToken(token));
  }

  revokeAllRefreshTokens(userId: string): void {
    this.database.prepare('DELETE FROM refresh_tokens WHERE user_id = ?').run(userId);
  }
}

function hashToken(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}
