import Alert from '@mui/material/Alert';
import Stack from '@mui/material/Stack';
import { useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import { failedBibs } from './failedBibs';

/** Shows every failed bib until the operator closes it. Other toasts fade and push each other out; these must not. */
export function FailedBibNotices() {
  const { t } = useTranslation();
  const notices = useSyncExternalStore(failedBibs.subscribe, failedBibs.getSnapshot);
  if (notices.length === 0) return null;
  return (
    <Stack
      spacing={0.5}
      sx={{
        position: 'fixed',
        bottom: 48,
        left: '50%',
        translate: '-50%',
        maxHeight: '45vh',
        overflowY: 'auto',
        zIndex: 'snackbar',
      }}
    >
      {notices.map((notice, index) => (
        <Alert
          key={index}
          severity="error"
          variant="filled"
          closeText={t('Close')}
          onClose={() => failedBibs.setSnapshot(notices.toSpliced(index, 1))}
          sx={{ py: 0, flexShrink: 0 }}
        >
          {notice}
        </Alert>
      ))}
    </Stack>
  );
}
