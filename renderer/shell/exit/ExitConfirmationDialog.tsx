/*
 * Renders the question that an operator answers before leaving, with texts chosen by the reason
 * for asking and by the attempted action. It decides nothing itself: buttons, dismissal and
 * transition events go straight to the caller's handlers, and the caller changes `open` in
 * response. The caller has to keep the component mounted after `open` turns false, because
 * `handleExited` runs only when the closing transition has finished.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { aboveFloatingDocks } from '../../ui/dialogs/aboveFloatingDocks';
import { DraggableDialogPaper } from '../../ui/dialogs/DraggableDialogPaper';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';
import { CloudSyncStatusPanel } from '../sync/CloudSyncStatusPanel';
import type { ExitAction } from './exitGuard';

interface ExitConfirmationDialogProps {
  open: boolean;
  action: ExitAction;
  /**
   * Adds the sync status panel below the message, but only if `eventToken` is set as well. It has
   * no influence on the texts.
   */
  hasPendingSync: boolean;
  hasPublishedLiveEventRisk: boolean;
  eventToken: string | null;
  handleAccept: () => void;
  /**
   * Runs for the cancel button and for a dismissal of the dialog, so both mean that the operator
   * stays.
   */
  handleClose: () => void;
  handleEntered: () => void;
  /**
   * Runs after the fade-out, which is the point at which a caller can swap in other texts without
   * the operator seeing them change.
   */
  handleExited: () => void;
}

const surface = { bgcolor: 'custom.modalBackground' };

export function ExitConfirmationDialog({
  open,
  action,
  hasPendingSync,
  hasPublishedLiveEventRisk,
  eventToken,
  handleAccept,
  handleClose,
  handleEntered,
  handleExited,
}: ExitConfirmationDialogProps) {
  const { t } = useTranslation();
  // The live event takes precedence: any question that is not about it gets the sync texts. Both
  // constants are declared further down, which works because they are read at render time, after
  // the module has been evaluated.
  const texts = hasPublishedLiveEventRisk ? liveTexts : syncTexts;
  return (
    <Dialog
      open={open}
      onClose={unlessDoubleClick(handleClose)}
      maxWidth={false}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby="app-close-confirm-dialog-title"
      sx={aboveFloatingDocks}
      slotProps={{
        paper: { sx: { width: 520, ...surface } },
        transition: { onEntered: handleEntered, onExited: handleExited },
      }}
    >
      <DialogTitle id="app-close-confirm-dialog-title" variant="h5" sx={{ ...surface, fontWeight: 500 }}>
        {t(texts.title)}
      </DialogTitle>
      <DialogContent sx={surface}>
        <Typography sx={{ color: 'text.secondary' }}>{t(texts.message)}</Typography>
        {hasPendingSync && eventToken && (
          <Box
            sx={{
              mt: 2,
              p: 2,
              border: 1,
              borderColor: 'divider',
              borderRadius: 1,
              bgcolor: 'custom.containerBackground',
            }}
          >
            <CloudSyncStatusPanel variant="embedded" />
          </Box>
        )}
      </DialogContent>
      <DialogActions sx={{ ...surface, px: 3, pb: 2 }}>
        <Button variant="contained" onClick={handleClose}>
          {t(texts.cancel)}
        </Button>
        <Button onClick={handleAccept}>{t(acceptText(action, texts.close))}</Button>
      </DialogActions>
    </Dialog>
  );
}

const liveTexts = {
  title: 'LIVE_EVENT_EXIT_CONFIRM_TITLE',
  message: 'LIVE_EVENT_EXIT_CONFIRM_MESSAGE',
  cancel: 'OPERATOR_EXIT_CONFIRM_STAY',
  close: 'OPERATOR_EXIT_CONFIRM_LEAVE',
};

const syncTexts = {
  title: 'APP_CLOSE_CONFIRM_TITLE',
  message: 'APP_CLOSE_CONFIRM_MESSAGE',
  cancel: 'APP_CLOSE_CONFIRM_CANCEL',
  close: 'APP_CLOSE_CONFIRM_ACCEPT',
};

/**
 * The action decides before the reason does. For example, `sign-out` gets the sign-out label with
 * either set of texts, while `app-close` falls through to `closeText`, which is the leave label
 * for a live event and the accept label for pending sync.
 */
function acceptText(action: ExitAction, closeText: string): string {
  if (action === 'select-event') return 'OPERATOR_EXIT_CONFIRM_SELECT_EVENT';
  return action === 'sign-out' ? 'OPERATOR_EXIT_CONFIRM_SIGN_OUT' : closeText;
}
