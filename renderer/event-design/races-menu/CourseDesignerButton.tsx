/*
 * Renders the button that opens the course designer for an event. A single text, the obstacle,
 * both disables the button and appears below it as the reason, so the two cannot disagree.
 */
import MapOutlined from '@mui/icons-material/MapOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../domain/generated/records';
import { isClassicalRace } from '../../domain/rules/raceRecord';
import { openCourseDesigner } from '../../tabs/openTabs';

/**
 * The rings repeat every 14px: 13px transparent, then a faint white line of 1px. Their centre lies
 * at 130% of the height, below the button, so only arcs show.
 */
const CONTOUR_LINES = 'repeating-radial-gradient(circle at 15% 130%, #0000 0 13px, #ffffff14 13px 14px)';

export function CourseDesignerButton({
  event_token,
  races,
}: {
  event_token: string;
  races: readonly Race[];
}) {
  const { t } = useTranslation();
  let obstacle = '';
  // The order decides which reason is shown: an unsaved event without a classical race gets the
  // race message first.
  if (!races.some(isClassicalRace))
    obstacle = t('Course Designer becomes available once the event has at least one classical race.');
  else if (!event_token) obstacle = t('Save the event first to enable Course Designer.');
  return (
    <Box sx={{ mx: 1.5, mb: 1.5 }}>
      <Button
        fullWidth
        variant="contained"
        startIcon={<MapOutlined />}
        disabled={obstacle !== ''}
        onClick={() => openCourseDesigner(t, event_token)}
        sx={{ py: 2, backgroundImage: CONTOUR_LINES }}
      >
        {t('Course Designer')}
        <Chip
          component="span"
          size="small"
          label={t('BETA')}
          sx={{ position: 'absolute', top: 3, right: 3, height: 15, fontSize: 9 }}
        />
      </Button>
      {obstacle && (
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {obstacle}
        </Typography>
      )}
    </Box>
  );
}
