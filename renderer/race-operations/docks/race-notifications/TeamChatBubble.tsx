/*
 * Draws one chat message as a bubble, with race control's messages on the right and the judges' on
 * the left. The sender's role decides side, icon and colour together, and one colour serves the
 * border, the background and the name line.
 */
import RaceControlIcon from '@mui/icons-material/HeadsetMicRounded';
import JudgeIcon from '@mui/icons-material/PersonRounded';
import { Box, Typography } from '@mui/material';
import { alpha, useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import type { PexlaAction } from '../../../domain/generated/records';
import { TimeCaption } from './ActionParts';
import { formatActionTime, isFromRaceControl, senderName, trimmed } from './pexlaActions';
import { senderColor } from './raceNotificationsModel';

export function TeamChatBubble({ action }: { action: PexlaAction }) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  // Decided by the sender's role alone; the message's direction is not read here.
  const isOwn = isFromRaceControl(action);
  const name = senderName(action) || t('Unknown judge');
  // A judge's colour is computed from the name, so messages from the same name match without a
  // stored list of colours.
  const color = isOwn ? palette.info.main : senderColor(name);
  const Icon = isOwn ? RaceControlIcon : JudgeIcon;
  // `pre-wrap` keeps the line breaks of the message, and a blank message shows a dash so that the
  // bubble does not collapse.
  return (
    <Box
      sx={{
        alignSelf: isOwn ? 'flex-end' : 'flex-start',
        boxSizing: 'border-box',
        maxWidth: '92%',
        px: 1,
        py: 0.5,
        borderRadius: 2,
        border: `1px solid ${alpha(color, 0.38)}`,
        bgcolor: alpha(color, palette.mode === 'dark' ? 0.3 : 0.18),
      }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, color }}>
        <Icon sx={{ fontSize: 14 }} />
        <Typography variant="caption" noWrap sx={{ fontWeight: 700 }}>
          {name}
        </Typography>
        <TimeCaption>{formatActionTime(action.timestamp)}</TimeCaption>
      </Box>
      <Typography variant="body2" sx={{ whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}>
        {trimmed(action.chat_message) || '—'}
      </Typography>
    </Box>
  );
}
