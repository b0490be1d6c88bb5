/*
 * Signs password accounts in and up and renews their sessions through the Cognito client, turning
 * its callbacks into promises. One pool is created when the module loads, and each call makes a
 * short-lived user on top of it; both keep their data in `poolStorage`. Sign-in and renewal end in
 * `toAuthSession`, which also notes the pool's clock, and each request runs under the same time
 * limit.
 */
import {
  AuthenticationDetails,
  CognitoRefreshToken,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
} from 'amazon-cognito-identity-js';
import { settings } from '../../settings';
import type { AuthSession } from '../reactiveVars';
import { claimText, storePoolClockOffset } from './jwt';
import { poolStorage } from './sealedTokens';
import { withTimeLimit } from './withTimeLimit';

const REQUEST_TIMEOUT_MS = 15_000;
const { poolId, clientId, endpoint } = settings.userPool;

/**
 * A null endpoint becomes undefined, and the client then uses the default address for the pool's
 * region.
 */
const userPool = new CognitoUserPool({
  UserPoolId: poolId,
  ClientId: clientId,
  endpoint: endpoint ?? undefined,
  Storage: poolStorage,
});
disableRenewalRetries(userPool);

/** The client would retry a refused renewal for six seconds, while all requests wait for a token. */
function disableRenewalRetries(pool: CognitoUserPool): void {
  // The typings hide `client`, hence the cast. Users created from this pool share this object, so
  // one replacement covers each later renewal.
  const { client } = pool as unknown as { client: Record<'request' | 'requestWithRetry', unknown> };
  client.requestWithRetry = client.request;
}

/**
 * The storage has to be passed here too, since a user without it falls back to the client's
 * default storage instead of the pool's.
 */
function cognitoUserFor(username: string): CognitoUser {
  return new CognitoUser({ Username: username, Pool: userPool, Storage: poolStorage });
}

export function signInWithPassword(
  email: string,
  password: string,
): Promise<{ username: string; session: AuthSession }> {
  const user = cognitoUserFor(email);
  const details = new AuthenticationDetails({ Username: email, Password: password });
  return withNetworkTimeout((resolve, reject) => {
    // Only a session or an error can settle the promise, so each extra step that the pool may
    // demand is turned into an error.
    const refuseChallenge = () =>
      reject(new Error('This account needs a sign-in step that is not supported here.'));
    user.authenticateUser(details, {
      // The client can replace the typed email with the pool's own user name during sign-in, so
      // the name is read only after success.
      onSuccess: (session) => resolve({ username: user.getUsername(), session: toAuthSession(session) }),
      onFailure: reject,
      newPasswordRequired: refuseChallenge,
      mfaRequired: refuseChallenge,
      totpRequired: refuseChallenge,
      customChallenge: refuseChallenge,
      mfaSetup: refuseChallenge,
      selectMFAType: refuseChallenge,
    });
  });
}

/** Returns whether the account is already confirmed, so that the user needs no code. */
export async function signUpWithPassword(email: string, password: string): Promise<boolean> {
  const attributes = [new CognitoUserAttribute({ Name: 'email', Value: email })];
  const result = await callPool<{ userConfirmed: boolean }>((done) =>
    userPool.signUp(email, password, attributes, [], done),
  );
  return result.userConfirmed;
}

export async function confirmRegistration(email: string, code: string): Promise<void> {
  // `true` lets this user take over the email as an alias if another user already holds it;
  // otherwise the confirmation would fail.
  await callPool((done) => cognitoUserFor(email).confirmRegistration(code, true, done));
}

export async function resendConfirmationCode(email: string): Promise<void> {
  await callPool((done) => cognitoUserFor(email).resendConfirmationCode(done));
}

/** The client's own `getSession` renews only expired tokens, so a token could expire while a request is on its way. */
export async function renewSession(username: string, refreshToken: string): Promise<AuthSession> {
  // If the answer brings no new refresh token, the client carries this one over, so the returned
  // session still has one.
  const token = new CognitoRefreshToken({ RefreshToken: refreshToken });
  return toAuthSession(await callPool((done) => cognitoUserFor(username).refreshSession(token, done)));
}

function toAuthSession(session: CognitoUserSession): AuthSession {
  const idToken = session.getIdToken().getJwtToken();
  // This needs a token that has just arrived, because an old one says nothing about how far the
  // two clocks differ now.
  storePoolClockOffset(idToken);
  return {
    email: claimText(idToken, 'email'),
    idToken,
    accessToken: session.getAccessToken().getJwtToken(),
    refreshToken: session.getRefreshToken().getToken(),
    authProvider: 'password',
  };
}

function callPool<T>(call: (done: (error: unknown, result?: unknown) => void) => void): Promise<T> {
  return withNetworkTimeout((resolve, reject) =>
    call((error, result) => (error ? reject(error as Error) : resolve(result as T))),
  );
}

/** Uses the client's own text for network errors. */
function withNetworkTimeout<T>(work: ConstructorParameters<typeof Promise<T>>[0]): Promise<T> {
  // An exception thrown while the work is being started also becomes a rejection, because it
  // happens inside the Promise constructor.
  return withTimeLimit(new Promise(work), REQUEST_TIMEOUT_MS, 'Network error');
}
