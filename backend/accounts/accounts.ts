import type { UserInfo } from '../../renderer/domain/generated/records';
import { Refusal } from '../refusals';
import type { KeptRecords } from '../storage/keptRecords';
import type { Account } from './callers';
import type { IdTokens } from './idTokens';

const ACCOUNT_RECORD = 'user_info';

export type StoredAccount = UserInfo & { email: string; company_api_token: string };

/** Asks the cloud for the account's record, in the name of the token's owner. */
export type LoadAccount = (email: string, idToken: string) => Promise<UserInfo>;

/** The account that owns this profile, and who a token belongs to. */
export class Accounts {
  readonly #records: KeptRecords;
  readonly #tokens: IdTokens;
  readonly #loadAccount: LoadAccount;
  #stored: StoredAccount | null;
  #ownerToken = '';
  #tellOwner: (owner: StoredAccount) => void = () => undefined;
  /** Resolves when the profile has its owner: at once, or with the first sign-in. */
  readonly owner = new Promise<StoredAccount>((resolve) => (this.#tellOwner = resolve));

  constructor(records: KeptRecords, tokens: IdTokens, loadAccount: LoadAccount) {
    this.#records = records;
    this.#tokens = tokens;
    this.#loadAccount = loadAccount;
    this.#stored = records.read<StoredAccount>(ACCOUNT_RECORD);
    if (this.#stored) this.#tellOwner(this.#stored);
  }

  get stored(): StoredAccount | null {
    return this.#stored;
  }

  /** For what the backend does in the cloud by itself: the token that the owner's page sent last; empty before. */
  get ownerToken(): string {
    return this.#ownerToken;
  }

  /**
   * The account of an ID token. Without internet the page cannot renew its token, and a race may last longer than
   * one: then the owner's expired token still serves.
   */
  async accountOf(idToken: string): Promise<Account | null> {
    if (!idToken) return null;
    const token = await this.#tokens.read(idToken);
    if (!token) return null;
    const isOwner = this.#stored?.email === token.email;
    if (token.isExpired && (!isOwner || this.#tokens.couldBeRenewed())) return null;
    if (isOwner && !token.isExpired) this.#ownerToken = idToken;
    return { email: token.email, company_api_token: isOwner ? this.#stored!.company_api_token : null };
  }

  /** The record of the signed-in account; the first one makes it the owner of this profile. */
  async load(account: Account, idToken: string): Promise<UserInfo> {
    const loaded = await this.#loadAccount(account.email, idToken).catch((error: unknown) => {
      if (String(error).includes('UserNotFound')) throw new Refusal('UserNotFound');
      return null;
    });
    if (!loaded) {
      if (this.#stored?.email === account.email) return this.#stored;
      throw new Refusal('CloudUnavailable');
    }
    if (!loaded.company_api_token) return loaded;
    this.#keep({ ...loaded, email: account.email, company_api_token: loaded.company_api_token });
    return loaded;
  }

  #keep({ api_token: _unused, ...account }: StoredAccount) {
    const isForeign = this.#stored && this.#stored.company_api_token !== account.company_api_token;
    if (isForeign) {
      // The application gives every account a profile of its own; never hand this one over.
      throw new Refusal('ACCOUNT_PROFILE_UNAVAILABLE');
    }
    this.#records.write(ACCOUNT_RECORD, account);
    this.#stored = account;
    this.#tokens.keepKeys();
    this.#tellOwner(account);
  }
}
