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

/** The cloud that the application belongs to. */
export interface AccountProfileEnvironment {
  environment: string;
  issuer: string;
  clientId: string;
  cloudGraphql: string;
}

/** An account that the cloud has confirmed. */
export interface VerifiedIdentity {
  subject: string;
  /** The key of the account's company. */
  tenant: string;
  email: string;
}

interface ProfilePointer {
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

/** The profile that lives in the user-data folder itself. */
const LEGACY = 'legacy';
const KEY = /^[0-9a-f]{64}$/;
const TRANSITION_LIFE = 60_000;

/**
 * Gives every account a data folder of its own, so that two accounts on one computer never mix their events. A small
 * pointer file names the current one; it changes only between two runs of the backend.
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

  /** Readies the account's folder; a switch to it stays possible for a minute. */
  prepare(identity: VerifiedIdentity): AccountProfilePreparation {
    const { subject, tenant, email } = identity;
    if (!subject || !tenant || !email) throw new Error('VERIFIED_SIGN_IN_REQUIRED');

    const directory = this.isLegacyOwner(identity) ? this.root : this.ownDirectory(identity);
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
      expiresAt: Date.now() + TRANSITION_LIFE,
    };
    return { state: 'restart-required', transitionId: this.transition.id };
  }

  /** Makes the prepared profile the next run's. Answers the function that takes this back. */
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

  private readPointer(): ProfilePointer | null {
    return readProfileJson<ProfilePointer>(this.pointerFile);
  }

  private pointerTo(directory: string): ProfilePointer {
    const { environment } = this.cloud;
    const key = directory === this.root ? LEGACY : basename(directory).slice(environment.length + 1);
    return { version: 1, environment, key };
  }

  private directoryFor(key: string): string {
    if (key === LEGACY) return this.root;
    if (!KEY.test(key)) throw new Error('ACCOUNT_PROFILE_PATH_REQUIRED');
    return join(this.root, 'account-profiles', `${this.cloud.environment}-${key}`);
  }

  private keyOf({ subject, tenant }: VerifiedIdentity): string {
    const identity = JSON.stringify([this.cloud.issuer, subject, tenant]);
    return createHash('sha256').update(identity).digest('hex');
  }

  /** Its name is made from the address of the user pool, which may have been another one when the account came first. */
  private ownDirectory(identity: VerifiedIdentity): string {
    const usual = this.directoryFor(this.keyOf(identity));
    if (existsSync(usual)) return usual;
    const profiles = dirname(usual);
    const names = existsSync(profiles) ? readdirSync(profiles) : [];
    const keys = names.map((name) => name.slice(this.cloud.environment.length + 1));
    const directories = keys.filter((key) => KEY.test(key)).map((key) => this.directoryFor(key));
    const isOwn = (directory: string) => {
      const binding = readIfSound<IdentityBinding>(bindingFile(directory));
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

  /** Whether the data in the user-data folder itself belong to this account, or to nobody yet. */
  private isLegacyOwner(identity: VerifiedIdentity): boolean {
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

/** The account that the backend has stored as the owner of its data. */
function findStoredUser(storage: string): { email: string; tenant: unknown } | null {
  const folder = opendirSync(storage);
  try {
    for (let entry = folder.readSync(); entry; entry = folder.readSync()) {
      const record = entry.isFile() ? readIfSound<StoredRecord>(join(storage, entry.name)) : null;
      if (record?.key !== 'user_info') continue;
      const { email, company_api_token: tenant } = record.value ?? {};
      return { email: normalizeEmail(email), tenant };
    }
    return null;
  } finally {
    folder.closeSync();
  }
}

function readIfSound<Content>(path: string): Content | null {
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
