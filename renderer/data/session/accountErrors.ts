/*
 * Translates errors from sign-up and sign-in into messages for the user and into short codes for
 * reports. Everything rests on searching the error's text for known codes, so the order of the
 * checks decides which result wins when several match. The functions keep no state and do not
 * throw errors themselves; those that build an `Error` return it.
 */
import { errorMessage } from '../../domain/formats/errorMessage';
import type { AuthErrorCode } from '../reactiveVars';

const GOOGLE_OWNERSHIP_TEXT =
  'Google could not verify ownership of this email address. Use a verified Gmail or Google Workspace account, or contact TAVIK support.';

/** Returns unknown errors unchanged. */
export function mapAccountError(error: unknown): unknown {
  const text = errorMessage(error);
  // Checked first, so a text that also contains one of the codes below still leads the user to
  // sign in.
  if (isExistingAccountError(error)) {
    return new Error(
      'This account already exists. Sign in or use Forgot your password to choose a password.',
    );
  }
  if (text.includes('IDENTITY_REVIEW_REQUIRED') || text.includes('ACCOUNT_CONFIRMATION_OR_REVIEW_REQUIRED')) {
    return new Error(
      'This account needs an identity review. Contact TAVIK support before creating another account.',
    );
  }
  if (text.includes('GOOGLE_EMAIL_OWNERSHIP_PROOF_REQUIRED')) return new Error(GOOGLE_OWNERSHIP_TEXT);
  return error;
}

/**
 * The exception name is accepted in the `code` property or in the text. The optional chaining
 * allows for a thrown null.
 */
export function isExistingAccountError(error: unknown): boolean {
  const text = errorMessage(error);
  return (
    (error as { code?: string } | null)?.code === 'UsernameExistsException' ||
    text.includes('UsernameExistsException') ||
    text.includes('ACCOUNT_EXISTS_USE_SIGN_IN')
  );
}

/** The steps of a Google sign-in, as they appear in error reports. */
export type GoogleSignInStep =
  'google-callback' | 'tvk-registration' | 'native-account-profile' | 'native-account-restart';

/**
 * Only the ownership code takes precedence over the step. A failure in `google-callback` is
 * otherwise reported as a failed Google sign-in whatever its text says, and the other steps do not
 * affect the result.
 */
export function accountLoadError(
  error: unknown,
  step?: GoogleSignInStep,
): { authErrorCode: AuthErrorCode; authErrorMessage: string } {
  const text = errorMessage(error);
  const includesAny = (...codes: string[]) => codes.some((code) => text.includes(code));

  if (includesAny('GOOGLE_EMAIL_OWNERSHIP_PROOF_REQUIRED')) {
    return {
      authErrorCode: 'GOOGLE_EMAIL_OWNERSHIP_PROOF_REQUIRED',
      authErrorMessage: GOOGLE_OWNERSHIP_TEXT,
    };
  }
  if (step === 'google-callback') {
    return {
      authErrorCode: 'GOOGLE_SIGN_IN_FAILED',
      authErrorMessage: 'Google sign-in could not be completed. Try again or choose another account.',
    };
  }
  // Must come before the next check, whose prefix `ACCOUNT_PROFILE_` matches this code too and
  // would hide the advice to stop timing.
  if (includesAny('ACCOUNT_PROFILE_TIMING_ACTIVE')) {
    return {
      authErrorCode: 'ACCOUNT_PROFILE_TIMING_ACTIVE',
      authErrorMessage:
        'Stop timing and disconnect local devices before switching accounts. Your local data and pending uploads are preserved.',
    };
  }
  // The codes that end in an underscore are prefixes and cover whole families, such as
  // `ACCOUNT_PROFILE_CLOSE_FAILED`.
  if (includesAny('IDENTITY_REVIEW_REQUIRED', 'RELEASE_PROFILE_', 'ACCOUNT_PROFILE_')) {
    return {
      authErrorCode: 'ACCOUNT_PROFILE_UNAVAILABLE',
      authErrorMessage:
        'Your account could not be opened safely. Your local data and pending uploads are preserved. Try signing in again.',
    };
  }
  return {
    authErrorCode: 'CLOUD_PROFILE_UNAVAILABLE',
    authErrorMessage: 'Your account could not be loaded. Check your connection and try signing in again.',
  };
}

/**
 * Has no `g` flag, so `exec` starts at the beginning of the text on every call. Since the
 * underscore is a word character, `\b` prevents a match inside a longer name: `MY_OAUTH_FAILED`
 * yields nothing.
 */
const REPORTED_CODE =
  /\b(?:IDENTITY_REVIEW_REQUIRED|VERIFIED_SIGN_IN_REQUIRED|GOOGLE_EMAIL_OWNERSHIP_PROOF_REQUIRED|(?:ACCOUNT_PROFILE|OAUTH|RELEASE_PROFILE)_[A-Z_]*)\b/;

/** Contains neither tokens nor the error's own text. */
export function describeAuthFailure(error: unknown): { code: string; errorType: string } {
  const text = errorMessage(error);
  const name = error instanceof Error ? error.name : '';
  // Any other name, and any thrown value that is not an `Error`, is reported as plain `Error`, so
  // custom names do not reach the report.
  const errorType = ['TypeError', 'ReferenceError', 'SecurityError', 'AbortError'].includes(name)
    ? name
    : 'Error';
  return { code: failureCode(text), errorType };
}

/**
 * Goes from specific to general. A known code is returned as it stands, while other texts are
 * reduced to a fixed category: "Failed to fetch" becomes `AUTH_NETWORK_FAILED`. A text that
 * mentions both the network and `invalid_grant` counts as a network failure.
 */
function failureCode(text: string): string {
  const code = REPORTED_CODE.exec(text)?.[0];
  // The pattern sets no limit on the length of a code, so one above 80 characters is passed over
  // and the text is categorized below.
  if (code && code.length <= 80) return code;
  if (/fetch|network/i.test(text)) return 'AUTH_NETWORK_FAILED';
  if (text.includes('invalid_grant')) return 'OAUTH_CODE_REJECTED';
  if (/sign-in state|expired|state mismatch|could not be verified/i.test(text)) return 'OAUTH_STATE_INVALID';
  return 'AUTH_REQUEST_FAILED';
}
