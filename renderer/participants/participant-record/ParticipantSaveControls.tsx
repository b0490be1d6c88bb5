/*
 * Shows whether there are unsaved changes, next to a save button that works only if the form is
 * ready, has edits and is not being saved.
 */
import { Button, CircularProgress, Stack, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';

interface ParticipantSaveControlsProps {
  dirty: boolean;
  /**
   * Shows a spinner and blocks the button, so a second save cannot be started here.
   */
  pending: boolean;
  /**
   * While false, saving is blocked even with edits, and the text still reports them as unsaved.
   */
  ready: boolean;
  compact?: boolean;
  onSave: () => void;
}

export function ParticipantSaveControls(props: ParticipantSaveControlsProps) {
  const { dirty, pending, ready, compact = false, onSave } = props;
  const { t } = useTranslation();
  return (
    <Stack
      data-testid="participant-save-controls"
      direction="row"
      spacing={1.5}
      sx={{ alignItems: 'center', justifyContent: 'flex-end' }}
    >
      <Typography
        noWrap
        variant="caption"
        sx={{ textAlign: 'right', color: dirty ? 'warning.main' : 'text.secondary' }}
      >
        {t(dirty ? 'Unsaved changes' : 'All changes saved')}
      </Typography>
      <Button
        variant="contained"
        size={compact ? 'small' : 'medium'}
        disabled={!ready || !dirty || pending}
        startIcon={pending && <CircularProgress size={16} color="inherit" />}
        onClick={onSave}
        sx={{ minWidth: 112 }}
      >
        {t(pending ? 'Saving...' : 'Save')}
      </Button>
    </Stack>
  );
}
