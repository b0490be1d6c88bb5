import ClearIcon from '@mui/icons-material/ClearRounded';
import { Box, ButtonBase, IconButton } from '@mui/material';
import { useState, type KeyboardEvent, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

interface EditedLineProps {
  /** Names the line to assistive tools. */
  label: string;
  text: string;
  placeholder: string;
  disabled: boolean;
  /** The inputs are about to show: time to fill them. */
  onOpen: () => void;
  onCommit: () => void;
  onClear: () => void;
  /** The inputs, one of which takes the focus. */
  children: ReactNode;
}

/** A line that turns into inputs when it is pressed. Enter or leaving them commits, Escape does not. */
export function EditedLine(props: EditedLineProps) {
  const { label, text, placeholder, disabled, onOpen, onCommit, onClear, children } = props;
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [takesFocusBack, setTakesFocusBack] = useState(false);

  function open(): void {
    if (disabled) return;
    onOpen();
    setTakesFocusBack(false);
    setOpen(true);
  }

  function leaveByKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== 'Escape') return;
    // The line takes the focus at once, and the same key would open it again.
    event.preventDefault();
    setTakesFocusBack(true);
    setOpen(false);
    if (event.key === 'Enter') onCommit();
  }

  if (isOpen) {
    return (
      <Box
        onKeyDown={leaveByKey}
        onBlur={({ currentTarget, relatedTarget }) => {
          if (currentTarget.contains(relatedTarget)) return;
          setOpen(false);
          onCommit();
        }}
        sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 1 }}
      >
        {children}
      </Box>
    );
  }
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', minWidth: 0 }}>
      <ButtonBase
        // A disabled button would lose the focus of whoever just pressed Enter.
        aria-disabled={disabled}
        aria-label={`${label}: ${text || placeholder}`}
        autoFocus={takesFocusBack}
        title={text}
        onClick={open}
        sx={{
          flex: 1,
          minWidth: 0,
          // As high as the inputs.
          height: 40,
          px: 0.5,
          justifyContent: 'flex-start',
          borderBottom: 1,
          borderColor: 'divider',
          font: 'inherit',
          fontSize: '0.875rem',
          color: text && !disabled ? 'text.primary' : 'text.secondary',
          '&:hover': { borderColor: 'text.primary' },
        }}
      >
        <Box component="span" sx={{ overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}>
          {text || placeholder}
        </Box>
      </ButtonBase>
      {text && !disabled && (
        <IconButton size="small" aria-label={`${t('Clear')}: ${label}`} onClick={onClear}>
          <ClearIcon fontSize="small" />
        </IconButton>
      )}
    </Box>
  );
}
