import { createHash, randomUUID } from 'node:crypto';
import { existsSync, opendirSync, readdirSync } from 'node:fs';
import { basename, dirname, isAbsolute, join } from 'node:path';
import type { AccountProfilePreparation } from '../bridge/records';
import {
  ensurePrivateDirectory,
  isOwnRealPath,
  readProfileJson,
  removeProfileJson,
  writeProfileJson,
} from './profileFiles';

export interface AccountProfileEnvironment {
  environment: string;
  issuer: string;
  clientId: string;
  cloudGraphql: string;
}

export interface VerifiedIdentity {
  subject: string;
  /** The account's `company_api_token`. */
  tenant: string;
  email: string;
}

interface AccountProfilePointer {
  version: 1;
  environment: string;
  key: string;
}

interface IdentityBinding {
  version: 1;
  environment: string;
  subject: string;
  tenant: string;
}

interface ProfileTransition {
  id: string;
  identity: VerifiedIdentity;
  directory: string;
  expiresAt: number;
}

/** Key of the profile that uses the user-data folder itself. */
const LEGACY = 'legacy';
const PROFILE_KEY = /^[0-9a-f]{64}$/;
const TRANSITION_LIFETIME_MS = 60_000;

/**
 * Gives every account its own data folder, so that two accounts on one computer never mix their events. A pointer file
 * names the profile for the next start.
 */
export class AccountProfileManager {
  private transition: ProfileTransition | null = null;

  constructor(
    private readonly root: string,
    private readonly cloud: AccountProfileEnvironment,
  ) {
    if (!isAbsolute(root)) throw new Error('ACCOUNT_PROFILE_PATH_REQUIRED');
    ensurePrivateDirectory(root);
  }

  currentDirectory(): string {
    const pointer = this.readPointer();
    if (!pointer) return this.root;
    if (pointer.version !== 1 || pointer.environment !== this.cloud.environment) {
      throw new Error('ACCOUNT_PROFILE_ENVIRONMENT_REQUIRED');
    }
    const directory = this.directoryFor(pointer.key);
    if (!isOwnRealPath(directory)) throw new Error('ACCOUNT_PROFILE_PATH_REQUIRED');
    return directory;
  }

  /** The application must switch to the prepared folder within a minute. */
  prepare(identity: VerifiedIdentity): AccountProfilePreparation {
    const { subject, tenant, email } = identity;
    if (!subject || !tenant || !email) throw new Error('VERIFIED_SIGN_IN_REQUIRED');

    const directory = this.reusableLegacy(identity) ? this.root : this.findOwnDirectory(identity);
    const binding = this.readBinding(directory);
    if (binding && !isSameIdentity(binding, identity)) throw new Error('ACCOUNT_PROFILE_UNAVAILABLE');
    this.transition = null;
    if (directory === this.currentDirectory()) return { state: 'ready' };

    for (const folder of [dirname(directory), directory, join(directory, 'data')]) {
      ensurePrivateDirectory(folder);
    }
    if (!binding) {
      const { environment } = this.cloud;
      writeProfileJson(bindingFile(directory), { version: 1, environment, subject, tenant });
    }
    this.transition = {
      id: randomUUID(),
      identity,
      directory,
      expiresAt: Date.now() + TRANSITION_LIFETIME_MS,
    };
    return { state: 'restart-required', transitionId: this.transition.id };
  }

  /** The next start uses the prepared profile. Returns a function that undoes this. */
  activate(transitionId: string): () => void {
    const { transition } = this;
    if (transition?.id !== transitionId || Date.now() >= transition.expiresAt) {
      throw new Error('ACCOUNT_PROFILE_TRANSITION_EXPIRED');
    }
    const binding = this.readBinding(transition.directory);
    if (!binding || !isSameIdentity(binding, transition.identity)) {
      throw new Error('ACCOUNT_PROFILE_UNAVAILABLE');
    }
    const former = this.readPointer();
    const pointer = this.pointerTo(transition.directory);
    writeProfileJson(this.pointerFile, pointer);
    this.transition = null;

    return () => {
      if (JSON.stringify(this.readPointer()) !== JSON.stringify(pointer)) {
        throw new Error('ACCOUNT_PROFILE_TRANSITION_CHANGED');
      }
      if (former) writeProfileJson(this.pointerFile, former);
      else removeProfileJson(this.pointerFile);
    };
  }

  private get pointerFile(): string {
    return join(this.root, '.account-profile.json');
  }

  private readPointer(): AccountProfilePointer | null {
    return readProfileJson<AccountProfilePointer>(this.pointerFile);
  }

  private pointerTo(directory: string): AccountProfilePointer {
    const { environment } = this.cloud;
    const key = directory === this.root ? LEGACY : basename(directory).slice(environment.length + 1);
    return { version: 1, environment, key };
  }

  private directoryFor(key: string): string {
    if (key === LEGACY) return this.root;
    if (!PROFILE_KEY.test(key)) throw new Error('ACCOUNT_PROFILE_PATH_REQUIRED');
    return join(this.root, 'account-profiles', `${this.cloud.environment}-${key}`);
  }

  private keyOf({ subject, tenant }: VerifiedIdentity): string {
    const identity = JSON.stringify([this.cloud.issuer, subject, tenant]);
    return createHash('sha256').update(identity).digest('hex');
  }

  /** The folder's name depends on the user pool's URL, which may have changed since the folder was created. */
  private findOwnDirectory(identity: VerifiedIdentity): string {
    const usual = this.directoryFor(this.keyOf(identity));
    if (existsSync(usual)) return usual;
    const profiles = dirname(usual);
    const names = existsSync(profiles) ? readdirSync(profiles) : [];
    const keys = names.map((name) => name.slice(this.cloud.environment.length + 1));
    const directories = keys.filter((key) => PROFILE_KEY.test(key)).map((key) => this.directoryFor(key));
    const isOwn = (directory: string) => {
      const binding = readIfValid<IdentityBinding>(bindingFile(directory));
      return binding !== null && isSameIdentity(binding, identity);
    };
    return directories.find(isOwn) ?? usual;
  }

  private readBinding(directory: string): IdentityBinding | null {
    const binding = readProfileJson<IdentityBinding>(bindingFile(directory));
    if (!binding) return null;
    const isUsable =
      binding.version === 1 &&
      binding.environment === this.cloud.environment &&
      Boolean(binding.subject && binding.tenant);
    if (!isUsable) throw new Error('ACCOUNT_PROFILE_UNAVAILABLE');
    return binding;
  }

  /** Whether the user-data folder itself belongs to this account, or to no account yet. */
  private reusableLegacy(identity: VerifiedIdentity): boolean {
    const binding = this.readBinding(this.root);
    if (binding) return isSameIdentity(binding, identity);

    const data = join(this.root, 'data');
    const storage = join(data, 'storage');
    if (existsSync(storage)) {
      if (!isOwnRealPath(storage)) throw new Error('ACCOUNT_PROFILE_PATH_REQUIRED');
      const owner = findStoredUser(storage);
      if (owner) return owner.email === identity.email && owner.tenant === identity.tenant;
      if (readdirSync(storage).length > 0) return false;
    }
    const isUnused = !existsSync(data) || readdirSync(data).every((name) => name === 'storage');
    return isUnused && !existsSync(join(this.root, 'sync-stage'));
  }
}

function bindingFile(directory: string): string {
  return join(directory, 'data', '.production-identity.json');
}

function isSameIdentity(binding: IdentityBinding, { subject, tenant }: VerifiedIdentity): boolean {
  return binding.subject === subject && binding.tenant === tenant;
}

interface StoredRecord {
  key?: string;
  value?: { email?: unknown; company_api_token?: unknown };
}

function findStoredUser(storage: string): { email: string; tenant: unknown } | null {
  const folder = opendirSync(storage);
  try {
    for (let entry = folder.readSync(); entry; entry = folder.readSync()) {
      const record = entry.isFile() ? readIfValid<StoredRecord>(join(storage, entry.name)) : null;
      if (record?.key !== 'user_info') continue;
      const { email, company_api_token: tenant } = record.value ?? {};
      return { email: normalizeEmail(email), tenant };
    }
    return null;
  } finally {
    folder.closeSync();
  }
}

function readIfValid<Content>(path: string): Content | null {
  try {
    return readProfileJson<Content>(path);
  } catch {
    return null;
  }
}

export function normalizeEmail(email: unknown): string {
  return String(email ?? '')
    .trim()
    .toLowerCase();
}
