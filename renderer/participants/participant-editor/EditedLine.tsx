import ClearIcon from '@mui/icons-material/ClearRounded';
import { Box, ButtonBase, IconButton } from '@mui/material';
import { useState, type KeyboardEvent, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

interface EditedLineProps {
  /** Accessible name. */
  label: string;
  text: string;
  placeholder: string;
  disabled: boolean;
  /** Called before the inputs appear, to fill them. */
  onOpen: () => void;
  onCommit: () => void;
  onClear: () => void;
  /** The inputs. One of them needs `autoFocus`. */
  children: ReactNode;
}

/**
 * A line of text that turns into inputs when clicked. Enter or leaving the inputs commits the change, Escape discards
 * it.
 */
export function EditedLine(props: EditedLineProps) {
  const { label, text, placeholder, disabled, onOpen, onCommit, onClear, children } = props;
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [restoresFocus, setRestoresFocus] = useState(false);

  function open(): void {
    if (disabled) return;
    onOpen();
    setRestoresFocus(false);
    setOpen(true);
  }

  function closeByKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== 'Escape') return;
    // The line gets the focus immediately. Otherwise, the same key press would open it again.
    event.preventDefault();
    setRestoresFocus(true);
    setOpen(false);
    if (event.key === 'Enter') onCommit();
  }

  if (isOpen) {
    return (
      <Box
        onKeyDown={closeByKey}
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
        // A disabled button would lose the focus after Enter.
        aria-disabled={disabled}
        aria-label={`${label}: ${text || placeholder}`}
        autoFocus={restoresFocus}
        title={text}
        onClick={open}
        sx={{
          flex: 1,
          minWidth: 0,
          // Same height as the inputs.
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
