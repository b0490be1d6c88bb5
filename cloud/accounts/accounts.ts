/*
 * Keeps the accounts in an SQL table and reads them by user id or by email. The chosen language
 * lives in a second table with the email as its link, and the lookups join it to the account.
 * `register` must come first, since `recordLogin` only updates an existing row.
 */
import { randomBytes } from 'node:crypto';
import type { CloudDatabase } from '../cloudDatabase';
import type { PoolUser } from '../user-pool/poolUsers';

export interface Account {
  user_id: string;
  email: string;
  /**
   * Shared key of the company's data. `register` draws it separately from `api_token`.
   */
  company_api_token: string;
  api_token: string;
  name: string;
  lastname: string;
  last_login: string | null;
  /** JSON text. */
  last_login_meta: string | null;
  /** Null until the user chooses a language. The page then uses the computer's language. */
  preferred_language: string | null;
}

export class Accounts {
  constructor(
    private readonly database: CloudDatabase,
    private readonly platformAdmins: readonly string[] = [],
  ) {}

  isPlatformAdmin(email: string): boolean {
    // Only the configured entries are normalized, so the caller must pass `email` in lower case
    // without outer spaces.
    return this.platformAdmins.some((admin) => admin.trim().toLowerCase() === email);
  }

  find(userId: string): Account | undefined {
    // The left join also returns an account without a language row, with null as its language.
    return this.database
      .prepare('SELECT * FROM accounts LEFT JOIN account_languages USING (email) WHERE user_id = ?')
      .get(userId) as Account | undefined;
  }

  hasCompany(companyApiToken: string): boolean {
    const found = this.database.prepare('SELECT 1 FROM accounts WHERE company_api_token = ?');
    return found.get(companyApiToken) !== undefined;
  }

  ofEmail(email: string): Account | undefined {
    return this.database
      .prepare('SELECT * FROM accounts LEFT JOIN account_languages USING (email) WHERE email = ?')
      .get(email) as Account | undefined;
  }

  companyOfEmail(email: string): string | undefined {
    return this.ofEmail(email)?.company_api_token;
  }

  /** A new user gets a new company. An existing account stays unchanged. */
  register(user: PoolUser): void {
    // Only a repeated user id is ignored. A breach of another constraint would still throw. The
    // two tokens drawn for an existing user are simply dropped.
    this.database
      .prepare(
        `INSERT INTO accounts (user_id, email, company_api_token, api_token, name, lastname)
         VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT (user_id) DO NOTHING`,
      )
      .run(user.user_id, user.email, newToken(), newToken(), user.given_name, user.family_name);
  }

  setLanguage(email: string, language: string): void {
    this.database.prepare('REPLACE INTO account_languages VALUES (?, ?)').run(email, language);
  }

  recordLogin(userId: string, metadata: unknown): void {
    // For an unknown user id, the update matches no row and changes nothing.
    this.database
      .prepare('UPDATE accounts SET last_login = ?, last_login_meta = ? WHERE user_id = ?')
      .run(new Date().toISOString(), JSON.stringify(metadata), userId);
  }
}

function newToken(): string {
  // 16 random bytes give 32 hexadecimal digits.
  return randomBytes(16).toString('hex');
}
