import { exportJWK, generateKeyPair, SignJWT } from 'jose';
import { afterEach, expect, test, vi } from 'vitest';
import type { ProfileRecords } from '../storage/profileRecords';
import { IdTokens } from './idTokens';

afterEach(() => vi.unstubAllGlobals());

const pool = { issuer: 'https://pool.example.org/one', clientId: 'desktop' };

test('rejects tokens of other user pools', async () => {
  const keys = await generateKeyPair('RS256', { extractable: true });
  const published = { keys: [{ ...(await exportJWK(keys.publicKey)), kid: 'new', alg: 'RS256' }] };
  let headers = {};
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(published), { headers }));
  const newTokens = () =>
    new IdTokens(pool, { read: () => null, write: () => undefined } as unknown as ProfileRecords);
  const tokens = newTokens();

  const sign = (claims: object) =>
    new SignJWT({
      iss: pool.issuer,
      aud: pool.clientId,
      sub: 'S1',
      email: 'Ana@example.org',
      token_use: 'id',
      exp: Math.floor(Date.now() / 1000) + 60,
      ...claims,
    })
      .setProtectedHeader({ alg: 'RS256', kid: 'new' })
      .sign(keys.privateKey);
  expect(await tokens.read(await sign({}))).toEqual({
    email: 'ana@example.org',
    subject: 'S1',
    signedAt: 0,
    isExpired: false,
  });
  expect(await tokens.read(await sign({ exp: 1 }))).toMatchObject({ isExpired: true });
  // This computer's clock is two hours ahead.
  headers = { date: new Date(Date.now() - 7_200_000).toUTCString() };
  const anHourAgo = await sign({ exp: Math.floor(Date.now() / 1000) - 3600 });
  expect(await newTokens().read(anHourAgo)).toMatchObject({ isExpired: false });
  for (const wrong of [
    { iss: 'https://pool.example.org/two' },
    { aud: 'web' },
    { token_use: 'access' },
    { email: '' },
  ]) {
    expect(await tokens.read(await sign(wrong)), JSON.stringify(wrong)).toBeNull();
  }
});
