/*
 * Runs the real account operations against a mocked user pool, desktop bridge and `fetch`, and
 * checks the credentials, tokens and messages that result. The operations are created once and
 * shared by all tests, so `beforeEach` resets the credentials, the storage and the default
 * answers. A test then overrides the one answer it is about.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { showErrorToast } from '../../ui/toasts/toasts';
import { credentialsVar, signedOutCredentials } from '../reactiveVars';
import { getIdToken, selectAuthProvider } from '../session/authSession';
import type * as UserPool from '../session/userPool';
import { authOperations } from './authOperations';

/**
 * `vi.mock` calls are moved above the imports, so the functions their factories use must be
 * hoisted too.
 */
const pool = vi.hoisted(() => ({ signIn: vi.fn(), signUp: vi.fn(), resend: vi.fn() }));
const shell = vi.hoisted(() => ({ prepare: vi.fn(), commit: vi.fn() }));

vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn() }));
// Keeps the real module and replaces just the three functions that would contact the user pool.
vi.mock('../session/userPool', async (original) => ({
  ...(await original<typeof UserPool>()),
  signInWithPassword: pool.signIn,
  signUpWithPassword: pool.signUp,
  resendConfirmationCode: pool.resend,
}));
vi.mock('../desktopBridge', () => ({
  desktopBridge: {
    prepareAccountProfile: shell.prepare,
    commitAccountProfile: shell.commit,
    getAppVersion: async () => '1',
    reportDiagnosticEvent: async () => null,
  },
}));

/**
 * In seconds, the unit of the `exp` claim in a JSON Web Token.
 */
const FAR_FUTURE = 4_102_444_800;
/**
 * Holds the results of both registration requests, because `fetch` gives the same answer whichever
 * is sent.
 */
const done = { data: { registerUser: 'SUCCESS', registerLoginMetadata: 'SUCCESS' } };

const { operations } = authOperations(credentialsVar);
/**
 * Read at the time of each `fetch`, so a test can change the answer between two sign-ins.
 */
let registration: () => Promise<unknown>;

beforeEach(() => {
  localStorage.clear();
  credentialsVar(signedOutCredentials);
  vi.mocked(showErrorToast).mockClear();
  pool.signIn.mockImplementation(async (email: string) => poolSession(email));
  shell.prepare.mockResolvedValue({ state: 'ready' });
  shell.commit.mockResolvedValue(true);
  registration = async () => done;
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify(await registration())));
});

afterEach(() => vi.unstubAllGlobals());

/**
 * Has the three parts of a JSON Web Token, but only the middle one carries data. The signature is
 * a plain word, so these tokens work only where the signature is not verified.
 */
function token(email: string): string {
  return `e30.${btoa(JSON.stringify({ sub: `id of ${email}`, email, exp: FAR_FUTURE }))}.signature`;
}

/**
 * The user name equals the `sub` claim of the token, so both identify the same account.
 */
function poolSession(email: string) {
  const tokens = { idToken: token(email), accessToken: 'access', refreshToken: 'refresh' };
  return { username: `id of ${email}`, session: { email, ...tokens, authProvider: 'password' } };
}

/**
 * The message defaults to the code, which is why a short password is expected to show
 * `InvalidPasswordException`.
 */
function poolError(code: string, message = code) {
  return Object.assign(new Error(message), { code });
}

describe('signing in with a password', () => {
  it('converts the e-mail address to lower case before the sign-in', async () => {
    // The mocked pool builds the session from the address it receives, so the expected e-mail
    // shows that spaces and capitals were removed before the call.
    await operations.signIn(' Ada@Example.com ', 'secret');
    expect(credentialsVar()).toMatchObject({
      isAuthenticated: true,
      isAuthenticating: false,
      email: 'ada@example.com',
      authProvider: 'password',
    });
    expect(await getIdToken()).toBe(token('ada@example.com'));
  });

  it('shows the reason for a refused sign-in', async () => {
    const refusal = poolError('NotAuthorizedException', 'Incorrect username or password.');
    pool.signIn.mockRejectedValue(refusal);
    await operations.signIn('ada@example.com', 'wrong');
    expect(showErrorToast).toHaveBeenCalledWith(refusal, 'unknown error');
    expect(credentialsVar()).toEqual(signedOutCredentials);
  });

  // Registration can fail through an unexpected status or through a GraphQL error, and each leads
  // to its own error code.
  it.each([
    {
      name: 'the registration is incomplete',
      answer: { data: { registerUser: 'LATER' } },
      code: 'CLOUD_PROFILE_UNAVAILABLE',
    },
    {
      name: 'the account is under review',
      answer: { errors: [{ message: 'IDENTITY_REVIEW_REQUIRED' }] },
      code: 'ACCOUNT_PROFILE_UNAVAILABLE',
    },
  ])('does not sign the user in if $name', async ({ answer, code }) => {
    registration = async () => answer;
    await operations.signIn('ada@example.com', 'secret');
    expect(credentialsVar()).toMatchObject({
      isAuthenticated: false,
      isAuthenticating: false,
      authErrorCode: code,
    });
    // The pool accepted the password, yet no token may be handed out without a completed
    // registration.
    expect(await getIdToken()).toBe('');
  });

  it('keeps the account of the latest sign-in if an earlier sign-in finishes later', async () => {
    // Ada's registration hangs until `answerFirst` is called. Bob signs in completely in between,
    // so Ada's answer arrives last and must be ignored.
    let answerFirst: (answer: unknown) => void = () => {};
    const firstRegistration = vi.fn(() => new Promise((resolve) => (answerFirst = resolve)));
    registration = firstRegistration;
    const first = operations.signIn('ada@example.com', 'secret');
    // Ada's request must have started before `registration` is replaced, or it would get Bob's
    // immediate answer and the order would be lost.
    await vi.waitFor(() => expect(firstRegistration).toHaveBeenCalled());

    registration = async () => done;
    await operations.signIn('bob@example.com', 'secret');
    answerFirst(done);
    await first;
    expect(credentialsVar().email).toBe('bob@example.com');
  });

  it('returns no ID token while the application restarts to open the account’s data', async () => {
    shell.prepare.mockResolvedValue({ state: 'restart-required', transitionId: 'T' });
    await operations.signIn('ada@example.com', 'secret');
    // The mocked commit resolves to `true`, which ends the sign-in before the session is applied.
    expect(shell.commit).toHaveBeenCalledWith('T');
    expect(credentialsVar().isAuthenticated).toBe(false);
    expect(await getIdToken()).toBe('');
    // The choice of provider must be in the storage already, because memory does not survive the
    // restart.
    expect(localStorage.getItem('tavikKvAuthSessionSelection')).toContain('"provider":"password"');
  });
});

describe('signing up', () => {
  const exists = poolError('UsernameExistsException');

  // `signUp` resolves to whether the account is already confirmed, so `false` leads to the
  // confirmation step. For an existing account, the outcome of `resend` decides between confirming
  // and signing in.
  it.each([
    { name: 'a new e-mail', signUp: async () => false, answer: { needsConfirmation: true } },
    {
      name: 'an account that was never confirmed',
      signUp: async () => Promise.reject(exists),
      resend: async () => {},
      answer: { needsConfirmation: true },
    },
    {
      name: 'an existing account',
      signUp: async () => Promise.reject(exists),
      // Both the code and the wording of this refusal are needed to recognise a confirmed account.
      resend: async () =>
        Promise.reject(poolError('InvalidParameterException', 'User is already confirmed.')),
      answer: { needsConfirmation: false, existingAccount: true },
      toast: 'This account already exists. Sign in or use Forgot your password to choose a password.',
    },
    {
      name: 'a short password',
      signUp: async () => Promise.reject(poolError('InvalidPasswordException')),
      answer: null,
      toast: 'InvalidPasswordException',
    },
  ])(
    'returns the next step of the sign-up, or null after a failure: $name',
    async ({ signUp, resend, answer, toast }) => {
      pool.signUp.mockImplementation(signUp);
      pool.resend.mockImplementation(resend ?? (async () => {}));
      const result = await operations.signUp('Ada@example.com', 'secret');
      // `answer &&` keeps `null` for a failure; otherwise the lower-case address is added to the
      // expected result.
      expect(result).toEqual(answer && { email: 'ada@example.com', ...answer });
      expect(credentialsVar().isAuthenticating).toBe(false);
      // Compares the complete list of messages, so the rows without `toast` also prove that none
      // was shown.
      const shown = vi.mocked(showErrorToast).mock.calls.map(([error]) => (error as Error).message);
      expect(shown).toEqual(toast ? [toast] : []);
    },
  );
});

describe('a sign-in callback that this page did not request', () => {
  const CALLBACK = 'tavik-kv://oauth/callback?code=stolen&state=foreign';

  it('does not change the signed-in account', async () => {
    await operations.signIn('ada@example.com', 'secret');
    const before = credentialsVar();
    expect(await operations.completeGoogleSignIn(CALLBACK)).toBe(false);
    // `toBe` compares identity, so even setting an equal copy of the credentials would fail.
    expect(credentialsVar()).toBe(before);
  });

  it('is reported as a failed sign-in when nobody is signed in', async () => {
    expect(await operations.completeGoogleSignIn(CALLBACK)).toBe(false);
    // Without a selected account there is nothing to protect, so the failure is reported instead
    // of being ignored.
    expect(credentialsVar().authErrorCode).toBe('GOOGLE_SIGN_IN_FAILED');
  });
});

describe('setUserInfo', () => {
  it("accepts only the signed-in user's own record", async () => {
    // Set up by hand, because `setUserInfo` needs both the signed-in address in the credentials
    // and a session from the selected provider.
    selectAuthProvider('password', token('ada@example.com'));
    credentialsVar({
      ...signedOutCredentials,
      isAuthenticated: true,
      email: 'ada@example.com',
      idToken: token('ada@example.com'),
    });
    await operations.setUserInfo({ email: 'bob@example.com', company_api_token: 'B' });
    expect(credentialsVar().companyApiToken).toBe('');
    // Differs from the signed-in address only in case, so it counts as the same user.
    await operations.setUserInfo({ email: 'ADA@example.com', company_api_token: 'A' });
    expect(credentialsVar().companyApiToken).toBe('A');
  });
});
