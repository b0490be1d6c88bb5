import { useEffect, useEffectEvent, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { buildRaceLiveTrackingModel, logLiveTrackingModel } from '../../domain/course/liveTracking';
import type { CheckpointSources } from '../../domain/course/trackingCheckpoints';
import { measured } from '../../domain/stores/rendererPerformance';
import type { LiveMapView } from './useLiveMapView';

interface GateInputs extends CheckpointSources {
  view: LiveMapView;
  rowCount: number;
  /** What is not known yet closes no map. */
  isLoading: boolean;
}

/** The race's course, which tells whether the map can show. A map that cannot show any more is left. */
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

  // Told when the verdict changes, not with every passing.
  const { reason, isTrackable, routeDistanceMeters } = course;
  const tellVerdict = useEffectEvent(() => {
    console.groupCollapsed('[RaceDashboardPanel] Live Map gate');
    logLiveTrackingModel(race, course);
    console.groupEnd();
  });
  useEffect(() => tellVerdict(), [reason, routeDistanceMeters]);

  const mustLeave = view.isLiveMapView && !isTrackable && !isLoading;
  useEffect(() => {
    if (mustLeave) view.change({ isLiveMapView: false });
  }, [mustLeave, view]);
  return course;
}
