import { Button, CircularProgress, type ButtonProps } from '@mui/material';

interface ToolbarButtonProps extends ButtonProps {
  'aria-label': string;
  isBusy: boolean;
}

/** A square button of the race's toolbar, which shows an icon, or that its work is under way. */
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
        // Some are disabled for most of a race: they must not be the brightest spots of the screen.
        '&.Mui-disabled': { bgcolor: 'action.disabledBackground', color: 'action.disabled' },
      }}
    >
      {isBusy ? <CircularProgress size={18} color="inherit" /> : children}
    </Button>
  );
}
