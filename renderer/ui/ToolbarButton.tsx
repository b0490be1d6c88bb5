import { Button, CircularProgress, type ButtonProps } from '@mui/material';

interface ToolbarButtonProps extends ButtonProps {
  'aria-label': string;
  isBusy: boolean;
}

export function ToolbarButton({ isBusy, children, ...button }: ToolbarButtonProps) {
  return (
    <Button
      variant="contained"
      {...button}
      sx={{
        minWidth: 0,
        width: 42,
        height: 36,
        p: 0,
        // Some buttons are disabled for most of a race and must not stand out.
        '&.Mui-disabled': { bgcolor: 'action.disabledBackground', color: 'action.disabled' },
      }}
    >
      {isBusy ? <CircularProgress size={18} color="inherit" /> : children}
    </Button>
  );
}
