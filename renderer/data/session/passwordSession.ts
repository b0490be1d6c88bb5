import { settings } from '../../settings';
import type { AuthSession } from '../reactiveVars';
import { claimText, isFreshToken } from './jwt';
import { poolStorage } from './sealedTokens';
import { withTimeLimit } from './withTimeLimit';

const RENEWAL_TIMEOUT_MS = 5000;

/** Only these errors mean that the provider no longer accepts the account. */
const REFUSALS = new Set([
  'NotAuthorizedException',
  'PasswordResetRequiredException',
  'UserNotConfirmedException',
  'UserNotFoundException',
]);

/** Read directly, because the user-pool client is large and loaded on demand. */
const STORAGE_PREFIX = `CognitoIdentityServiceProvider.${settings.userPool.clientId}.`;

export const passwordSessionSaved = () => poolStorage.saved();

export function clearPasswordSession(): void {
  for (const key of Object.keys(localStorage))
    if (key.startsWith(STORAGE_PREFIX)) poolStorage.removeItem(key);
}

/**
 * Renews the session if it is about to expire and the provider is reachable. Returns null if there is no session or the
 * provider refuses it.
 */
export async function getPasswordSession(
  forceRefresh = false,
  username = poolStorage.getItem(`${STORAGE_PREFIX}LastAuthUser`),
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
    return await withTimeLimit(renew(), RENEWAL_TIMEOUT_MS);
  } catch (error) {
    return REFUSALS.has((error as { code?: string }).code ?? '') ? null : stored;
  }
}

function readStoredSession(username: string): AuthSession | null {
  const read = (name: string) => poolStorage.getItem(`${STORAGE_PREFIX}${username}.${name}`) ?? '';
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
