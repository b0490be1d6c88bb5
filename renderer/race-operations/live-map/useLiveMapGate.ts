import { useEffect, useEffectEvent, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { buildRaceLiveTrackingModel, logLiveTrackingModel } from '../../domain/course/liveTracking';
import type { CheckpointSources } from '../../domain/course/trackingCheckpoints';
import { measured } from '../../domain/stores/rendererPerformance';
import type { LiveMapView } from './useLiveMapView';

interface GateInputs extends CheckpointSources {
  view: LiveMapView;
  rowCount: number;
  /** True while the race or its checkpoints are loading. The map then stays open. */
  isLoading: boolean;
}

/** Closes the map when the race can no longer be tracked. */
export function useLiveMapGate({
  race,
  eventCheckpoints,
  checkpointProgressRows,
  view,
  rowCount,
  isLoading,
}: GateInputs) {
  const { t } = useTranslation();
  const course = useMemo(
    () =>
      measured(
        {
          group: 'raceDashboard',
          key: 'buildRaceLiveTrackingModel',
          inputSize: rowCount,
          outputSize: (model) => model.validationDetails.length,
        },
        () => buildRaceLiveTrackingModel({ race, eventCheckpoints, checkpointProgressRows, t }),
      ),
    [race, eventCheckpoints, checkpointProgressRows, rowCount, t],
  );

  // Logged only when the result changes, not with every passing.
  const { reason, isTrackable, routeDistanceMeters } = course;
  const logResult = useEffectEvent(() => {
    console.groupCollapsed('[RaceDashboardPanel] Live Map gate');
    logLiveTrackingModel(race, course);
    console.groupEnd();
  });
  useEffect(() => logResult(), [reason, routeDistanceMeters]);

  const mustLeave = view.isLiveMapView && !isTrackable && !isLoading;
  useEffect(() => {
    if (mustLeave) view.change({ isLiveMapView: false });
  }, [mustLeave, view]);
  return course;
}
