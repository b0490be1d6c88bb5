/*
 * Tests how refresh tokens move between memory, localStorage and a mocked key store. Each new
 * `PoolStorage` starts with empty memory, as after a page load, so it needs `unseal` before it can
 * return a token.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { PoolStorage } from './sealedTokens';

/**
 * Hoisted because `vi.mock` runs before the file's ordinary declarations.
 */
const keyStore = vi.hoisted(() => ({ state: 'open' as 'open' | 'locked' | 'missing' }));
vi.mock('../desktopBridge', () => ({
  desktopBridge: {
    encryptText: async (text: string) => (keyStore.state === 'open' ? btoa(text) : null),
    decryptText: async (text: string) => (keyStore.state === 'open' ? atob(text) : null),
  },
}));

const KEY = 'pool.ada.refreshToken';

beforeEach(() => {
  localStorage.clear();
  keyStore.state = 'open';
});

async function storeToken() {
  const storage = new PoolStorage();
  storage.setItem(KEY, 'refresh');
  // `setItem` writes the token only after its encryption, so the test must wait.
  await storage.saved();
}

it('stores a refresh token in encrypted form', async () => {
  await storeToken();
  expect(localStorage.getItem(KEY)).not.toContain('refresh');

  const next = new PoolStorage();
  expect(next.getItem(KEY)).toBeNull();
  await next.unseal();
  expect(next.getItem(KEY)).toBe('refresh');
});

it('returns the token only when the key store is unlocked', async () => {
  await storeToken();
  keyStore.state = 'locked';
  const storage = new PoolStorage();
  await storage.unseal();
  expect(storage.getItem(KEY)).toBeNull();
  keyStore.state = 'open';
  // The failed attempt left nothing in memory, so this call tries the key again.
  await storage.unseal();
  expect(storage.getItem(KEY)).toBe('refresh');
});

it('stores tokens unencrypted if there is no key store', async () => {
  keyStore.state = 'missing';
  await storeToken();
  const next = new PoolStorage();
  await next.unseal();
  expect(next.getItem(KEY)).toBe('refresh');
});

it('does not store a token if the user signs out during its encryption', async () => {
  const storage = new PoolStorage();
  storage.setItem(KEY, 'refresh');
  // The token leaves memory before its encryption ends, so the late write finds no match and is
  // skipped.
  storage.removeItem(KEY);
  await storage.saved();
  expect(localStorage.getItem(KEY)).toBeNull();
});
