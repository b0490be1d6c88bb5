import {
  AuthenticationDetails,
  CognitoUser,
  CognitoUserAttribute,
  CognitoUserPool,
  type CognitoUserSession,
} from 'amazon-cognito-identity-js';
import type { AuthSession } from '../reactiveVars';
import { settings } from '../settings';
import { claimText } from './jwt';
import { PoolStorage } from './sealedTokens';
import { withTimeLimit } from './withTimeLimit';

const RENEWAL_LIMIT = 5000;

/** Only these answers mean that the provider does not accept the account any more. */
const REFUSALS = new Set([
  'NotAuthorizedException',
  'PasswordResetRequiredException',
  'UserNotConfirmedException',
  'UserNotFoundException',
]);

const { poolId, clientId, endpoint } = settings.userPool;

const storage = new PoolStorage();
/** Resolves when the tokens of the last sign-in lie on the disk. */
export const passwordSessionSaved = () => storage.saved();

const userPool = new CognitoUserPool({
  UserPoolId: poolId,
  ClientId: clientId,
  endpoint: endpoint ?? undefined,
  Storage: storage,
});
renewWithoutRepeating(userPool);

/** The client would repeat a refused renewal for six seconds, with everybody waiting for their token. */
function renewWithoutRepeating(pool: CognitoUserPool): void {
  const { client } = pool as unknown as { client: Record<'request' | 'requestWithRetry', unknown> };
  client.requestWithRetry = client.request;
}

export function cognitoUserFor(username: string): CognitoUser {
  return new CognitoUser({ Username: username, Pool: userPool, Storage: storage });
}

export function signInWithPassword(
  email: string,
  password: string,
): Promise<{ user: CognitoUser; session: CognitoUserSession }> {
  const user = cognitoUserFor(email);
  const details = new AuthenticationDetails({ Username: email, Password: password });
  return new Promise((resolve, reject) => {
    const refuseChallenge = () =>
      reject(new Error('This account needs a sign-in step that is not supported here.'));
    user.authenticateUser(details, {
      onSuccess: (session) => resolve({ user, session }),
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

/** Answers whether the pool took the account without asking for a code. */
export async function signUpWithPassword(email: string, password: string): Promise<boolean> {
  const attributes = [new CognitoUserAttribute({ Name: 'email', Value: email })];
  const result = await answer<{ userConfirmed: boolean }>((done) =>
    userPool.signUp(email, password, attributes, [], done),
  );
  return result.userConfirmed;
}

export async function confirmRegistration(email: string, code: string): Promise<void> {
  await answer((done) => cognitoUserFor(email).confirmRegistration(code, true, done));
}

export async function resendConfirmationCode(email: string): Promise<void> {
  await answer((done) => cognitoUserFor(email).resendConfirmationCode(done));
}

export function signOutOfUserPool(): void {
  userPool.getCurrentUser()?.signOut();
}

/**
 * The session of a password account, renewed when it has expired. While the provider cannot be reached the stored
 * one is answered as it is. Null when there is none, or the provider refuses it.
 */
export async function getPasswordSession(username: string | undefined): Promise<AuthSession | null> {
  const user = username ? cognitoUserFor(username) : userPool.getCurrentUser();
  const stored = user && readStoredSession(user.getUsername());
  if (!stored) return null;
  const renew = async () => {
    await storage.unseal();
    return answer<CognitoUserSession>((done) => user.getSession(done));
  };
  try {
    return toAuthSession(await withTimeLimit(renew(), RENEWAL_LIMIT));
  } catch (error) {
    return REFUSALS.has((error as { code?: string }).code ?? '') ? null : stored;
  }
}

export function toAuthSession(session: CognitoUserSession): AuthSession {
  const idToken = session.getIdToken().getJwtToken();
  return {
    email: claimText(idToken, 'email'),
    idToken,
    accessToken: session.getAccessToken().getJwtToken(),
    refreshToken: session.getRefreshToken().getToken(),
    authProvider: 'password',
  };
}

/** What the pool's client keeps between two runs. */
function readStoredSession(username: string): AuthSession | null {
  const read = (name: string) =>
    storage.getItem(`CognitoIdentityServiceProvider.${clientId}.${username}.${name}`) ?? '';
  const idToken = read('idToken');
  if (!idToken) return null;
  return {
    email: claimText(idToken, 'email'),
    idToken,
    accessToken: read('accessToken'),
    refreshToken: read('refreshToken'),
    authProvider: 'password',
  };
}

function answer<T>(call: (done: (error: unknown, result?: unknown) => void) => void): Promise<T> {
  return new Promise((resolve, reject) =>
    call((error, result) => (error ? reject(error as Error) : resolve(result as T))),
  );
}
