/*
 * Renders the form for signing in, creating an account and confirming an e-mail address, all in
 * one form element. The values, errors and actions come from useAuthForm, while the mode belongs
 * to the parent and the busy state to the credentials. In sign-up mode an unconfirmed address
 * swaps the e-mail and password fields for a code field, and the heading, submit label and
 * secondary button change with it. Submitting goes through the same handler in each case, which
 * picks the step itself.
 */
import EmailOutlined from '@mui/icons-material/EmailOutlined';
import LockOutlined from '@mui/icons-material/LockOutlined';
import PinOutlined from '@mui/icons-material/PinOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { settings } from '../../../settings';
import { AuthNotice } from './AuthNotice';
import { AuthTextField } from './AuthTextField';
import { GoogleLogo } from './GoogleLogo';
import { useAuthForm, type AuthFormProps, type AuthMode } from './useAuthForm';

/**
 * The whole props object goes on to the hook, which also needs onModeChange to switch the mode
 * after a sign-up or a confirmed code.
 */
export function AuthForm(props: AuthFormProps) {
  const { credentials, mode } = props;
  const { t } = useTranslation();
  const form = useAuthForm(props);
  const { isVerifying, google, pendingEmail } = form;
  // Disables the submit, resend and Google buttons while a request runs. A disabled submit button
  // also stops Enter from submitting the form, so the same request is not sent twice.
  const isBusy = credentials.isAuthenticating;
  // Builds the props that tie one text field to the hook. The name indexes both the values and the
  // errors, so a field cannot show the error of another.
  const field = (name: 'email' | 'password' | 'code') => ({
    value: form.values[name],
    error: form.errors[name],
    // setValue also clears the error of this field, so a message disappears with the first
    // keystroke.
    onChange: (value: string) => form.setValue(name, value),
  });

  // noValidate turns off the browser's own checks, so that the translated errors from the hook
  // appear instead. A click on the selected toggle button reports null, which the guard in
  // onChange drops to keep a mode selected. Focus is set when a field mounts: on the e-mail if it
  // is empty, otherwise on the password. After a confirmed code the address is already filled in,
  // so the user can type the password at once.
  return (
    <Stack
      id="tvk-home-auth"
      component="form"
      noValidate
      spacing={2.5}
      onSubmit={(event) => void form.submit(event)}
    >
      <Stack spacing={0.75}>
        <Typography variant="h5" component="h1" sx={{ fontWeight: 700 }}>
          {t(isVerifying ? 'Verify your email' : 'Welcome to TAVIK Korvel')}
        </Typography>
        <Typography sx={{ color: 'text.secondary' }}>
          {isVerifying
            ? t('Enter the verification code sent to {{email}}.', { email: pendingEmail })
            : t('Create events, manage race timing, and publish your races in the TAVIK Omnivo.')}
        </Typography>
        {isVerifying && settings.usesStandIn && (
          <Typography sx={{ color: 'warning.light' }}>
            {t('No email is sent. The code appears in the terminal where you started TVK.')}
          </Typography>
        )}
      </Stack>

      <ToggleButtonGroup
        exclusive
        fullWidth
        size="small"
        value={mode}
        onChange={(_, next: AuthMode | null) => next && form.changeMode(next)}
      >
        <ToggleButton value="signin">{t('Sign in')}</ToggleButton>
        <ToggleButton value="signup">{t('Create new account')}</ToggleButton>
      </ToggleButtonGroup>

      <AuthNotice credentials={credentials} onCreateAccount={form.createRequiredAccount} />

      {isVerifying ? (
        <AuthTextField
          key="code"
          label={t('Verification code')}
          icon={<PinOutlined />}
          autoComplete="one-time-code"
          autoFocus
          {...field('code')}
        />
      ) : (
        <>
          <AuthTextField
            label={t('Email')}
            icon={<EmailOutlined />}
            type="email"
            autoComplete="username"
            autoFocus={form.values.email === ''}
            {...field('email')}
          />
          <AuthTextField
            label={t('Password')}
            icon={<LockOutlined />}
            type="password"
            autoComplete={mode === 'signin' ? 'current-password' : 'new-password'}
            autoFocus={form.values.email !== ''}
            {...field('password')}
          />
        </>
      )}

      {mode === 'signin' && (
        <Button
          size="small"
          href={`${settings.cloudAccountUrl}/forgot`}
          target="_blank"
          rel="noopener noreferrer"
          sx={{ alignSelf: 'flex-end', textTransform: 'none' }}
        >
          {t('Forgot your password?')}
        </Button>
      )}

      <Button type="submit" variant="contained" size="large" disabled={isBusy}>
        {isBusy ? (
          <>
            <CircularProgress size={18} color="inherit" sx={{ mr: 1 }} />
            {t(mode === 'signin' ? 'logging in...' : 'Processing...')}
          </>
        ) : (
          t(submitLabel(mode, isVerifying))
        )}
      </Button>

      {isVerifying ? (
        <Button disabled={isBusy} onClick={() => void form.resendCode()}>
          {t('Resend code')}
        </Button>
      ) : (
        <>
          <Button
            variant="outlined"
            size="large"
            startIcon={<GoogleLogo />}
            disabled={isBusy || !google.available}
            onClick={() => void form.signInWithGoogle()}
            sx={{ '&.Mui-disabled': { bgcolor: 'transparent', borderColor: 'custom.containerBackground' } }}
          >
            {t('Continue with Google')}
          </Button>
          {google.message && <Alert severity="info">{t(google.message)}</Alert>}
        </>
      )}
    </Stack>
  );
}

/**
 * Gives a translation key, not the final text; the caller passes it to t.
 */
function submitLabel(mode: AuthMode, isVerifying: boolean): string {
  // Verification happens in sign-up mode alone, so sign-in needs no second check. For example,
  // 'signup' with a pending address gives 'Verify email'.
  if (mode === 'signin') return 'Sign in';
  return isVerifying ? 'Verify email' : 'Create new account';
}
