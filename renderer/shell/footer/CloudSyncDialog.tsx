import Sync from '@mui/icons-material/Sync';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';
import { CloudSyncStatusPanel } from '../sync/CloudSyncStatusPanel';
import { SyncStatusChip } from './SyncStatusChip';
import type { SyncStatusView } from './syncStatusView';

interface CloudSyncDialogProps {
  open: boolean;
  authenticated: boolean;
  state: SyncStatusView;
  dialogDetail: string;
  onClose: () => void;
}

const surface = { bgcolor: 'custom.modalBackground' };

export function CloudSyncDialog({ open, authenticated, state, dialogDetail, onClose }: CloudSyncDialogProps) {
  const { t } = useTranslation();
  return (
    <Dialog
      open={open}
      onClose={unlessDoubleClick(onClose)}
      fullWidth
      maxWidth="sm"
      slotProps={{ paper: { sx: { maxWidth: 500, ...surface } } }}
    >
      <DialogTitle sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        <Sync color="info" />
        {t('Cloud sync status')}
      </DialogTitle>
      <DialogContent>
        <Stack spacing={2} sx={{ alignItems: 'stretch' }}>
          <div role="status">
            <SyncStatusChip state={state} surface="dialog" />
          </div>
          {dialogDetail && <Typography sx={{ color: 'text.secondary' }}>{dialogDetail}</Typography>}
          {authenticated && <CloudSyncStatusPanel variant="dialog" />}
        </Stack>
      </DialogContent>
      <DialogActions sx={{ px: 3, pb: 2 }}>
        <Button variant="contained" onClick={onClose}>
          {t('Close')}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
