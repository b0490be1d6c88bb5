/*
 * Builds the menu items for choosing a participant status, and a button that restores the status
 * through the shared changes object.
 */
import RestoreIcon from '@mui/icons-material/RestoreRounded';
import { CircularProgress, IconButton, MenuItem, Tooltip } from '@mui/material';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { OUT_OF_RACE_STATUSES } from '../../domain/rules/statuses';
import type { ParticipantChanges } from './useParticipantChanges';

/** Returns the current status, and the statuses that the operator can set. */
export function statusChoices(t: TFunction, status: string) {
  // The current status comes first, so a select can display it even if it is not an out-of-race
  // status. With the statuses A and B, a current "B" gives B, A without a duplicate, and an empty
  // status gives A, B.
  const choices = [...new Set([status, ...OUT_OF_RACE_STATUSES])].filter(Boolean);
  return choices.map((choice) => (
    <MenuItem key={choice} value={choice}>
      {t(choice)}
    </MenuItem>
  ));
}

interface RestoreStatusButtonProps {
  changes: ParticipantChanges;
  size?: 'small' | 'medium';
}

/**
 * The button is blocked while either kind of status change runs. The span is needed because a
 * disabled button fires no pointer events, which would keep the tooltip from opening.
 */
export function RestoreStatusButton({ changes, size }: RestoreStatusButtonProps) {
  const { t } = useTranslation();
  return (
    <Tooltip title={t('Restore participant status')}>
      <span>
        <IconButton
          size={size}
          aria-label={t('Restore participant status')}
          disabled={changes.changingStatus || changes.restoringStatus}
          onClick={() => void changes.restoreParticipantStatus()}
        >
          {changes.restoringStatus ? (
            <CircularProgress size="1em" color="inherit" />
          ) : (
            <RestoreIcon fontSize={size} />
          )}
        </IconButton>
      </span>
    </Tooltip>
  );
}
