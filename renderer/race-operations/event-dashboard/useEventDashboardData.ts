/*
 * Combines the reads of the event dashboard with the event's races and checkpoints and derives the
 * rows, groups and loading flags that the view shows. The raw `figures` stay inside; everything
 * else from the reads is passed on.
 */
import { useMemo } from 'react';
import { isDesktopApp } from '../../data/runMode';
import { isSpecificRace } from '../../domain/rules/raceRecord';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import {
  buildEventRaceProgressRows,
  buildEventSplitCheckpointGroups,
  eventSummaryOf,
} from './eventDashboardModel';
import { useEventDashboardReads } from './useEventDashboardReads';

export function useEventDashboardData(eventToken: string) {
  const { figures, ...reads } = useEventDashboardReads(eventToken);
  const { races: eventRaces } = useEventRaces(eventToken);
  const { checkpoints } = useEventCheckpoints(eventToken);

  // An empty race list is treated as not yet known, so the races of the full read stand in for it.
  const knownRaces = eventRaces.length > 0 ? eventRaces : figures.payload?.races;
  const races = useMemo(() => (knownRaces ?? []).filter(isSpecificRace), [knownRaces]);
  const eventSummary = useMemo(() => eventSummaryOf(figures), [figures]);
  const hasSplits = figures.payload !== null || figures.raceStates.size > 0;
  // On the desktop, live states alone are not enough: rows wait for participant progress, so no
  // counts from another source appear first.
  const hasProgress = isDesktopApp ? Boolean(figures.progress?.rows) : hasSplits;

  return {
    ...reads,
    races,
    checkpoints,
    eventSummary,
    loading: !hasSplits || eventSummary === null,
    loadingRaceProgress: !hasProgress,
    raceProgressRows: useMemo(
      () => (hasProgress ? buildEventRaceProgressRows(races, figures) : []),
      [hasProgress, races, figures],
    ),
    splitCheckpointGroups: useMemo(
      () => (hasSplits ? buildEventSplitCheckpointGroups(races, checkpoints, figures) : []),
      [hasSplits, races, checkpoints, figures],
    ),
  };
}
