import { skipToken, useQuery } from '@apollo/client/react';
import { useCallback } from 'react';
import { GetClassicalRaceLiveMapProgressDocument } from '../../data/generated/graphql';
import type { RaceScope } from '../../domain/contracts/readModels';
import { useTrackingRows } from '../../participants/live-tracking/useTrackingRows';
import type { LiveMapView } from './useLiveMapView';

/** Loads nothing while the map is closed. */
export function useLiveMapProgress(scope: RaceScope, view: LiveMapView, isClassical: boolean) {
  const isNeeded = isClassical && view.isLiveMapView;
  const {
    data,
    previousData,
    refetch: refetchAnswer,
  } = useQuery(
    GetClassicalRaceLiveMapProgressDocument,
    isNeeded
      ? {
          variables: { ...scope, display_mode: view.liveMapDisplayMode, bibs: view.bibs },
          // If responses were cached, each typed bib would store another response of up to a thousand rows.
          fetchPolicy: 'no-cache',
          notifyOnNetworkStatusChange: false,
        }
      : skipToken,
  );
  const rows = useTrackingRows(isNeeded ? (data ?? previousData)?.getClassicalRaceLiveMapProgress : null);
  const refetch = useCallback(async () => {
    if (isNeeded) await refetchAnswer();
  }, [isNeeded, refetchAnswer]);
  return { rows, refetch };
}
