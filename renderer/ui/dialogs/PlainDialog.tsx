import type { SvgIconComponent } from '@mui/icons-material';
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
  icon?: SvgIconComponent;
  width: number;
  canClose?: boolean;
  onClose: () => void;
  children: ReactNode;
}

export function PlainDialog({
  title,
  icon: Icon,
  width,
  canClose = true,
  onClose,
  children,
}: PlainDialogProps) {
  const { t } = useTranslation();
  const titleId = useId();
  const paper: DraggableDialogPaperProps = { draggableProps: { handle: `[id="${titleId}"]` } };
  const sx = { width, maxWidth: '95vw', bgcolor: 'custom.modalBackground', backgroundImage: 'none' };
  return (
    <Dialog
      open
      onClose={canClose ? unlessDoubleClick(onClose) : undefined}
      maxWidth={false}
      PaperComponent={DraggableDialogPaper}
      aria-labelledby={titleId}
      slotProps={{ paper: { ...paper, sx } }}
    >
      <DialogTitle id={titleId} sx={{ cursor: 'move' }}>
        {Icon && <Icon sx={{ mr: 1, verticalAlign: 'text-bottom' }} />}
        {title}
      </DialogTitle>
      <DialogContent>{children}</DialogContent>
      <DialogActions sx={{ px: 3, pb: 2 }}>
        <Button disabled={!canClose} onClick={onClose}>
          {t('Close')}
        </Button>
      </DialogActions>
    </Dialog>
  );
}
