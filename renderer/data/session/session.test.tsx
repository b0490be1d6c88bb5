/*
 * Checks how sign-ins are restored, renewed, refused and dropped, with a fake clock and no
 * network. Each fetch lands in a stub that records its address in `requests` and lets the current
 * `provider` answer, so a test scripts the server by replacing `provider` and counts renewals by
 * the length of `requests`. A sign-in has two halves: `storeSignIn` fills localStorage, and
 * `signedInWith` fills the credentials in memory. Storage, credentials, request list and provider
 * start afresh before each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { settings } from '../../settings';
import { showErrorToast } from '../../ui/toasts/toasts';
import { authOperations } from '../account/authOperations';
import { backendGraphqlUrl } from '../backendConnection';
import { credentialsVar, signedOutCredentials } from '../reactiveVars';
import {
  getAuthSession,
  getIdToken,
  markSignedOut,
  replaceRefusedToken,
  selectAuthProvider,
} from './authSession';
import { getGoogleSession, storeGoogleSession } from './googleSession';

vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn() }));

const NOW = new Date('2026-06-01T08:00:00Z').getTime();
const SELECTION_KEY = 'tavikKvAuthSessionSelection';

type Answer = { status: number; body: unknown } | 'no network';
let provider: (request: { url: string; body: string }) => Answer | Promise<Answer>;
let requests: string[];

beforeEach(() => {
  // Advancing the timers moves Date and performance together, whereas setSystemTime moves Date
  // alone. The tests about a changed clock depend on this difference.
  vi.useFakeTimers({ now: NOW, toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'] });
  localStorage.clear();
  credentialsVar(signedOutCredentials);
  requests = [];
  provider = () => 'no network';
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit) => {
    requests.push(String(url));
    const answer = await provider({ url: String(url), body: String(body) });
    if (answer === 'no network') throw new TypeError('Failed to fetch');
    return new Response(JSON.stringify(answer.body), { status: answer.status });
  });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * A negative `secondsLeft` gives an expired token. The issue time is always one hour before the
 * expiry, so 91 seconds left means issued 3509 seconds ago, and more than 3600 means issued in the
 * future by this computer's clock.
 */
function token(subject: string, secondsLeft: number): string {
  const claims = {
    sub: subject,
    email: `${subject}@example.com`,
    exp: Math.floor(Date.now() / 1000) + secondsLeft,
    iat: Math.floor(Date.now() / 1000) + secondsLeft - 3600,
  };
  return `e30.${btoa(JSON.stringify(claims))}.signature`;
}

/** Stores the tokens and the selected account of an earlier run. */
function storeSignIn(subject: string, secondsLeft: number): string {
  // The token is made once and returned, so that a test can compare it with what the session code
  // hands out later.
  const idToken = token(subject, secondsLeft);
  const prefix = `CognitoIdentityServiceProvider.${settings.userPool.clientId}`;
  localStorage.setItem(`${prefix}.LastAuthUser`, subject);
  localStorage.setItem(`${prefix}.${subject}.idToken`, idToken);
  localStorage.setItem(`${prefix}.${subject}.accessToken`, token(subject, secondsLeft));
  localStorage.setItem(`${prefix}.${subject}.refreshToken`, 'refresh');
  selectAuthProvider('password', idToken, subject);
  return idToken;
}

function signedInWith(idToken: string) {
  credentialsVar({ ...signedOutCredentials, isAuthenticated: true, idToken, email: 'ada@example.com' });
}

/** The user pool's clock is ahead of this computer's clock by `seconds`. */
const renewed = (subject = 'ada', seconds = 0): Answer => {
  // The shift moves issue and expiry alike. With 600 seconds, the token seems to be issued in 10
  // minutes and to expire in 4200 seconds, although it lives for 3600.
  const signed = token(subject, 3600 + seconds);
  return { status: 200, body: { AuthenticationResult: { IdToken: signed, AccessToken: signed } } };
};
/**
 * Rate limiting below has status 400 too, so only the exception type tells a refusal from a
 * passing failure.
 */
const refused: Answer = {
  status: 400,
  body: { __type: 'NotAuthorizedException', message: 'Refresh Token has been revoked' },
};

describe('staying signed in', () => {
  const { operations } = authOperations(credentialsVar);

  it.each([
    { name: 'a missing network', answer: 'no network' },
    { name: 'server errors', answer: { status: 500, body: { message: 'Internal' } } },
    {
      name: 'rate limiting',
      answer: { status: 400, body: { __type: 'TooManyRequestsException' } },
    },
  ] as { name: string; answer: Answer }[])(
    'restores a week-old sign-in despite $name',
    async ({ answer }) => {
      // The token expired seven days ago, so restoring it depends on treating a failed renewal
      // differently from a refused one.
      const idToken = storeSignIn('ada', -7 * 24 * 3600);
      provider = () => answer;

      await operations.getSession();
      expect(credentialsVar()).toMatchObject({ isAuthenticated: true, email: 'ada@example.com', idToken });

      await operations.setEventToken('EVENT');
      expect(credentialsVar().eventToken).toBe('EVENT');
      expect(await getIdToken()).toBe(idToken);
    },
  );

  // The provider never answers here, so only a time limit in the session code can end the wait.
  it('waits at most five seconds if the network does not respond', async () => {
    storeSignIn('ada', -60);
    provider = () => new Promise(() => {});

    const restored = operations.getSession();
    await vi.advanceTimersByTimeAsync(5000);
    await restored;
    expect(credentialsVar().isAuthenticated).toBe(true);

    // This moves Date without firing any timer. If setting the event token waited for the silent
    // provider, the test would hang, as nothing advances the timers any more.
    vi.setSystemTime(Date.now() + 60_000);
    await operations.setEventToken('EVENT');
    expect(credentialsVar().eventToken).toBe('EVENT');
  });

  it('reports a network error if a sign-in gets no response for 15 seconds', async () => {
    provider = () => new Promise(() => {});
    const signingIn = operations.signIn('ada@example.com', 'secret');
    // Pending dynamic imports have to finish first. Otherwise the 15-second timer might not exist
    // yet when the time is advanced.
    await vi.dynamicImportSettled();
    await vi.advanceTimersByTimeAsync(15_000);
    await signingIn;
    expect(showErrorToast).toHaveBeenCalledWith(new Error('Network error'), 'unknown error');
    expect(credentialsVar().isAuthenticating).toBe(false);
  });

  it('signs the user out if the provider refuses the account', async () => {
    storeSignIn('ada', -60);
    provider = () => refused;
    await operations.getSession();
    expect(credentialsVar()).toEqual(signedOutCredentials);
    expect(await getIdToken()).toBe('');

    // The credentials in memory are needed as well this time, and the emptied list shows only the
    // requests of this second refusal.
    signedInWith(storeSignIn('ada', -60));
    requests = [];
    await operations.getSession();
    expect(requests, 'the backend must not take the expired token any more').toContain(backendGraphqlUrl);

    localStorage.clear();
    await operations.getSession();
    expect(credentialsVar().isAuthenticated).toBe(false);
  });
});

describe('ID tokens', () => {
  it('renews a token 90 seconds before it expires', async () => {
    // With 91 seconds left no renewal is due. One second later exactly 90 are left, and three
    // simultaneous calls have to share a single request.
    signedInWith(storeSignIn('ada', 91));
    await getIdToken();
    expect(requests).toHaveLength(0);

    vi.advanceTimersByTime(1000);
    provider = () => renewed();
    const [first, second, third] = await Promise.all([getIdToken(), getIdToken(), getIdToken()]);
    expect(requests).toHaveLength(1);
    expect(second).toBe(first);
    expect(third).toBe(first);
    expect(credentialsVar().idToken).toBe(first);
  });

  it("renews a token in time even if this computer's clock is slow", async () => {
    const TEN_MINUTES = 600;
    signedInWith(storeSignIn('ada', -1));
    // By the pool's clock the new token has 3600 seconds left, so it is due after 3600 - 90 = 3510
    // seconds: not yet at 3509, but one second later. Going by this computer's clock alone, the
    // renewal would come only after 4110 seconds, when the pool already counts the token as
    // expired.
    provider = () => renewed('ada', TEN_MINUTES);
    await getIdToken();
    expect(requests).toHaveLength(1);

    vi.advanceTimersByTime(3509_000);
    await getIdToken();
    expect(requests).toHaveLength(1);
    vi.advanceTimersByTime(1000);
    await getIdToken();
    expect(requests).toHaveLength(2);
  });

  it("renews a token in time even if this computer's clock was set back", async () => {
    signedInWith(storeSignIn('ada', 3600));
    // Date now claims that an hour more is left than there is. After 3500 seconds really passed,
    // 100 are left and nothing is due; after 3520, only 80 are left. Date alone would still
    // promise 3680 at that point.
    vi.setSystemTime(Date.now() - 3600_000);
    vi.advanceTimersByTime(3500_000);
    await getIdToken();
    expect(requests).toHaveLength(0);
    vi.advanceTimersByTime(20_000);
    await getIdToken();
    expect(requests).toHaveLength(1);
  });

  it('replaces a refused token unless it was just renewed', async () => {
    // The old token is valid for another 3000 seconds, so the refusal is the only reason to renew
    // it.
    const old = storeSignIn('ada', 3000);
    signedInWith(old);
    provider = () => renewed();
    expect(await replaceRefusedToken(old)).toBe(true);
    const { idToken } = credentialsVar();
    expect(await replaceRefusedToken(idToken)).toBe(false);
    expect(requests).toHaveLength(1);

    // Date now lies before the last renewal, although 15 seconds have passed since. A check by
    // Date would take the token for just renewed and go on refusing to replace it.
    vi.setSystemTime(Date.now() - 600_000);
    vi.advanceTimersByTime(15_000);
    provider = () => renewed('ada', 1);
    expect(await replaceRefusedToken(idToken), 'the clock was set back').toBe(true);
  });

  it('retries a failed renewal after 15 seconds', async () => {
    const idToken = storeSignIn('ada', -1);
    signedInWith(idToken);
    expect(await getIdToken()).toBe(idToken);
    // At 10 seconds the failed attempt still holds back the next one; at 16 seconds a second
    // request is allowed. Each call returns the expired token rather than nothing.
    vi.advanceTimersByTime(10_000);
    expect(await getIdToken()).toBe(idToken);
    expect(requests).toHaveLength(1);
    vi.advanceTimersByTime(6_000);
    expect(await getIdToken()).toBe(idToken);
    // This polls, because the second request may be recorded only after the token has been
    // returned.
    await vi.waitFor(() => expect(requests).toHaveLength(2));
  });

  it('waits at most one second for a renewal if the old token is still known', async () => {
    // 60 seconds are within the 90-second margin, so a renewal starts, but the old token can still
    // serve if no answer comes.
    const idToken = storeSignIn('ada', 60);
    signedInWith(idToken);
    provider = () => new Promise(() => {});
    const asked = getIdToken();
    await vi.advanceTimersByTimeAsync(1000);
    expect(await asked).toBe(idToken);
  });

  it('discards a renewal that finishes after another account has signed in', async () => {
    signedInWith(storeSignIn('ada', -1));
    let finish: (answer: Answer) => void = () => {};
    provider = () => new Promise((resolve) => (finish = resolve));
    const late = getAuthSession();
    // Lets the pending promises run, so that the request reaches the provider and `finish` is set.
    // Without this step, the call below would do nothing and the renewal would never end.
    await vi.advanceTimersByTimeAsync(0);

    // Both the selection and the credentials change before the answer for the first account
    // arrives. The late result must neither be returned nor overwrite the new token.
    const other = token('bob', 3600);
    selectAuthProvider('google', other);
    signedInWith(other);
    finish(renewed('ada'));
    expect(await late).toBeNull();
    expect(credentialsVar().idToken).toBe(other);
    expect(await getIdToken()).toBe(other);
  });

  it.each([
    { name: 'after signing out', prepare: () => markSignedOut() },
    {
      name: 'if the stored selection is unreadable',
      prepare: () => localStorage.setItem(SELECTION_KEY, '{'),
    },
    {
      name: 'if another account is selected',
      prepare: () => localStorage.setItem(SELECTION_KEY, '{"provider":"google","subject":"bob"}'),
    },
  ])('returns no token: $name', async ({ prepare }) => {
    // The sign-in is complete and valid for another hour before `prepare` runs, so an empty result
    // comes from the changed selection and not from an expired token.
    signedInWith(storeSignIn('ada', 3600));
    prepare();
    expect(await getIdToken()).toBe('');
  });
});

describe('Google session', () => {
  function storeSession(secondsLeft: number) {
    const idToken = token('ada', secondsLeft);
    const session = {
      email: 'ada@example.com',
      idToken,
      accessToken: 'access',
      refreshToken: 'old',
      authProvider: 'google' as const,
      tokenType: 'Bearer',
      expiresAt: null,
    };
    storeGoogleSession(session);
    selectAuthProvider('google', idToken);
    return session;
  }

  it('is kept while the provider is unreachable', async () => {
    // The steps build on each other. Two passing failures keep the session, then a refusal drops
    // it, and the last call shows that it stays dropped even when the provider can no longer be
    // reached.
    const session = storeSession(-60);
    expect(await getGoogleSession()).toEqual(session);
    provider = () => ({ status: 503, body: {} });
    expect(await getGoogleSession()).toEqual(session);
    provider = () => ({ status: 400, body: { error: 'invalid_grant' } });
    expect(await getGoogleSession()).toBeNull();
    provider = () => 'no network';
    expect(await getGoogleSession()).toBeNull();
  });

  it('keeps its refresh token if the renewal returns no new one', async () => {
    storeSession(-60);
    const idToken = token('ada', 3600);
    // The answer has no refresh token. Losing the old one here would make this renewal the last.
    provider = () => ({ status: 200, body: { id_token: idToken, access_token: 'new' } });
    expect(await getGoogleSession()).toMatchObject({ idToken, accessToken: 'new', refreshToken: 'old' });
  });
});
