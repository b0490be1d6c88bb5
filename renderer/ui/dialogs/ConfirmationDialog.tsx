import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { aboveFloatingDocks } from './aboveFloatingDocks';
import { DraggableDialogPaper } from './DraggableDialogPaper';
import { unlessDoubleClick } from './unlessDoubleClick';

interface ConfirmationDialogProps {
  open: boolean;
  handleClose: () => void;
  handleAccept: () => void;
  isLoading?: boolean;
  title: string;
  description: ReactNode;
  hideCancel?: boolean;
  /** Also disables closing with Escape. */
  disableBackdropClose?: boolean;
  acceptLabel?: string;
  cancelLabel?: string;
}

const surface = { bgcolor: 'custom.modalBackground' };

/** "Cancel" comes first and is highlighted, because it is the safe choice. */
export function ConfirmationDialog({
  open,
  handleClose,
  handleAccept,
  isLoading = false,
  title,
  description,
  hideCancel = false,
  disableBackdropClose = false,
  acceptLabel = 'Accept',
  cancelLabel = 'Cancel',
}: ConfirmationDialogProps) {
  const { t } = useTranslation();
  return (
    <Dialog
      open={open}
      onClose={disableBackdropClose ? undefined : unlessDoubleClick(handleClose)}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby="draggable-dialog-title"
      sx={aboveFloatingDocks}
      slotProps={{ paper: { sx: { width: 460, ...surface } } }}
    >
      <DialogTitle
        id="draggable-dialog-title"
        variant="h5"
        sx={{ ...surface, cursor: 'move', fontWeight: 500, color: 'text.primary' }}
      >
        {title}
      </DialogTitle>
      <DialogContent sx={surface}>
        {typeof description === 'string' ? (
          <Typography sx={{ color: 'text.secondary' }}>{description}</Typography>
        ) : (
          description
        )}
      </DialogContent>
      <DialogActions sx={{ ...surface, px: 3, pb: 2 }}>
        {!hideCancel && (
          <Button variant="contained" onClick={handleClose}>
            {t(cancelLabel)}
          </Button>
        )}
        <Button onClick={handleAccept} disabled={isLoading}>
          {isLoading ? (
            <>
              {t('Wait...')}&nbsp;
              <CircularProgress size={20} color="inherit" />
            </>
          ) : (
            t(acceptLabel)
          )}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
