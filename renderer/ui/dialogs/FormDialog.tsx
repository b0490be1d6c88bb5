import type { SvgIconComponent } from '@mui/icons-material';
import DeleteOutlined from '@mui/icons-material/DeleteOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import Dialog, { type DialogProps } from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { memo, useId, useRef, type FormEvent, type ReactNode, type SyntheticEvent } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { DraggableDialogPaper, type DraggableDialogPaperProps } from './DraggableDialogPaper';
import { unlessDoubleClick } from './unlessDoubleClick';

interface FormDialogProps {
  open: boolean;
  title: string;
  titleMarks?: ReactNode;
  icon?: SvgIconComponent;
  width: number | string;
  onClose: () => void;
  /** Mark invalid fields before the first `await`. The first invalid field then gets the focus. */
  onSubmit: () => unknown;
  submitLabel?: string;
  submitColor?: 'error';
  savingLabel?: string;
  submitMenu?: ReactNode;
  cancelLabel?: string;
  saving?: boolean;
  canSubmit?: boolean;
  canCancel?: boolean;
  onDelete?: () => void;
  deleting?: boolean;
  footer?: ReactNode;
  sx?: DialogProps['sx'];
  children: ReactNode;
}

const surface = { bgcolor: 'custom.modalBackground' };

export function FormDialog(props: FormDialogProps) {
  const titleId = `form-dialog-${useId()}`;
  const paper: DraggableDialogPaperProps = { draggableProps: { handle: `[id="${titleId}"]` } };
  return (
    <Dialog
      open={props.open}
      onClose={unlessDoubleClick(props.onClose)}
      maxWidth={false}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby={titleId}
      sx={props.sx}
      slotProps={{ paper: { ...paper, sx: { width: props.width, ...surface } } }}
    >
      <FormContent {...props} titleId={titleId} />
    </Dialog>
  );
}

/** Shows the last content while the dialog fades out, because the form is often reset when its dialog closes. */
const FormContent = memo(Form, (_before, { open }) => !open);

function Form({
  titleId,
  title,
  titleMarks,
  icon: Icon,
  onClose,
  onSubmit,
  submitLabel = 'Save',
  submitColor,
  savingLabel = 'Saving...',
  submitMenu,
  cancelLabel = 'Cancel',
  saving = false,
  canSubmit = true,
  canCancel = true,
  onDelete,
  deleting = false,
  footer,
  children,
}: FormDialogProps & { titleId: string }) {
  const { t } = useTranslation();
  const escapeAfterChoice = useEscapeAfterChoice();

  function submit(event: FormEvent<HTMLFormElement>): void {
    event.preventDefault();
    // A dialog opened from this form can contain another form, whose submit event React would also pass on.
    event.stopPropagation();
    flushSync(() => void onSubmit());
    event.currentTarget.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus();
  }

  return (
    <form noValidate onSubmit={submit} {...escapeAfterChoice} style={{ display: 'contents' }}>
      <DialogTitle
        id={titleId}
        sx={{ ...surface, cursor: 'move', display: 'flex', alignItems: 'center', gap: 1 }}
      >
        {Icon && <Icon />}
        <Box component="span" sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
          {title}
        </Box>
        {titleMarks}
      </DialogTitle>
      <DialogContent sx={surface}>{children}</DialogContent>
      <DialogActions sx={{ ...surface, px: 3, pb: 2 }}>
        {onDelete && (
          <Tooltip title={t('Delete')}>
            <span>
              <IconButton aria-label={t('Delete')} onClick={onDelete} disabled={deleting}>
                {deleting ? <CircularProgress size={20} color="inherit" /> : <DeleteOutlined />}
              </IconButton>
            </span>
          </Tooltip>
        )}
        {footer}
        <Box sx={{ flex: 1 }} />
        <Button onClick={onClose} disabled={!canCancel}>
          {t(cancelLabel)}
        </Button>
        <Button type="submit" variant="contained" color={submitColor} disabled={saving || !canSubmit}>
          {saving ? (
            <>
              {t(savingLabel)}&nbsp;
              <CircularProgress size={18} color="inherit" />
            </>
          ) : (
            t(submitLabel)
          )}
        </Button>
        {submitMenu}
      </DialogActions>
    </form>
  );
}

/** Pressing Escape right after choosing an option is meant to close the list of options, not the dialog. */
function useEscapeAfterChoice() {
  const hasChosen = useRef(false);
  const follow = (event: SyntheticEvent & { key?: string }) => {
    const isInList = (event.target as Element).closest('[role="option"], [aria-expanded="true"]') !== null;
    if (event.key === 'Escape' && hasChosen.current && !isInList) event.stopPropagation();
    hasChosen.current = isInList && (event.type === 'click' || event.key === 'Enter');
  };
  return { onClickCapture: follow, onKeyDownCapture: follow };
}
