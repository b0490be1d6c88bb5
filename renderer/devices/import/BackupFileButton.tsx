/*
 * Shows a button that opens the import dialog for backup files. The dialog is mounted only while
 * it is open, so closing it discards its component state and the next opening starts afresh.
 */
import AddIcon from '@mui/icons-material/Add';
import { Box, Button, Tooltip } from '@mui/material';
import { Suspense, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lazyComponent } from '../../ui/lazyComponent';

/**
 * The import sits inside a function, so the dialog's module is not a static dependency of the
 * button.
 */
const PassingsImportDialog = lazyComponent(() => import('./PassingsImportDialog'), 'PassingsImportDialog');

export function BackupFileButton({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Box sx={{ p: 1.5, textAlign: 'center' }}>
      <Tooltip describeChild title={t('Add backup file')} placement="right">
        <Button size="small" variant="contained" startIcon={<AddIcon />} onClick={() => setIsOpen(true)}>
          {t('Backup file')}
        </Button>
      </Tooltip>
      <Suspense>
        {isOpen && <PassingsImportDialog event_token={event_token} onClose={() => setIsOpen(false)} />}
      </Suspense>
    </Box>
  );
}
