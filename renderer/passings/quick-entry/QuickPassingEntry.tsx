import AddIcon from '@mui/icons-material/AddRounded';
import BibIcon from '@mui/icons-material/TagRounded';
import {
  Box,
  Button,
  CircularProgress,
  IconButton,
  InputAdornment,
  Stack,
  TextField,
  Tooltip,
  type TextFieldProps,
} from '@mui/material';
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { ToolbarButton } from '../../ui/ToolbarButton';
import { useQuickPassingEntry, type QuickPassingTarget } from './useQuickPassingEntry';
import { useStrayBibs } from './useStrayBibs';

interface QuickPassingEntryProps extends QuickPassingTarget {
  size?: 'medium' | 'small';
  /** With "dock", the field uses the full width and contains the button. */
  layoutVariant?: 'default' | 'dock';
  disabled?: boolean;
  disabledReason?: string;
}

/** Prevents browsers and password managers from covering the field with suggestions. */
const UNASSISTED = {
  autoComplete: 'one-time-code',
  'data-1p-ignore': true,
  'data-lpignore': 'true',
  'data-form-type': 'other',
};

/** Records a passing with the current time when the operator types a bib and presses Enter. */
export function QuickPassingEntry(props: QuickPassingEntryProps) {
  const { size = 'medium', layoutVariant = 'default', disabled = false, disabledReason = '' } = props;
  const { t } = useTranslation();
  const entry = useQuickPassingEntry(props, disabled);
  const isDock = layoutVariant === 'dock';
  // The dock can be open together with a tab that has its own bib field.
  useStrayBibs(entry.input, !isDock);
  const isFloating = !props.checkpointToken;
  const isDisabled = disabled || entry.isSimulated;
  const reason = entry.isSimulated ? t('Manual passings disabled during simulation') : disabledReason;
  const label = isFloating ? t('Add floating passing') : t('Add passing');
  const submitIcon = entry.isPending ? <CircularProgress size={18} color="inherit" /> : <AddIcon />;

  const submitOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    if (!event.repeat) entry.submit(event);
  };
  const bibField: TextFieldProps = {
    autoFocus: !isDisabled,
    size: 'small',
    value: entry.bib,
    error: entry.isMissing,
    disabled: isDisabled,
    inputRef: entry.input,
    onChange: (event) => entry.change(event.target.value),
    onKeyDown: submitOnEnter,
    // Selects a bib that is still in the field, so that typing replaces it.
    onFocus: (event) => event.target.select(),
  };
  const bibIcon = (
    <InputAdornment position="start">
      <BibIcon fontSize="small" />
    </InputAdornment>
  );

  const content = isDock ? (
    <TextField
      {...bibField}
      fullWidth
      hiddenLabel
      variant="filled"
      placeholder={isFloating ? t('Add floating') : t('Add passing')}
      slotProps={{
        htmlInput: { ...UNASSISTED, 'aria-label': `${label} *` },
        input: {
          startAdornment: bibIcon,
          endAdornment: (
            <IconButton
              aria-label={label}
              disabled={isDisabled}
              onClick={entry.submit}
              sx={{ width: 28, height: 28 }}
            >
              {submitIcon}
            </IconButton>
          ),
        },
      }}
    />
  ) : (
    <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
      <TextField
        {...bibField}
        label={`${label} *`}
        sx={{ width: size === 'small' && !isFloating ? 130 : 170 }}
        slotProps={{ htmlInput: UNASSISTED, input: { startAdornment: bibIcon } }}
      />
      {size === 'small' ? (
        <ToolbarButton
          aria-label={label}
          isBusy={entry.isPending}
          disabled={isDisabled}
          onClick={entry.submit}
        >
          <AddIcon />
        </ToolbarButton>
      ) : (
        <Button variant="contained" disabled={isDisabled} onClick={entry.submit} startIcon={submitIcon}>
          {entry.isPending ? t('Adding...') : isFloating ? t('Add floating') : t('Add')}
        </Button>
      )}
    </Stack>
  );
  return (
    <Tooltip arrow title={isDisabled ? reason : ''}>
      <Box component="span" sx={{ display: isDock ? 'block' : 'inline-block' }}>
        {content}
      </Box>
    </Tooltip>
  );
}
