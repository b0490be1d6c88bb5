/*
 * Holds the state and the steps behind the sign-in form. A submit either confirms a code, signs in
 * or creates an account, depending on the mode and on whether an address waits for confirmation. A
 * new account that needs confirmation stores its address, which opens the code step; a correct
 * code leads back to sign-in with the address filled in. The mode itself is owned by the caller
 * and changes through onModeChange.
 */
import { useEffect, useState, type FormEvent } from 'react';
import { authOperations } from '../../../data/account/authOperations';
import { credentialsVar, type Credentials } from '../../../data/reactiveVars';
import {
  getGoogleSignInAvailability,
  GOOGLE_COULD_NOT_BE_ENABLED,
  type GoogleSignInAvailability,
  type GoogleSignInMode,
} from '../../../data/session/googleSignIn';
import { settings } from '../../../settings';
import { showSuccessToast } from '../../../ui/toasts/toasts';

export type AuthMode = GoogleSignInMode;
export type AuthField = 'email' | 'password' | 'code';
type FieldTexts = Record<AuthField, string>;

export interface AuthFormProps {
  credentials: Credentials;
  mode: AuthMode;
  onModeChange: (mode: AuthMode) => void;
}

const EMPTY: FieldTexts = { email: '', password: '', code: '' };

/**
 * Created once when the module loads, so each form works on the same credentials variable.
 */
const { operations } = authOperations(credentialsVar);

export function useAuthForm({ credentials, mode, onModeChange }: AuthFormProps) {
  const [values, setValues] = useState(EMPTY);
  const [errors, setErrors] = useState(EMPTY);
  /** The e-mail address of a new account that is not confirmed yet. */
  const [pendingEmail, setPendingEmail] = useState('');
  const google = useGoogleAvailability();
  // Derived, not stored: a pending address counts in sign-up mode alone, so sign-in cannot end up
  // in the code step.
  const isVerifying = mode === 'signup' && pendingEmail !== '';

  function setValue(field: AuthField, value: string): void {
    setValues((current) => ({ ...current, [field]: value }));
    setErrors((current) => ({ ...current, [field]: '' }));
  }

  // Leaving the code step drops the pending address, while the typed e-mail and password stay for
  // the other mode.
  function changeMode(next: AuthMode): void {
    onModeChange(next);
    setPendingEmail('');
    setValues((current) => ({ ...current, code: '' }));
    setErrors(EMPTY);
  }

  // Replaces all values, so the password typed for the failed sign-in is cleared and just the
  // address is carried over.
  function createRequiredAccount(): void {
    changeMode('signup');
    setValues({ ...EMPTY, email: credentials.accountSetupRequiredEmail ?? '' });
  }

  async function submit(event: FormEvent): Promise<void> {
    event.preventDefault();
    if (isVerifying) return verify();

    // Trimming serves the check alone: a password of spaces counts as missing, but a valid one is
    // sent exactly as typed.
    const missing = {
      ...EMPTY,
      email: values.email.trim() ? '' : 'Email is required',
      password: values.password.trim() ? '' : 'Password is required',
    };
    setErrors(missing);
    if (missing.email || missing.password) return;
    if (mode === 'signin') return operations.signIn(values.email, values.password);
    await createAccount();
  }

  async function createAccount(): Promise<void> {
    const result = await operations.signUp(values.email, values.password);
    // Without a result the form stays as it is, so the user can try again.
    if (!result) return;
    if (result.needsConfirmation) {
      if (!settings.usesStandIn) showSuccessToast('EmailVerificationPending');
      setPendingEmail(result.email);
      setValues((current) => ({ ...current, code: '' }));
      return;
    }
    // An account that existed before gets no success message. The typed e-mail and password stay
    // in the fields, ready for sign-in.
    if (!result.existingAccount) showSuccessToast('EmailVerificationSuccess');
    onModeChange('signin');
  }

  async function verify(): Promise<void> {
    const isMissing = values.code.trim() === '';
    setErrors({ ...EMPTY, code: isMissing ? 'Verification code is required' : '' });
    // An empty code ends here before any request is made; a rejected one keeps the code step open.
    if (isMissing || !(await operations.confirmSignUp(pendingEmail, values.code))) return;

    showSuccessToast('EmailVerificationSuccess');
    changeMode('signin');
    // pendingEmail still has the value from the render that started this call, although changeMode
    // has just cleared the state.
    setValues({ ...EMPTY, email: pendingEmail });
  }

  async function resendCode(): Promise<void> {
    if (await operations.resendSignUpCode(pendingEmail)) showSuccessToast('ConfirmationCodeSent');
  }

  return {
    values,
    errors,
    pendingEmail,
    isVerifying,
    google,
    setValue,
    changeMode,
    createRequiredAccount,
    submit,
    resendCode,
    signInWithGoogle: () => operations.signInWithGoogle(mode),
  };
}

function useGoogleAvailability(): GoogleSignInAvailability {
  // Until the answer arrives, the Google button is disabled and no message explains it.
  const [availability, setAvailability] = useState<GoogleSignInAvailability>({ available: false });
  useEffect(() => {
    let isShown = true;
    // The catch comes before the then, so a failed check becomes an ordinary "not available"
    // answer with a message. isShown keeps a late answer from setting state after the form has
    // unmounted.
    void getGoogleSignInAvailability()
      .catch(() => ({ available: false, message: GOOGLE_COULD_NOT_BE_ENABLED }))
      .then((answer) => isShown && setAvailability(answer));
    return () => {
      isShown = false;
    };
  }, []);
  return availability;
}
