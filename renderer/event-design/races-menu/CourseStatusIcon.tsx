/*
 * Builds the live tracking model of one race and turns it into a map icon with a tooltip. The icon
 * glows green if the race is trackable and is grey otherwise.
 */
import MapOutlined from '@mui/icons-material/MapOutlined';
import Tooltip from '@mui/material/Tooltip';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { buildRaceLiveTrackingModel } from '../../domain/course/liveTracking';
import type { Checkpoint, Race } from '../../domain/generated/records';

/** Shows whether a race with a course can be tracked live. */
export function CourseStatusIcon({ race, checkpoints }: { race: Race; checkpoints: readonly Checkpoint[] }) {
  const { t } = useTranslation();
  // The model is rebuilt only when the race, the checkpoint list or the translation function
  // changes identity.
  const { routePoints, isTrackable, validationDetails } = useMemo(
    () => buildRaceLiveTrackingModel({ race, eventCheckpoints: checkpoints, t }),
    [race, checkpoints, t],
  );
  // Fewer than two route points make no course to show. This return must stay below the hooks,
  // which React needs in the same order in each render.
  if (routePoints.length < 2) return null;

  const title = isTrackable
    ? t('Course is ready for predictive tracking')
    : t('Course is defined, but it is not ready for predictive tracking yet. {{issue}}', {
        issue: validationDetails[0],
      });
  const look = isTrackable
    ? { color: 'success.main', filter: 'drop-shadow(0 0 3px)' }
    : { color: 'text.disabled' };
  return (
    <Tooltip title={title}>
      <MapOutlined role="img" aria-hidden={false} sx={{ fontSize: 18, ...look }} />
    </Tooltip>
  );
}
