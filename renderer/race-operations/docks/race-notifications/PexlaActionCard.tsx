/*
 * Shows one action as a card: headline and time, then the judge and checkpoints, the detail text
 * and any failure. The texts and the glow colour come from the helpers in `pexlaActions`. If the
 * action names a participant, the whole card becomes a button that opens that participant.
 */
import { Box, ButtonBase, Typography } from '@mui/material';
import { useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import type { PexlaAction } from '../../../domain/generated/records';
import { openParticipant } from '../../../participants/openParticipant';
import { ActionFailure, ActionHeadline, ActionOrigin, TimeCaption } from './ActionParts';
import { alertGlow } from './alertGlow';
import {
  checkpointNames,
  formatActionTime,
  pexlaActionColor,
  pexlaActionDetail,
  pexlaActionTitle,
  senderName,
  trimmed,
} from './pexlaActions';

const CARD = {
  display: 'block',
  flexShrink: 0,
  p: 1,
  borderRadius: 2,
  textAlign: 'left',
  bgcolor: 'action.hover',
};

export function PexlaActionCard({ action, isGlowing }: { action: PexlaAction; isGlowing: boolean }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { participant_token, bib, participant_name: name, participant_lastname: lastname } = action;
  // `sx` accepts an array and skips false entries, so a card that does not glow gets just the base
  // style.
  const sx = [CARD, isGlowing && alertGlow(pexlaActionColor(action, theme), 1.012)];
  // The detail falls back to the error text. With only the error "lost", both strings are equal
  // and the detail line is left out, as it is when both are empty.
  const detail = pexlaActionDetail(action);
  const content = (
    <>
      <ActionHeadline action={action} text={pexlaActionTitle(action, t)}>
        <TimeCaption>{formatActionTime(action.timestamp)}</TimeCaption>
      </ActionHeadline>
      <Box sx={{ pl: 4 }}>
        <ActionOrigin
          judge={senderName(action) || t('Unknown judge')}
          places={checkpointNames(action) || '—'}
        />
        {detail !== trimmed(action.error) && (
          <Typography variant="body2" sx={{ overflowWrap: 'anywhere' }}>
            {detail}
          </Typography>
        )}
        <ActionFailure action={action} />
      </Box>
    </>
  );
  // Without a participant token there is nothing to open, so the card stays a plain box with no
  // ripple or focus.
  if (!trimmed(participant_token)) return <Box sx={sx}>{content}</Box>;
  return (
    <ButtonBase
      component="div"
      focusRipple
      sx={sx}
      onClick={() => openParticipant({ participant_token, bib, name, lastname })}
    >
      {content}
    </ButtonBase>
  );
}
