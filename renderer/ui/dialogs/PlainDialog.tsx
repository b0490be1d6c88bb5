import Button from '@mui/material/Button';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import { useId, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DraggableDialogPaper, type DraggableDialogPaperProps } from './DraggableDialogPaper';
import { unlessDoubleClick } from './unlessDoubleClick';

interface PlainDialogProps {
  title: ReactNode;
  /** In pixels. */
  width: number;
  onClose: () => void;
  children: ReactNode;
}

/** The frame of a dialog that shows something and has only "Close". Mount it to open it. */
export function PlainDialog({ title, width, onClose, children }: PlainDialogProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const paper: DraggableDialogPaperProps = { draggableProps: { handle: `[id="${titleId}"]` } };
  const sx = { width, maxWidth: '95vw', bgcolor: 'custom.modalBackground', backgroundImage: 'none' };
  return (
    <Dialog
      open
      onClose={unlessDoubleClick(onClose)}
      maxWidth={false}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby={titleId}
      slotProps={{ paper: { ...paper, sx } }}
    >
      <DialogTitle id={titleId} sx={{ cursor: 'move' }}>
        {title}
      </DialogTitle>
      <DialogContent>{children}</DialogContent>
      <DialogActions sx={{ px: 3, pb: 2 }}>
        <Button onClick={onClose}>{t('Close')}</Button>
      </DialogActions>
    </Dialog>
  );
}
