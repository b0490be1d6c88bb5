/*
 * Shows at most one message, the most serious first: an unreachable backend hides the news of a
 * deleted race, which in turn hides a failed refresh.
 */
import { useReactiveVar } from '@apollo/client/react';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useTranslation } from 'react-i18next';
import { isBackendReachableVar } from '../../data/backendConnection';

interface DashboardNoticeProps {
  isRaceGone: boolean;
  hasFailed: boolean;
  onRetry: () => void;
}

export function DashboardNotice({ isRaceGone, hasFailed, onRetry }: DashboardNoticeProps) {
  const { t } = useTranslation();
  // A reactive variable renders this component again when it changes, so the message comes and
  // goes without new props from the parent.
  const isBackendThere = useReactiveVar(isBackendReachableVar);

  if (!isBackendThere) {
    return (
      <Alert severity="error" variant="filled">
        {t(
          'The timing backend is not responding. What you see may be out of date, and nothing can be saved.',
        )}
      </Alert>
    );
  }
  if (isRaceGone) return <Alert severity="info">{t('This race has been deleted.')}</Alert>;
  if (!hasFailed) return null;
  return (
    <Alert
      severity="warning"
      action={
        <Button size="small" color="inherit" onClick={onRetry}>
          {t('Retry')}
        </Button>
      }
    >
      {t('Could not refresh results')}
    </Alert>
  );
}
