/*
 * Shows an error alert with a retry button and picks its text by whether an error value is
 * present.
 */
import { Alert, Button } from '@mui/material';
import { useTranslation } from 'react-i18next';

interface ParticipantLoadErrorProps {
  /** Undefined if the request succeeded, but the participant does not exist. */
  error: unknown;
  /**
   * The result is discarded, so a returned promise has to handle its own rejection.
   */
  onRetry: () => unknown;
}

export function ParticipantLoadError({ error, onRetry }: ParticipantLoadErrorProps) {
  const { t } = useTranslation();
  return (
    <Alert
      severity="error"
      action={
        <Button color="inherit" size="small" onClick={() => void onRetry()}>
          {t('Retry')}
        </Button>
      }
    >
      {t(error ? 'Unable to load the participant.' : 'ParticipantNotFound')}
    </Alert>
  );
}
