import { exportJWK, generateKeyPair, importJWK, type CryptoKey, type JWK } from 'jose';
import { createCipheriv, createDecipheriv, randomBytes, randomUUID } from 'node:crypto';
import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

interface StoredKeys {
  signing: JWK;
  sealing: string;
}

export interface CloudKeys {
  signingKey: CryptoKey | Uint8Array;
  publicKey: JWK & { kid: string };
  /** A copy of the database alone does not reveal the encrypted text. */
  seal(text: string): string;
  unseal(sealed: string): string;
}

export async function openCloudKeys(folder: string): Promise<CloudKeys> {
  const { signing, sealing } = await readKeys(join(folder, 'keys.json'));
  const sealingKey = Buffer.from(sealing, 'base64');
  const { kty, n, e, kid } = signing;
  return {
    signingKey: await importJWK(signing, 'RS256'),
    publicKey: { kty, n, e, kid: kid!, alg: 'RS256', use: 'sig' },
    seal(text) {
      const nonce = randomBytes(12);
      const cipher = createCipheriv('aes-256-gcm', sealingKey, nonce);
      const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
      return Buffer.concat([nonce, cipher.getAuthTag(), content]).toString('base64');
    },
    unseal(sealed) {
      const bytes = Buffer.from(sealed, 'base64');
      const decipher = createDecipheriv('aes-256-gcm', sealingKey, bytes.subarray(0, 12));
      decipher.setAuthTag(bytes.subarray(12, 28));
      return Buffer.concat([decipher.update(bytes.subarray(28)), decipher.final()]).toString('utf8');
    },
  };
}

async function readKeys(path: string): Promise<StoredKeys> {
  // If these keys were lost, nobody could open their account any more. The second copy is used if the first file is
  // damaged.
  const files = [path, `${path}.copy`];
  const keys = files.map(storedKeys).find((found) => found !== null) ?? (await makeKeys());
  for (const file of files) {
    if (storedKeys(file)) continue;
    writeFileSync(`${file}.new`, JSON.stringify(keys), { mode: 0o600, flush: true });
    renameSync(`${file}.new`, file);
  }
  return keys;
}

function storedKeys(file: string): StoredKeys | null {
  try {
    return JSON.parse(readFileSync(file, 'utf8')) as StoredKeys;
  } catch (error) {
    const isUnusable = error instanceof SyntaxError || (error as NodeJS.ErrnoException).code === 'ENOENT';
    if (!isUnusable) throw error;
    return null;
  }
}

/**
 * In Node 20 and early versions of 22, `generateKeyPairSync` hangs forever if garbage collection runs while it exports
 * the keys.
 */
async function makeKeys(): Promise<StoredKeys> {
  const { privateKey } = await generateKeyPair('RS256', { extractable: true });
  return {
    signing: { ...(await exportJWK(privateKey)), kid: randomUUID() },
    sealing: randomBytes(32).toString('base64'),
  };
}
