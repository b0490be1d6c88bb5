/*
 * Shows the button that opens the live map, and disables it with an explanation while the course
 * cannot be tracked.
 */
import MapOutlined from '@mui/icons-material/MapOutlined';
import { Box, Button, Tooltip } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { RaceLiveTrackingModel } from '../../domain/course/liveTracking';

/** If the race cannot be tracked, the tooltip gives the reason. */
export function LiveMapButton({ course, onOpen }: { course: RaceLiveTrackingModel; onOpen: () => void }) {
  const { t } = useTranslation();
  // Only the first detail is shown; the general text covers an empty list.
  const obstacle = course.validationDetails[0] ?? t('This race is not ready for predictive tracking yet.');
  // The box between tooltip and button is needed: a disabled button fires no pointer events, so
  // the tooltip would not open on it directly.
  return (
    <Tooltip describeChild title={course.isTrackable ? t('Open predictive live map') : obstacle}>
      <Box sx={{ justifySelf: 'end', my: -1 }}>
        <Button
          size="small"
          variant="contained"
          startIcon={<MapOutlined />}
          disabled={!course.isTrackable}
          onClick={onOpen}
        >
          {t('Live Map')}
        </Button>
      </Box>
    </Tooltip>
  );
}
