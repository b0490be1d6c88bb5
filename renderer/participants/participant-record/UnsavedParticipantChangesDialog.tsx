/*
 * Presents the question about unsaved edits with three answers: cancel, discard and save. It keeps
 * no answer or progress itself; the flags come in as props and each button calls its callback.
 * While a save is pending, the buttons are disabled and neither Escape nor the backdrop closes the
 * dialog.
 */
import {
  Alert,
  Button,
  Dialog,
  DialogActions,
  DialogContent,
  DialogTitle,
  Stack,
  Typography,
} from '@mui/material';
import { useId } from 'react';
import { useTranslation } from 'react-i18next';
import { aboveFloatingDocks } from '../../ui/dialogs/aboveFloatingDocks';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';

interface UnsavedParticipantChangesDialogProps {
  open: boolean;
  /** A translation key. */
  description: string;
  pending: boolean;
  /**
   * If false, only cancelling and discarding are possible.
   */
  canSave: boolean;
  /**
   * Adds an error message but leaves the three answers in place, so saving can be tried again.
   */
  failed: boolean;
  onCancel: () => void;
  onDiscard: () => void;
  onSave: () => void;
}

const surface = { bgcolor: 'custom.modalBackground' };

export function UnsavedParticipantChangesDialog(props: UnsavedParticipantChangesDialogProps) {
  const { open, description, pending, canSave, failed, onCancel, onDiscard, onSave } = props;
  const { t } = useTranslation();
  // Links the dialog to its title for screen readers, with an id that is unique on the page.
  const titleId = useId();
  return (
    <Dialog
      fullWidth
      maxWidth="xs"
      open={open}
      onClose={pending ? undefined : unlessDoubleClick(onCancel)}
      aria-labelledby={titleId}
      sx={aboveFloatingDocks}
      slotProps={{ paper: { sx: surface } }}
    >
      <DialogTitle id={titleId}>{t('Unsaved participant changes')}</DialogTitle>
      <DialogContent>
        <Stack spacing={2}>
          <Typography sx={{ color: 'text.secondary' }}>{t(description)}</Typography>
          {failed && (
            <Alert severity="error">
              {t('Could not save participant changes. Your changes are still available.')}
            </Alert>
          )}
        </Stack>
      </DialogContent>
      <DialogActions sx={{ px: 3, pb: 2 }}>
        <Button disabled={pending} onClick={onCancel}>
          {t('Cancel')}
        </Button>
        <Button disabled={pending} color="error" onClick={onDiscard}>
          {t('Discard')}
        </Button>
        <Button disabled={pending || !canSave} variant="contained" onClick={onSave}>
          {t(pending ? 'Saving...' : 'Save')}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
