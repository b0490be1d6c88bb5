import Button, { type ButtonProps } from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';

/** A button that shows `busyLabel` and a spinner while its action runs. */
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
