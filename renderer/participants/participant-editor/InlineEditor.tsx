import ClearIcon from '@mui/icons-material/ClearRounded';
import { Box, ButtonBase, IconButton } from '@mui/material';
import { useState, type KeyboardEvent, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

interface EditedLineProps {
  label: string;
  text: string;
  placeholder: string;
  disabled: boolean;
  /** Called just before the inputs appear, so that they can be filled. */
  onOpen: () => void;
  onCommit: () => void;
  onClear: () => void;
  /** Exactly one of the inputs needs `autoFocus`. */
  children: ReactNode;
}

/**
 * A line of text that turns into inputs when clicked. Enter or leaving the inputs saves, and Escape discards the
 * change.
 */
export function InlineEditor(props: EditedLineProps) {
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
    // Otherwise, the line would get the focus during the same key press and open the inputs again.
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
        // `disabled` would make the button lose the focus after Enter.
        aria-disabled={disabled}
        aria-label={`${label}: ${text || placeholder}`}
        autoFocus={restoresFocus}
        title={text}
        onClick={open}
        sx={{
          flex: 1,
          minWidth: 0,
          // As high as the inputs, so that the layout does not move.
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
