/*
 * Shows at most one message above the form fields: a prompt to create a missing account, or else
 * the last sign-in error.
 */
import Alert from '@mui/material/Alert';
import AlertTitle from '@mui/material/AlertTitle';
import Button from '@mui/material/Button';
import { useTranslation } from 'react-i18next';
import type { Credentials } from '../../../data/reactiveVars';

interface AuthNoticeProps {
  credentials: Credentials;
  onCreateAccount: () => void;
}

export function AuthNotice({ credentials, onCreateAccount }: AuthNoticeProps) {
  const { t } = useTranslation();
  const { accountSetupRequiredEmail: email, authErrorMessage } = credentials;
  // The missing account comes first, because its notice offers a way forward; an error message
  // present at the same time stays hidden.
  if (email) {
    return (
      <Alert
        severity="info"
        action={
          <Button color="inherit" size="small" onClick={onCreateAccount}>
            {t('Create new account')}
          </Button>
        }
      >
        <AlertTitle>{t('Create your Korvel account first')}</AlertTitle>
        {t('No Korvel account was found for {{email}}. Create your account here, then continue.', { email })}
      </Alert>
    );
  }
  // With an empty or null message React draws nothing.
  return authErrorMessage && <Alert severity="error">{t(authErrorMessage)}</Alert>;
}
