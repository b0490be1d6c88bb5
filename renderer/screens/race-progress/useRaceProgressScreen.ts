import { useEffect, useMemo, useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { useRaceResults, useTimeTrialRaceDetails } from '../../data/event/raceResults';
import { isSpecificRace } from '../../domain/rules/raceRecord';
import { useEventRaces } from '../../domain/stores/useEventData';
import { tokensOf, type ScreenEntryProps } from '../screenEntry';
import {
  racesToShow,
  raceStayMillis,
  rankingRows,
  tallyStatuses,
  type ProgressRankingRow,
} from './raceProgressModel';

const HIGHLIGHT_MS = 1200;

export function useRaceProgressScreen({ eventToken, screenConfig }: ScreenEntryProps, overflow: number) {
  const { eventConfig } = useAppConfiguration();
  const { races } = useEventRaces(eventToken);
  const availableRaces = tokensOf(races.filter(isSpecificRace).map(({ race_token }) => race_token));
  const tokens = racesToShow(tokensOf(screenConfig.race_tokens), availableRaces);
  const raceToken = tokens[useRotationIndex(tokens.length, raceStayMillis(overflow))];
  const record = races.find(({ race_token }) => race_token === raceToken);

  const { raceDetails } = useTimeTrialRaceDetails(raceToken, record);
  const results = useRaceResults(raceToken, { includeResults: false, consumerName: 'ScreenRaceProgress' });
  const timekeeping = eventConfig?.timekeeping;
  const { classical_progress: progress, classical_progress_loading: isLoading } = results;
  const rows = useMemo(() => {
    // Until the passings are loaded, the order of the participants is not a ranking.
    const isUntimed = isLoading && !progress.some((row) => row.current_race_time_millis);
    return isUntimed ? [] : rankingRows(progress, timekeeping);
  }, [progress, isLoading, timekeeping]);

  return {
    eventConfig,
    title: record?.name || raceToken || 'All races',
    race: raceDetails ?? record,
    tally: tallyStatuses(results.classical_status_counts),
    isLoading,
    rows,
    highlightedId: useCrossingHighlight(rows),
  };
}

function useRotationIndex(count: number, stayMillis: number): number {
  const [turn, setTurn] = useState(0);
  const index = turn < count ? turn : 0;
  useEffect(() => {
    if (count < 2) return;
    const timer = setTimeout(() => setTurn((index + 1) % count), stayMillis);
    return () => clearTimeout(timer);
  }, [index, count, stayMillis]);
  return index;
}

/** Returns the participant who was the last to reach a checkpoint, and null again after a short time. */
function useCrossingHighlight(rows: readonly ProgressRankingRow[]): string | null {
  const [highlight, setHighlight] = useState<{ id: string | null; millis: number }>({ id: null, millis: 0 });
  const millis = Math.max(0, ...rows.map((row) => row.lastCheckpointMillis));
  const latest = rows.find((row) => row.lastCheckpointMillis === millis);
  if (latest && millis > highlight.millis) setHighlight({ id: latest.id, millis });

  useEffect(() => {
    if (highlight.id === null) return;
    const timer = setTimeout(() => setHighlight({ ...highlight, id: null }), HIGHLIGHT_MS);
    return () => clearTimeout(timer);
  }, [highlight]);
  return highlight.id;
}
