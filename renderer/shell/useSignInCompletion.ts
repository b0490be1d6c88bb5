/*
 * Finishes a sign-in that returns through a callback URL, or else restores the session. A URL that
 * is already waiting is taken at the start, and later ones arrive through the listener; both go to
 * the same operation. Restoring ends once the start attempt settles, even if it fails.
 */
import { useEffect, useState } from 'react';
import { authOperations } from '../data/account/authOperations';
import { desktopBridge } from '../data/desktopBridge';
import { credentialsVar } from '../data/reactiveVars';
import { isAccountSelected } from '../data/session/authSelection';
import { getAuthSession } from '../data/session/authSession';

const { operations } = authOperations(credentialsVar);

/** Completes a sign-in in the browser, or restores the stored sign-in. Returns true while restoring. */
export function useSignInCompletion(): boolean {
  const [isRestoring, setIsRestoring] = useState(isAccountSelected);
  useEffect(() => {
    void completePendingSignIn().finally(() => setIsRestoring(false));
    return desktopBridge?.onOAuthCallback((url) => {
      // Otherwise, a reload would use the callback URL again.
      void desktopBridge?.consumeOAuthCallbackUrl().catch(() => {});
      void operations.completeGoogleSignIn(url);
    });
  }, []);
  return isRestoring;
}

async function completePendingSignIn(): Promise<void> {
  const pendingUrl = await desktopBridge?.consumeOAuthCallbackUrl().catch(() => null);
  const completed = await operations.completeGoogleSignIn(pendingUrl ?? undefined);
  const { isAuthenticating, authErrorCode } = credentialsVar();
  // A completed, running or failed sign-in has already set the credentials, so restoring a session
  // must not interfere.
  if (completed || isAuthenticating || authErrorCode) return;
  // The callback completed nothing and there is no session to restore.
  if (pendingUrl && !(await getAuthSession())) return;
  await operations.getSession();
}
