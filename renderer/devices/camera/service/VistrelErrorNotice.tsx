/*
 * Shows a translated warning for a failed camera request, with a retry button if the caller passes
 * a handler, and renders nothing without an error.
 */
import Alert, { type AlertProps } from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useTranslation } from 'react-i18next';
import { describeVistrelError } from './vistrelErrors';

interface VistrelErrorNoticeProps extends AlertProps {
  error: unknown;
  onRetry?: () => void;
}

export function VistrelErrorNotice({ error, onRetry, ...alert }: VistrelErrorNoticeProps) {
  const { t } = useTranslation();
  if (!error) return null;
  const retry = onRetry && (
    <Button size="small" color="inherit" onClick={onRetry}>
      {t('Retry')}
    </Button>
  );
  // The remaining props come last, so a caller can replace the severity or the action.
  return (
    <Alert severity="warning" action={retry} {...alert}>
      {t(describeVistrelError(error))}
    </Alert>
  );
}
