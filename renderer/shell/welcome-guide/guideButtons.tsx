import ArrowDropDown from '@mui/icons-material/ArrowDropDown';
import Button, { type ButtonProps } from '@mui/material/Button';
import { useState, type ReactNode } from 'react';
import { LazyDialog } from '../../ui/LazyScreen';
import { useRacePicker, type RaceChoice } from './pickers';

interface GuideButtonProps extends Pick<ButtonProps, 'disabled' | 'onClick' | 'endIcon'> {
  label: string;
  outlined?: boolean;
}

/** Most buttons of a new event are disabled, so the enabled buttons must stand out. */
const quietWhenDisabled = {
  '&.Mui-disabled': { bgcolor: 'action.disabledBackground', borderColor: 'transparent' },
};

export function GuideButton({ label, outlined = false, ...button }: GuideButtonProps) {
  return (
    <Button size="small" variant={outlined ? 'outlined' : 'contained'} sx={quietWhenDisabled} {...button}>
      {label}
    </Button>
  );
}

interface DialogButtonProps extends GuideButtonProps {
  /** The dialog's code is loaded on the first click. */
  children: (dialog: { open: boolean; handleClose: () => void }) => ReactNode;
}

export function DialogButton({ children, ...button }: DialogButtonProps) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <GuideButton {...button} onClick={() => setOpen(true)} />
      <LazyDialog open={open}>{children({ open, handleClose: () => setOpen(false) })}</LazyDialog>
    </>
  );
}

/** If there are several races, the button opens a menu to choose one. */
export function RaceButton({
  label,
  disabled,
  ...choice
}: Pick<GuideButtonProps, 'label' | 'disabled'> & RaceChoice) {
  const { pick, menu } = useRacePicker(choice);
  const { length } = choice.races;
  return (
    <>
      <GuideButton
        label={label}
        disabled={disabled || length === 0}
        endIcon={length > 1 && <ArrowDropDown />}
        onClick={pick}
      />
      {menu}
    </>
  );
}
