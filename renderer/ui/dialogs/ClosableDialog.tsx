import type { SvgIconComponent } from '@mui/icons-material';
import CloseIcon from '@mui/icons-material/Close';
import Box from '@mui/material/Box';
import Dialog from '@mui/material/Dialog';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import { useId, type ReactNode } from 'react';

interface ClosableDialogProps {
  icon: SvgIconComponent;
  title: string;
  closeLabel: string;
  canClose?: boolean;
  onClose: () => void;
  actions: ReactNode;
  children: ReactNode;
}

/** A dialog that shows information and offers some actions. Open while mounted. */
export function ClosableDialog({
  icon: Icon,
  title,
  closeLabel,
  canClose = true,
  onClose,
  actions,
  children,
}: ClosableDialogProps) {
  const titleId = useId();
  return (
    <Dialog
      open
      fullWidth
      maxWidth="sm"
      onClose={onClose}
      aria-labelledby={titleId}
      slotProps={{ paper: { sx: { bgcolor: 'custom.modalBackground', backgroundImage: 'none' } } }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', pl: 3, pr: 2 }}>
        <Icon />
        <DialogTitle id={titleId} sx={{ flex: 1, px: 1.5 }}>
          {title}
        </DialogTitle>
        <IconButton size="small" aria-label={closeLabel} disabled={!canClose} onClick={onClose}>
          <CloseIcon fontSize="small" />
        </IconButton>
      </Box>
      <DialogContent sx={{ pt: 0.5 }}>
        <Stack spacing={2}>{children}</Stack>
      </DialogContent>
      <DialogActions sx={{ px: 3, py: 1.5, flexWrap: 'wrap', borderTop: 1, borderColor: 'divider' }}>
        {actions}
      </DialogActions>
    </Dialog>
  );
}

export function DialogBox({ children }: { children: ReactNode }) {
  return (
    <Stack
      spacing={1}
      sx={{ p: 2, border: 1, borderColor: 'divider', borderRadius: 1, overflowWrap: 'anywhere' }}
    >
      {children}
    </Stack>
  );
}
