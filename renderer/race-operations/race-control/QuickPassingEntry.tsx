/*
 * Offers a text field and a button for recording passings one after another. The hook owns the
 * text, the input ref and the pending and missing states, while this component ties them to the
 * controls. Enter and the button both lead to the same submit function.
 */
import AddIcon from '@mui/icons-material/AddRounded';
import BibIcon from '@mui/icons-material/TagRounded';
import { Button, CircularProgress, InputAdornment, Stack, TextField } from '@mui/material';
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { useQuickPassingEntry, type QuickPassingTarget } from './useQuickPassingEntry';

interface QuickPassingEntryProps extends QuickPassingTarget {
  /**
   * Changes only the width of the field, 130 or 170 pixels; its height stays the same.
   */
  size?: 'medium' | 'small';
}

/** Neither the browser nor a password manager may put anything over a bib. */
const UNASSISTED = {
  autoComplete: 'one-time-code',
  'data-1p-ignore': true,
  'data-lpignore': 'true',
  'data-form-type': 'other',
};

/** Records that a bib passes now: type it, press Enter, and the next one can be typed. */
export function QuickPassingEntry({ size = 'medium', ...target }: QuickPassingEntryProps) {
  const { t } = useTranslation();
  const entry = useQuickPassingEntry(target);
  // Without a checkpoint token, the label tells the operator that the passing will be a floating
  // one. It also names the button, which shows just an icon.
  const label = target.checkpointToken ? t('Add passing') : t('Add floating passing');

  const submitOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    // Keeps the browser from acting on Enter itself, such as submitting a surrounding form. It
    // comes before the repeat check, so that it covers repeated events too.
    event.preventDefault();
    // A key held down fires further keydown events. Without this check, one long press would
    // submit several times.
    if (!event.repeat) entry.submit(event);
  };

  return (
    <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
      <TextField
        autoFocus
        size="small"
        label={`${label} *`}
        value={entry.bib}
        error={entry.isMissing}
        inputRef={entry.input}
        onChange={(event) => entry.change(event.target.value)}
        onKeyDown={submitOnEnter}
        sx={{ width: size === 'small' ? 130 : 170 }}
        slotProps={{
          htmlInput: UNASSISTED,
          input: {
            startAdornment: (
              <InputAdornment position="start">
                <BibIcon fontSize="small" />
              </InputAdornment>
            ),
          },
        }}
      />
      <Button
        variant="contained"
        aria-label={label}
        onClick={entry.submit}
        sx={{ minWidth: 0, width: 42, height: 36, p: 0 }}
      >
        {entry.isPending ? <CircularProgress size={18} color="inherit" /> : <AddIcon />}
      </Button>
    </Stack>
  );
}
