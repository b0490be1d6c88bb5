/*
 * Provides the common frame for dialogs about a whole event: a draggable window whose title,
 * fields and buttons sit in one form. Callers pass the fields as children and decide through
 * canAccept whether the accept button is enabled. The frame is open for as long as it is mounted,
 * so callers show and hide it by mounting and unmounting it.
 */
import WarningAmber from '@mui/icons-material/WarningAmber';
import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Stack from '@mui/material/Stack';
import { useId, type FormEvent, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { BusyButton } from '../../ui/BusyButton';
import { aboveFloatingDocks } from '../../ui/dialogs/aboveFloatingDocks';
import { DraggableDialogPaper, type DraggableDialogPaperProps } from '../../ui/dialogs/DraggableDialogPaper';
import { unlessDoubleClick } from '../../ui/dialogs/unlessDoubleClick';

interface CautiousDialogProps {
  title: string;
  width: number;
  /** Colour of the warning sign in the title. If omitted, there is no warning sign. */
  tone?: 'error' | 'warning';
  acceptLabel: string;
  /**
   * True if omitted, which suits dialogs that validate on accepting instead of disabling the
   * button.
   */
  canAccept?: boolean;
  /**
   * Makes the accept button look busy. "Cancel" is not affected.
   */
  isLoading?: boolean;
  handleAccept: () => void;
  handleClose: () => void;
  children: ReactNode;
}

/** For actions that affect a whole event. To prevent mistakes, "Cancel" is the prominent button. */
export function EventActionDialog(props: CautiousDialogProps) {
  const {
    title,
    width,
    tone,
    acceptLabel,
    canAccept = true,
    isLoading = false,
    handleClose,
    children,
  } = props;
  const { t } = useTranslation();
  // The id has two uses: it names the dialog for screen readers and marks the title as the handle
  // for dragging.
  const titleId = useId();
  // An attribute selector is used because ids from useId can contain colons, which would break a
  // plain `#id` selector.
  const paper: DraggableDialogPaperProps = { draggableProps: { handle: `[id="${titleId}"]` } };

  function submit(event: FormEvent): void {
    // Without this, the browser would submit the form itself and reload the page.
    event.preventDefault();
    props.handleAccept();
  }

  // `display: contents` takes the form out of the layout, so the title, content and actions remain
  // flex items of the dialog paper and long content can still scroll between them. noValidate
  // turns off the browser's own checks, for example of the email field, so that the app's messages
  // are shown instead.
  return (
    <Dialog
      open
      onClose={unlessDoubleClick(handleClose)}
      maxWidth={false}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby={titleId}
      sx={aboveFloatingDocks}
      slotProps={{
        paper: { ...paper, sx: { width, bgcolor: 'custom.modalBackground', backgroundImage: 'none' } },
      }}
    >
      <form noValidate onSubmit={submit} style={{ display: 'contents' }}>
        <DialogTitle id={titleId} sx={{ cursor: 'move', display: 'flex', alignItems: 'center', gap: 1.5 }}>
          {tone && <WarningAmber color={tone} fontSize="large" />}
          {title}
        </DialogTitle>
        <DialogContent>
          <Stack spacing={2}>{children}</Stack>
        </DialogContent>
        <DialogActions sx={{ px: 3, pb: 2 }}>
          <Button variant="contained" onClick={handleClose}>
            {t('Cancel')}
          </Button>
          <BusyButton
            type="submit"
            variant="text"
            isBusy={isLoading}
            busyLabel={t('Wait...')}
            disabled={!canAccept}
          >
            {acceptLabel}
          </BusyButton>
        </DialogActions>
      </form>
    </Dialog>
  );
}
