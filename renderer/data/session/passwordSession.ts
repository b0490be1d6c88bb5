import { settings } from '../../settings';
import type { AuthSession } from '../reactiveVars';
import { claimText, isFreshToken } from './jwt';
import { poolStorage } from './sealedTokens';
import { withTimeLimit } from './withTimeLimit';

const RENEWAL_LIMIT = 5000;

/** Only these answers mean that the provider does not accept the account any more. */
const REFUSALS = new Set([
  'NotAuthorizedException',
  'PasswordResetRequiredException',
  'UserNotConfirmedException',
  'UserNotFoundException',
]);

/** So the user-pool client names what it keeps. It is read here without it: the client is large. */
const PREFIX = `CognitoIdentityServiceProvider.${settings.userPool.clientId}.`;

/** Resolves when the tokens of the last sign-in lie on the disk. */
export const passwordSessionSaved = () => poolStorage.saved();

export function clearPasswordSession(): void {
  for (const key of Object.keys(localStorage)) if (key.startsWith(PREFIX)) poolStorage.removeItem(key);
}

/**
 * The session of a password account, renewed when it is about to expire. While the provider cannot be reached the stored
 * one is answered as it is. Null when there is none, or the provider refuses it.
 */
export async function getPasswordSession(
  forceRefresh = false,
  username = poolStorage.getItem(`${PREFIX}LastAuthUser`),
): Promise<AuthSession | null> {
  const stored = username && readStoredSession(username);
  if (!stored) return null;
  const renew = async () => {
    await poolStorage.unseal();
    const session = readStoredSession(username) ?? stored;
    if (!session.refreshToken || (!forceRefresh && isFreshToken(session.idToken))) return session;
    const { renewSession } = await import('./userPool');
    return renewSession(username, session.refreshToken);
  };
  try {
    return await withTimeLimit(renew(), RENEWAL_LIMIT);
  } catch (error) {
    return REFUSALS.has((error as { code?: string }).code ?? '') ? null : stored;
  }
}

function readStoredSession(username: string): AuthSession | null {
  const read = (name: string) => poolStorage.getItem(`${PREFIX}${username}.${name}`) ?? '';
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
