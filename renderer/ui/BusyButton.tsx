import Button, { type ButtonProps } from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';

export function BusyButton({
  isBusy,
  busyLabel,
  children,
  disabled,
  ...button
}: ButtonProps & { isBusy: boolean; busyLabel: string }) {
  return (
    <Button
      {...button}
      disabled={disabled || isBusy}
      endIcon={isBusy && <CircularProgress size={16} color="inherit" />}
    >
      {isBusy ? busyLabel : children}
    </Button>
  );
}
