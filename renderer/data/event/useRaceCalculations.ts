/*
 * Takes the live rows of a race, picks the time trial or the ordinary ones by its timing format,
 * and passes them to the ranking engine. The outcome is memoized, so it keeps its identity while
 * its inputs do.
 */
import { useMemo } from 'react';
import type { PodiumSourceRow } from '../../domain/results/podiums';
import { buildRaceCalculations } from '../../domain/results/rankingEngine';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { useRaceResults } from './raceResults';

/** The podiums and rankings of a race as its results come in. */
export function useRaceCalculations(raceToken: string | null | undefined) {
  // Progress is switched off because nothing here reads it.
  const {
    race_info,
    results,
    time_trial_results,
    refetch: refetchRace,
  } = useRaceResults(raceToken, { includeProgress: false, consumerName: 'useRaceCalculations' });
  const isTimeTrial = isTimeTrialRace(race_info);
  const rows: readonly PodiumSourceRow[] = isTimeTrial ? time_trial_results : results;
  return useMemo(
    () => ({ ...buildRaceCalculations(rows, isTimeTrial), refetchRace }),
    [rows, isTimeTrial, refetchRace],
  );
}
