import Box from '@mui/material/Box';
import { alpha, useTheme } from '@mui/material/styles';
import { useTranslation } from 'react-i18next';
import type { LiveTrackingLeader } from '../../domain/course/trackingLeaders';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';

/**
 * Shows whether a participant's position is projected or their last checkpoint. If they are out of the race, shows
 * their status instead.
 */
export function TrackingBadge({
  leader: { participantStatus, isProjected },
}: {
  leader: LiveTrackingLeader;
}) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const racing = isProjected
    ? { text: t('Projected'), color: '#5BC0EB' }
    : { text: t('Pinned'), color: '#F6AE2D' };
  const isOut = isOutOfRaceStatus(participantStatus);
  const { text, color } = isOut ? { text: participantStatus, color: palette.error.main } : racing;
  return (
    <Box
      sx={{
        px: 1,
        py: 0.25,
        color,
        bgcolor: alpha(color, 0.18),
        border: `1px solid ${alpha(color, 0.34)}`,
        borderRadius: 2,
        fontSize: 10,
        fontWeight: 700,
        textTransform: 'uppercase',
      }}
    >
      {text}
    </Box>
  );
}
