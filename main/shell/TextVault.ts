import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { KeyStore } from './systemKeyStore';

/** The key is stored only in the system's key store. */
export class TextVault {
  private key: Promise<Buffer> | null = null;

  constructor(private readonly store: KeyStore) {}

  async encrypt(text: string): Promise<string | null> {
    const key = await this.loadKey();
    if (!key) return null;
    const nonce = randomBytes(12);
    const cipher = createCipheriv('aes-256-gcm', key, nonce);
    const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    return Buffer.concat([nonce, cipher.getAuthTag(), content]).toString('base64');
  }

  /** Returns null if the key is unavailable or has changed. */
  async decrypt(sealed: string): Promise<string | null> {
    const key = await this.loadKey();
    if (!key) return null;
    try {
      const bytes = Buffer.from(sealed, 'base64');
      const decipher = createDecipheriv('aes-256-gcm', key, bytes.subarray(0, 12));
      decipher.setAuthTag(bytes.subarray(12, 28));
      return Buffer.concat([decipher.update(bytes.subarray(28)), decipher.final()]).toString('utf8');
    } catch {
      return null;
    }
  }

  private async loadKey(): Promise<Buffer | null> {
    this.key ??= this.readOrMakeKey();
    try {
      return await this.key;
    } catch {
      // The store may be locked for now, so the next call tries again.
      this.key = null;
      return null;
    }
  }

  private async readOrMakeKey(): Promise<Buffer> {
    const stored = await this.store.read();
    if (stored) return Buffer.from(stored, 'hex');

    const made = randomBytes(32).toString('hex');
    await this.store.write(made);
    // The key is safe to use only if the store returns it.
    if ((await this.store.read()) !== made) throw new Error('The key store did not store the key.');
    return Buffer.from(made, 'hex');
  }
}
