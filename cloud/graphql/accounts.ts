/*
 * Stores the people who may use the cloud and answers which company they belong to. An account
 * starts with register, and recordLogin later fills in its login fields. The table itself must
 * already exist in the given database.
 */
import { randomBytes } from 'node:crypto';
import type { CloudDatabase } from '../cloudDatabase';
import type { PoolUser } from '../user-pool/poolUsers';

export interface Account {
  user_id: string;
  email: string;
  company_api_token: string;
  api_token: string;
  name: string;
  lastname: string;
  /**
   * Stays null until recordLogin runs for the first time.
   */
  last_login: string | null;
  /** JSON text. */
  last_login_meta: string | null;
}

/** The people of the timing service; each belongs to a company. */
export class Accounts {
  constructor(private readonly database: CloudDatabase) {}

  find(userId: string): Account | undefined {
    return this.database.prepare('SELECT * FROM accounts WHERE user_id = ?').get(userId) as
      Account | undefined;
  }

  hasCompany(companyApiToken: string): boolean {
    const found = this.database.prepare('SELECT 1 FROM accounts WHERE company_api_token = ?');
    return found.get(companyApiToken) !== undefined;
  }

  companyOfEmail(email: string): string | undefined {
    const found = this.database.prepare('SELECT company_api_token FROM accounts WHERE email = ?');
    // pluck makes the query return the bare token instead of a row object. The address is compared
    // as given, so callers must bring it into its stored form.
    return found.pluck().get(email) as string | undefined;
  }

  /** Gives a new user a company of their own; someone already known keeps theirs. */
  register(user: PoolUser): void {
    // Can be called repeatedly for the same user: the freshly made tokens are then discarded and
    // the stored row stays unchanged, including its names. Only a conflict on user_id is ignored.
    this.database
      .prepare(
        `INSERT INTO accounts (user_id, email, company_api_token, api_token, name, lastname)
         VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT (user_id) DO NOTHING`,
      )
      .run(user.user_id, user.email, newToken(), newToken(), user.given_name, user.family_name);
  }

  /**
   * An unknown user updates no row and causes no error.
   */
  recordLogin(userId: string, metadata: unknown): void {
    this.database
      .prepare('UPDATE accounts SET last_login = ?, last_login_meta = ? WHERE user_id = ?')
      .run(new Date().toISOString(), JSON.stringify(metadata), userId);
  }
}

/**
 * 16 random bytes give 32 hexadecimal characters.
 */
function newToken(): string {
  return randomBytes(16).toString('hex');
}
