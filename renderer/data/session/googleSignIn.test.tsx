/*
 * Tests the hosted sign-in from its start to the session or the refusal, with a stubbed token
 * endpoint. `callbackOf` starts a real sign-in, which leaves a pending entry in localStorage, and
 * builds the matching callback address. Cases then alter the address, the clock or the pending
 * entry, so that one particular check fails. The expected codes assume desktop mode, where the
 * callback has its own scheme and a trailing slash is refused.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { settings } from '../../settings';
import { GoogleAccountLinkedError, handleOAuthCallback, startGoogleSignIn } from './googleSignIn';

const CALLBACK = 'tavik-kv://oauth/callback';
const PENDING_KEY = 'tavikKvCognitoOAuthPendingSignIn';

let tokenRequest: URLSearchParams | null;

beforeEach(() => {
  // Only `Date` is faked. It stands still unless a test moves it, while promises and real timers
  // keep working.
  vi.useFakeTimers({ toFake: ['Date'] });
  localStorage.clear();
  // If this is still null after a callback, no code was sent to the token endpoint.
  tokenRequest = null;
  vi.stubGlobal('fetch', async (_: string, { body }: { body: URLSearchParams }) => {
    tokenRequest = body;
    // Only the middle part is read as claims. Without the email, `toGoogleSession` would reject
    // the response. The past `exp` does no harm, because the sign-in does not check freshness.
    const idToken = `e30.${btoa(JSON.stringify({ sub: 'ada', email: 'ada@example.com', exp: 99 }))}.signature`;
    return new Response(
      JSON.stringify({ id_token: idToken, access_token: 'access', refresh_token: 'refresh' }),
    );
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Starts a sign-in and returns the callback address that the hosted page would open. */
async function callbackOf(answer: Record<string, string>, retries = 0): Promise<string> {
  const address = new URL(await startGoogleSignIn('signup', retries));
  const state = address.searchParams.get('state')!;
  return `${address.searchParams.get('redirect_uri')}?${new URLSearchParams({ state, ...answer })}`;
}

describe('callback of the hosted sign-in', () => {
  it('exchanges each authorization code only once', async () => {
    const address = new URL(await startGoogleSignIn('signup', 0));
    const { state, code_challenge, redirect_uri } = Object.fromEntries(address.searchParams);
    const callback = `${redirect_uri}?code=CODE&state=${state}`;

    expect(await handleOAuthCallback(callback)).toMatchObject({
      email: 'ada@example.com',
      refreshToken: 'refresh',
      authProvider: 'google',
      mode: 'signup',
    });
    expect(tokenRequest?.get('code')).toBe('CODE');
    // The endpoint gets the verifier, but the hosted page got only its hash. Hashing the sent
    // verifier again shows that both requests belong together.
    const verifier = new TextEncoder().encode(tokenRequest!.get('code_verifier')!);
    const digest = Buffer.from(await crypto.subtle.digest('SHA-256', verifier)).toString('base64url');
    expect(code_challenge).toBe(digest);

    // The first call removed the pending entry, so the same address now fails before a second
    // exchange.
    await expect(handleOAuthCallback(callback)).rejects.toThrow('OAUTH_REQUEST_MISSING');
  });

  it('ignores an address that contains no sign-in result', async () => {
    expect(await handleOAuthCallback('file:///page/index.html')).toBeNull();
    // Without an argument, the handler reads the test page's own address, which has no result
    // either.
    expect(await handleOAuthCallback()).toBeNull();
  });

  it.each([
    {
      name: 'a foreign state',
      change: (url: string) => url.replace(/state=[^&]+/, 'state=x'),
      code: 'STATE_MISMATCH',
    },
    {
      name: 'a foreign state with an error',
      // The state is checked before the error is used, so the text from a foreign callback is not
      // shown.
      change: () => `${CALLBACK}?error=no&state=x`,
      code: 'STATE_MISMATCH',
    },
    {
      name: 'a trailing slash',
      change: (url: string) => url.replace('callback?', 'callback/?'),
      code: 'CALLBACK_TRAILING_SLASH_MISMATCH',
    },
    {
      name: 'another path',
      change: (url: string) => url.replace('callback?', 'other?'),
      code: 'CALLBACK_PATH_MISMATCH',
    },
    {
      name: 'another host',
      change: (url: string) => url.replace('//oauth', '//else'),
      code: 'CALLBACK_HOST_MISMATCH',
    },
    {
      name: 'another scheme',
      // Host and path stay the same, so only the scheme check can refuse this address.
      change: (url: string) => url.replace('tavik-kv', 'https'),
      code: 'CALLBACK_SCHEME_MISMATCH',
    },
    {
      name: 'a user name',
      // The parsed host is still `oauth`, so the host check alone would accept this address.
      change: (url: string) => url.replace('//', '//eve@'),
      code: 'CALLBACK_USERINFO_REJECTED',
    },
  ])('refuses a callback with $name', async ({ change, code }) => {
    const callback = change(await callbackOf({ code: 'CODE' }));
    await expect(handleOAuthCallback(callback)).rejects.toThrow(
      `OAUTH_${code}: Google sign-in could not be verified. Try again.`,
    );
    // A refused callback also ends the pending sign-in, so a corrected address cannot be tried
    // afterwards.
    expect(localStorage.getItem(PENDING_KEY)).toBeNull();
    expect(tokenRequest).toBeNull();
  });

  // The limit is inclusive: an age of 600000 ms passes and 600001 ms fails. An age of -1 ms fails
  // because the start would lie in the future.
  it.each([
    { name: 'exactly ten minutes', later: 600_000, works: true },
    { name: 'more than ten minutes', later: 600_001, works: false },
    { name: 'setting the clock back', later: -1, works: false },
  ])(
    'accepts a callback only within ten minutes of starting the sign-in: $name',
    async ({ later, works }) => {
      const callback = await callbackOf({ code: 'CODE' });
      // The clock has not moved since the start, so the age is exactly `later`.
      vi.setSystemTime(Date.now() + later);
      const answer = handleOAuthCallback(callback);
      await (works
        ? expect(answer).resolves.toBeTruthy()
        : expect(answer).rejects.toThrow('OAUTH_REQUEST_EXPIRED'));
    },
  );

  it('refuses a callback if the settings have changed since the sign-in was started', async () => {
    const callback = await callbackOf({ code: 'CODE' });
    const pending = JSON.parse(localStorage.getItem(PENDING_KEY)!) as object;
    // The state and the start time stay valid, so the check reaches the comparison of the client
    // IDs.
    localStorage.setItem(
      PENDING_KEY,
      JSON.stringify({ ...pending, clientId: `${settings.userPool.clientId}2` }),
    );
    await expect(handleOAuthCallback(callback)).rejects.toThrow('OAUTH_CONTEXT_MISMATCH');
  });

  it('requests at most one more sign-in after linking two accounts', async () => {
    const linked = {
      error: 'invalid_request',
      error_description: 'Already found an entry for username google_1',
    };
    // With a retry count of 0, the linking error asks for another sign-in. With 1, the same answer
    // gives an ordinary error, which prevents a loop.
    await expect(handleOAuthCallback(await callbackOf(linked))).rejects.toThrow(GoogleAccountLinkedError);
    const second = handleOAuthCallback(await callbackOf(linked, 1));
    await expect(second).rejects.not.toThrow(GoogleAccountLinkedError);
  });
});
