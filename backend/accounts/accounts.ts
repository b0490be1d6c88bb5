import type { UserInfo } from '../../renderer/domain/generated/records';
import { Refusal } from '../refusals';
import type { ProfileRecords } from '../storage/profileRecords';
import type { Account } from './callers';
import type { IdTokens } from './idTokens';

const ACCOUNT_RECORD = 'user_info';
const SIGN_OUT_RECORD = 'signed_out';

export type StoredAccount = UserInfo & { email: string; company_api_token: string };

export type LoadAccount = (email: string, idToken: string) => Promise<UserInfo>;

/** The account that owns this profile, and the accounts behind ID tokens. */
export class Accounts {
  readonly #records: ProfileRecords;
  readonly #tokens: IdTokens;
  readonly #loadAccount: LoadAccount;
  #stored: StoredAccount | null;
  #ownerToken = { text: '', signedAt: 0 };
  /** The time at which the token of the ended session was signed, in seconds of the user pool's clock. */
  #signedOut: number;
  #resolveOwner: (owner: StoredAccount) => void = () => undefined;
  /** Resolves after the first sign-in, or immediately if the profile has an owner. */
  readonly owner = new Promise<StoredAccount>((resolve) => (this.#resolveOwner = resolve));

  constructor(records: ProfileRecords, tokens: IdTokens, loadAccount: LoadAccount) {
    this.#records = records;
    this.#tokens = tokens;
    this.#loadAccount = loadAccount;
    this.#stored = records.read<StoredAccount>(ACCOUNT_RECORD);
    this.#signedOut = records.read<number>(SIGN_OUT_RECORD) ?? 0;
    if (this.#stored) this.#resolveOwner(this.#stored);
  }

  get stored(): StoredAccount | null {
    return this.#stored;
  }

  /**
   * The latest token that the owner's page has sent. The backend uses it for its own requests to the cloud. Empty until
   * then.
   */
  get ownerToken(): string {
    return this.#ownerToken.text;
  }

  /**
   * Returns the account of an ID token. On this computer's own page, the owner's token stays valid after it has
   * expired, because a race may last longer and the user pool may be unreachable. It becomes invalid when the owner
   * signs out or the user pool refuses them.
   */
  async accountOf(idToken: string, isOwnPage: boolean): Promise<Account | null> {
    if (!idToken) return null;
    const token = await this.#tokens.read(idToken);
    if (!token) return null;
    const isOwner = this.#stored?.email === token.email;
    const isInSession = isOwner && isOwnPage && token.signedAt > this.#signedOut;
    if (token.isExpired && !isInSession) return null;
    if (isOwner && token.signedAt >= this.#ownerToken.signedAt) {
      this.#ownerToken = { text: idToken, signedAt: token.signedAt };
    }
    return { email: token.email, company_api_token: isOwner ? this.#stored!.company_api_token : null };
  }

  async signOut(idToken: string): Promise<void> {
    const token = await this.#tokens.read(idToken);
    if (!token || token.email !== this.#stored?.email || token.signedAt <= this.#signedOut) return;
    this.#signedOut = token.signedAt;
    this.#records.write(SIGN_OUT_RECORD, token.signedAt);
  }

  /** The first account that signs in becomes the owner of this profile. */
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
    this.#saveAccount({ ...loaded, email: account.email, company_api_token: loaded.company_api_token });
    return loaded;
  }

  #saveAccount({ api_token: _unused, ...account }: StoredAccount) {
    const isOtherCompany = this.#stored && this.#stored.company_api_token !== account.company_api_token;
    if (isOtherCompany) {
      // Each account has its own profile.
      throw new Refusal('ACCOUNT_PROFILE_UNAVAILABLE');
    }
    this.#records.write(ACCOUNT_RECORD, account);
    this.#stored = account;
    this.#tokens.keepKeys();
    this.#resolveOwner(account);
  }
}
