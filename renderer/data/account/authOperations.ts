/*
 * Implements signing up, in and out, with a password or with Google, and writes the outcome to the
 * reactive credentials. Both sign-in paths register the user in the cloud, prepare the native
 * account profile, select the provider, commit the profile and only then apply the session.
 * Several operations may overlap, so they share a counter: a sign-in notes its number and stops
 * after a wait if the number has changed. Failures clear the account and leave an error in the
 * credentials or show a message.
 */
import type { ReactiveVar } from '@apollo/client';
import { errorMessage } from '../../domain/formats/errorMessage';
import type { UserInfo } from '../../domain/generated/records';
import { showErrorToast } from '../../ui/toasts/toasts';
import { desktopBridge } from '../desktopBridge';
import { signedOutCredentials, type AuthSession, type Credentials } from '../reactiveVars';
import { isDesktopApp } from '../runMode';
import {
  commitNativeAccountProfile,
  normalizeEmail,
  prepareNativeAccountProfile,
  trackAnalyticsEvent,
} from '../session/accessMetadata';
import {
  accountLoadError,
  describeAuthFailure,
  isExistingAccountError,
  mapAccountError,
  type GoogleSignInStep,
} from '../session/accountErrors';
import { isAccountSelected } from '../session/authSelection';
import { getAuthSession, markSignedOut, selectAuthProvider } from '../session/authSession';
import { clearGoogleSession, sealGoogleSession, storeGoogleSession } from '../session/googleSession';
import {
  GoogleAccountLinkedError,
  handleOAuthCallback,
  startGoogleSignIn,
  type GoogleSignInMode,
} from '../session/googleSignIn';
import { clearPasswordSession, passwordSessionSaved } from '../session/passwordSession';
import { openHostedSignOut, registerCloudUser, registerLoginMetadata } from './cloudAccount';

/** Loaded on demand, because the user pool's client is large. */
const loadUserPool = () => import('../session/userPool');

/**
 * `existingAccount` is set only for an account that is already confirmed; the user should then
 * sign in instead of entering a code.
 */
export interface SignUpResult {
  email: string;
  needsConfirmation: boolean;
  existingAccount?: true;
}

/**
 * Merged into an update to remove the error of an earlier attempt.
 */
const noAccountError = { accountSetupRequiredEmail: null, authErrorCode: null, authErrorMessage: null };

function createOperations(credentialsVar: ReactiveVar<Credentials>) {
  // The number of the latest attempt to sign in or out. Older attempts must not change anything.
  let attempt = 0;
  // The callback being completed at the moment, kept so that a repeated delivery can share its
  // result.
  let googleSignInCompletion: { attempt: number; url: string | undefined; result: Promise<boolean> } | null =
    null;

  const update = (changes: Partial<Credentials>) => credentialsVar({ ...credentialsVar(), ...changes });

  function applySession(session: AuthSession): void {
    const { email, idToken, accessToken, refreshToken, authProvider } = session;
    // Copies the fields by name, so that nothing else a session object may carry ends up in the
    // credentials.
    const tokens = { email, idToken, accessToken, refreshToken, authProvider };
    update({ ...noAccountError, ...tokens, isAuthenticated: true, isAuthenticating: false });
  }

  /** Removes the account from this computer. Returns whether it was a Google account. */
  function clearAccount(reason?: Partial<Credentials>): boolean {
    // Must be read before the credentials are reset below.
    const wasGoogle = credentialsVar().authProvider === 'google';
    // Makes any sign-in that is still waiting obsolete, so it cannot bring the account back.
    attempt += 1;
    markSignedOut();
    clearPasswordSession();
    clearGoogleSession();
    // If there is no reason, sets the same object each time, because an equal copy would render the page again.
    credentialsVar(reason ? { ...signedOutCredentials, ...reason } : signedOutCredentials);
    return wasGoogle;
  }

  function signOut(): void {
    // Only a Google account also needs the hosted sign-out. It is not awaited, because the local
    // sign-out is already complete.
    if (clearAccount()) void openHostedSignOut({ redirectWeb: true });
  }

  function setCloudAccountRequired(email: string): void {
    const wasGoogle = clearAccount({
      accountSetupRequiredEmail: email || null,
      authErrorCode: 'TAVIK_CLOUD_ACCOUNT_REQUIRED',
      authErrorMessage: 'Create your Korvel account first',
    });
    if (wasGoogle) void openHostedSignOut();
  }

  function setAccountLoadError(error: unknown, step?: GoogleSignInStep): void {
    clearAccount(accountLoadError(error, step));
  }

  async function signIn(email: string, password: string): Promise<void> {
    // If Ada's sign-in takes number 1 and Bob's then takes 2, Ada's code finds `1 !== 2` after its
    // next wait and stops without touching Bob's account.
    const ownAttempt = ++attempt;
    markSignedOut();
    update({ isAuthenticating: true });

    const signedIn = await loadUserPool()
      .then((pool) => pool.signInWithPassword(normalizeEmail(email), password))
      .catch((error: unknown) => {
        // The failure of an obsolete attempt shows no message. `signedIn` is then undefined, which
        // ends the sign-in below.
        if (ownAttempt !== attempt) return;
        showErrorToast(mapAccountError(error), 'unknown error');
        signOut();
      });
    if (!signedIn || ownAttempt !== attempt) return;

    const { session, username } = signedIn;
    try {
      // The cloud must accept the user before the provider is selected. A refusal goes to the
      // `catch`, which clears the account.
      await registerCloudUser(session.email, session.idToken);
      if (ownAttempt !== attempt) return;
      const profile = await prepareNativeAccountProfile(session.idToken);
      // The saved session has to be complete before the commit, which may restart the application.
      await passwordSessionSaved();
      if (ownAttempt !== attempt) return;
      // Only the provider that is signing in keeps a stored session; `completeCallback` clears the
      // password session in the same way.
      clearGoogleSession();
      const isRestarting = profile?.state === 'restart-required';
      selectAuthProvider('password', session.idToken, username, isRestarting);
      // `true` means that the sign-in ends here, as before a restart, so the credentials never
      // show the user as signed in.
      if (await commitNativeAccountProfile(profile)) return;
    } catch (error) {
      // An obsolete attempt must not clear the account of a newer one.
      if (ownAttempt === attempt) setAccountLoadError(error);
      return;
    }
    if (ownAttempt !== attempt) return;
    applySession(session);
    // Not awaited, so the user is signed in without waiting for this record.
    void registerLoginMetadata(session.email);
  }

  async function signUp(email: string, password: string): Promise<SignUpResult | null> {
    const address = normalizeEmail(email);
    // Stops a sign-in that is still waiting, so that it cannot complete during the sign-up.
    attempt += 1;
    update({ ...noAccountError, isAuthenticating: true });
    try {
      const { signUpWithPassword } = await loadUserPool();
      const isConfirmed = await signUpWithPassword(address, password);
      const signup_step = isConfirmed ? 'complete' : 'confirm';
      trackAnalyticsEvent('sign_up', { method: 'email', signup_step });
      return { email: address, needsConfirmation: !isConfirmed };
    } catch (error) {
      // `await` matters here: without it, `finally` would reset `isAuthenticating` while the new
      // code is still being requested.
      if (isExistingAccountError(error)) return await signUpAgain(address, error);
      showErrorToast(mapAccountError(error), 'Sign up failed');
      return null;
    } finally {
      update({ isAuthenticating: false });
    }
  }

  /** Requests a new code, which shows whether the existing account still has to be confirmed. */
  async function signUpAgain(email: string, signUpError: unknown): Promise<SignUpResult | null> {
    try {
      await (await loadUserPool()).resendConfirmationCode(email);
      return { email, needsConfirmation: true };
    } catch (error) {
      // The code alone is too general, so the message must also say that the account is confirmed.
      // Any other error is a real failure.
      const isConfirmed =
        (error as { code?: string }).code === 'InvalidParameterException' &&
        /already confirmed/i.test(errorMessage(error));
      if (!isConfirmed) {
        showErrorToast(error, 'Sign up failed');
        return null;
      }
      // Shows the original sign-up error, because the failed resend only served to find out the
      // state of the account.
      showErrorToast(mapAccountError(signUpError), 'Account already exists');
      return { email, needsConfirmation: false, existingAccount: true };
    }
  }

  async function confirmSignUp(email: string, code: string): Promise<boolean> {
    update({ isAuthenticating: true });
    try {
      // Spaces around a pasted code are removed.
      await (await loadUserPool()).confirmRegistration(normalizeEmail(email), code.trim());
      trackAnalyticsEvent('tvk_signup_confirmed', { method: 'email', signup_step: 'confirmed' });
      return true;
    } catch (error) {
      showErrorToast(error, 'Email verification failed');
      return false;
    } finally {
      update({ isAuthenticating: false });
    }
  }

  async function resendSignUpCode(email: string): Promise<boolean> {
    try {
      await (await loadUserPool()).resendConfirmationCode(normalizeEmail(email));
      return true;
    } catch (error) {
      showErrorToast(error, 'Confirmation code could not be sent');
      return false;
    }
  }

  async function signInWithGoogle(mode: GoogleSignInMode = 'signin', linkRetryCount = 0): Promise<void> {
    attempt += 1;
    markSignedOut();
    update({ ...noAccountError, isAuthenticating: true });
    try {
      const address = await startGoogleSignIn(mode, linkRetryCount);
      // In a browser the page itself leaves for the sign-in address, so `isAuthenticating` stays
      // true. The desktop application opens the address outside and keeps its page, so it resets
      // the flag.
      if (!isDesktopApp || !desktopBridge) return window.location.assign(address);
      await desktopBridge.openExternalUrl(address);
      update({ isAuthenticating: false });
    } catch (error) {
      update({ isAuthenticating: false });
      showErrorToast(error, 'Google sign-in failed');
    }
  }

  /** A callback may be delivered twice, but is completed only once. */
  function completeGoogleSignIn(url?: string): Promise<boolean> {
    // The attempt must match as well as the address, so a result from before a newer sign-in or
    // sign-out is not reused.
    if (googleSignInCompletion?.attempt === attempt && googleSignInCompletion.url === url)
      return googleSignInCompletion.result;

    const result = completeCallback(url).finally(() => {
      // A newer callback may have replaced this one and must not be forgotten. `completion` is
      // declared below, but this runs only after it has been assigned.
      if (googleSignInCompletion === completion) googleSignInCompletion = null;
    });
    const completion = { attempt, url, result };
    googleSignInCompletion = completion;
    return result;
  }

  async function completeCallback(url: string | undefined): Promise<boolean> {
    // Notes the current number without raising it, because the callback continues a sign-in that
    // has already begun.
    const ownAttempt = attempt;
    // Moves forward with the work, so that the `catch` can report which stage failed.
    let step: GoogleSignInStep = 'google-callback';
    try {
      const callbackResult = await handleOAuthCallback(url);
      if (!callbackResult) return false;
      // `mode` is needed only for the analytics below and is kept out of the stored session.
      const { mode, ...session } = callbackResult;

      step = 'tvk-registration';
      await registerCloudUser(session.email, session.idToken);
      const sealedSession = await sealGoogleSession(session);
      // Checked before anything is stored, so an obsolete callback leaves no Google session
      // behind.
      if (ownAttempt !== attempt) return false;

      step = 'native-account-profile';
      storeGoogleSession(sealedSession);
      const profile = await prepareNativeAccountProfile(session.idToken);
      if (ownAttempt !== attempt) return false;

      step = 'native-account-restart';
      clearPasswordSession();
      const isRestarting = profile?.state === 'restart-required';
      selectAuthProvider('google', session.idToken, undefined, isRestarting);
      // Counts as completed although the session is not applied here, as in `signIn`.
      if (await commitNativeAccountProfile(profile)) return true;

      if (mode === 'signup') {
        trackAnalyticsEvent('sign_up', { method: 'google', signup_step: 'complete' });
        trackAnalyticsEvent('tvk_signup_confirmed', { method: 'google', signup_step: 'confirmed' });
      }
      applySession(session);
      void registerLoginMetadata(session.email);
      return true;
    } catch (error) {
      if (ownAttempt === attempt) failGoogleSignIn(error, step);
      return false;
    }
  }

  function failGoogleSignIn(error: unknown, step: GoogleSignInStep): void {
    if (error instanceof GoogleAccountLinkedError) {
      // Starts again with the mode the error asks for. The 1 tells `startGoogleSignIn` that this
      // is a retry.
      void signInWithGoogle(error.mode, 1);
      return;
    }
    // A callback that this page did not request must not sign the user out. It may come from before a reload or from a
    // foreign page.
    if (isAccountSelected() && errorMessage(error).startsWith('OAUTH_REQUEST_MISSING')) return;

    const details = { step, ...describeAuthFailure(error) };
    // A failed report is ignored, and without a bridge the whole chain is skipped. Either way the
    // error still reaches the credentials.
    desktopBridge?.reportDiagnosticEvent({ kind: 'authentication-failure', details }).catch(() => null);
    setAccountLoadError(error, step);
  }

  // Runs `step` only if a session exists and no sign-in or sign-out began while it was fetched. A
  // missing session signs the user out, so the credentials do not keep an account that has none.
  async function whileSignedIn(step: (session: AuthSession) => void): Promise<void> {
    const ownAttempt = attempt;
    const session = await getAuthSession();
    if (ownAttempt !== attempt) return;
    if (session) step(session);
    else signOut();
  }

  function getSession(): Promise<void> {
    return whileSignedIn(applySession);
  }

  async function setUserInfo(user: Partial<UserInfo>): Promise<void> {
    const { isAuthenticated, email } = credentialsVar();
    if (!isAuthenticated || normalizeEmail(email) !== normalizeEmail(user.email)) return;
    await whileSignedIn(() =>
      update({
        companyApiToken: user.company_api_token ?? '',
        userType: user.user_type ?? '',
        isPlatformAdmin: Boolean(user.is_platform_admin),
        name: user.name ?? '',
        lastname: user.lastname ?? '',
        company: user.company ?? '',
        preferredLanguage: user.preferred_language ?? '',
        imageUrl: user.image_url ?? '',
      }),
    );
  }

  /** Null returns to the home screen. */
  function setEventToken(eventToken: string | null): Promise<void> {
    // The home screen is stored as an empty token, not as null.
    return whileSignedIn(() => update({ eventToken: eventToken ?? '' }));
  }

  return {
    signIn,
    signUp,
    confirmSignUp,
    resendSignUpCode,
    signInWithGoogle,
    completeGoogleSignIn,
    signOut,
    setCloudAccountRequired,
    setAccountLoadError,
    getSession,
    setUserInfo,
    setEventToken,
  };
}

export type AuthOperations = ReturnType<typeof createOperations>;

/**
 * Keeps one set of operations for each credentials variable. Separate sets would count attempts
 * separately and could overwrite each other's results. The weak keys do not keep an unused
 * variable in memory.
 */
const created = new WeakMap<ReactiveVar<Credentials>, AuthOperations>();

export function authOperations(credentialsVar: ReactiveVar<Credentials>): { operations: AuthOperations } {
  const operations = created.get(credentialsVar) ?? createOperations(credentialsVar);
  created.set(credentialsVar, operations);
  return { operations };
}
