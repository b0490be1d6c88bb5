/*
 * Runs the reads behind a race's dashboard side by side: its record, its compact state, a page of
 * rows and the live map. Whether the listed race is a time trial decides which of the two page
 * hooks queries. The other is still called, because React needs the same hooks on each render, but
 * it skips its query.
 */
import { useQuery } from '@apollo/client/react';
import { useCallback } from 'react';
import { GetRaceDashboardCompactStateDocument } from '../../data/generated/graphql';
import type { RaceScope } from '../../domain/contracts/readModels';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { useLiveMapProgress } from '../live-map/useLiveMapProgress';
import type { LiveMapView } from '../live-map/useLiveMapView';
import { useClassicalPage } from './useClassicalPage';
import { useRaceRecord } from './useRaceRecord';
import { useTimeTrialPage } from './useTimeTrialPage';

export function useRaceReads(scope: RaceScope, tabId: string, view: LiveMapView) {
  const record = useRaceRecord(scope);
  const isTimeTrial = isTimeTrialRace(record.listedRace);
  const classical = useClassicalPage(scope, tabId, !isTimeTrial);
  const timeTrial = useTimeTrialPage(scope, tabId, isTimeTrial);
  const liveMap = useLiveMapProgress(scope, view, !isTimeTrial);
  const state = useQuery(GetRaceDashboardCompactStateDocument, {
    variables: scope,
    fetchPolicy: 'cache-and-network',
    notifyOnNetworkStatusChange: false,
  });

  const { refetchRaceInfo } = record;
  const { refetch: refetchState } = state;
  const shown = isTimeTrial ? timeTrial : classical;
  const { refetch: refetchRows } = shown;
  const { refetch: refetchMap } = liveMap;
  // allSettled lets the other reads finish when one fails, and its promise does not reject. Only
  // the shown page is refetched, not the skipped one.
  const refetchPage = useCallback(
    () => Promise.allSettled([refetchState(), refetchRows(), refetchMap()]),
    [refetchState, refetchRows, refetchMap],
  );
  // Adds the race's own record, which refetchPage leaves alone.
  const refetchAll = useCallback(
    () => Promise.allSettled([refetchRaceInfo(), refetchPage()]),
    [refetchRaceInfo, refetchPage],
  );
  return { ...record, isTimeTrial, classical, timeTrial, liveMap, shown, state, refetchPage, refetchAll };
}
