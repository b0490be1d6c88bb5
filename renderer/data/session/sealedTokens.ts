import type { ICognitoStorage } from 'amazon-cognito-identity-js';
import { desktopBridge } from '../desktopBridge';

const SEAL = 'sealed:';

/** Encrypts a token with the system's key store. Returns it unchanged if there is no key store. */
export async function sealToken(token: string): Promise<string> {
  const sealed = token && (await desktopBridge?.encryptText(token).catch(() => null));
  return sealed ? SEAL + sealed : token;
}

/** Returns null while the key store cannot decrypt the token. */
export async function unsealToken(stored: string): Promise<string | null> {
  if (!stored.startsWith(SEAL)) return stored;
  return (await desktopBridge?.decryptText(stored.slice(SEAL.length)).catch(() => null)) ?? null;
}

const isRefreshToken = (key: string) => key.endsWith('.refreshToken');

/** Stores the tokens of the user-pool client. If there is a key store, the stored refresh token is encrypted. */
export class PoolStorage implements ICognitoStorage {
  private readonly refreshTokens = new Map<string, string>();
  private saving: Promise<unknown> = Promise.resolve();

  /** Must be called first, because the client reads its storage synchronously. */
  async unseal(): Promise<void> {
    for (const key of Object.keys(localStorage).filter(isRefreshToken)) {
      if (this.refreshTokens.has(key)) continue;
      const token = await unsealToken(localStorage.getItem(key) ?? '');
      if (token && !this.refreshTokens.has(key)) this.refreshTokens.set(key, token);
    }
  }

  async saved(): Promise<void> {
    await this.saving;
  }

  getItem(key: string): string | null {
    return isRefreshToken(key) ? (this.refreshTokens.get(key) ?? null) : localStorage.getItem(key);
  }

  setItem(key: string, value: string): void {
    if (!isRefreshToken(key)) return localStorage.setItem(key, value);
    if (this.refreshTokens.get(key) === value) return;
    this.refreshTokens.set(key, value);
    this.saving = sealToken(value).then((sealed) => {
      if (this.refreshTokens.get(key) === value) localStorage.setItem(key, sealed);
    });
  }

  removeItem(key: string): void {
    this.refreshTokens.delete(key);
    localStorage.removeItem(key);
  }

  clear(): void {
    this.refreshTokens.clear();
    localStorage.clear();
  }
}

export const poolStorage = new PoolStorage();
