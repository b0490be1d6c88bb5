import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRaceSimulation } from '../../data/simulation/RaceSimulationProvider';
import { getRaceClockDisplay } from '../../data/simulation/simulationClock';
import { buildRaceLiveTrackingModel } from '../../domain/course/liveTracking';
import type { CheckpointSources } from '../../domain/course/trackingCheckpoints';
import { trackLeaders, type LeaderSources, type TrackingRow } from '../../domain/course/trackingLeaders';

const SECOND = 1000;
const SIMULATED_STATUSES = ['running', 'paused', 'completed'];

export function useTrackedCourse({ race, eventCheckpoints, checkpointProgressRows }: CheckpointSources) {
  const { t } = useTranslation();
  return useMemo(
    () => buildRaceLiveTrackingModel({ race, eventCheckpoints, checkpointProgressRows, t }),
    [race, eventCheckpoints, checkpointProgressRows, t],
  );
}

/** Updates every second. During a simulation, uses the simulated race clock. */
export function useLeadersOnCourse(
  course: ReturnType<typeof useTrackedCourse>,
  race: LeaderSources['race'],
  classicalProgress: readonly TrackingRow[],
  includeExcludedParticipants = false,
) {
  const simulated = useSimulatedRaceTime(race?.race_token ?? '');
  const [now, setNow] = useState(Date.now);
  const ticks = simulated === null;
  useEffect(() => {
    if (!ticks) return;
    const timer = setInterval(() => setNow(Date.now()), SECOND);
    return () => clearInterval(timer);
  }, [ticks]);

  return useMemo(() => {
    if (!course.isTrackable) return [];
    const clock = { now, elapsedRaceTimeMillisOverride: simulated };
    return trackLeaders(course, {
      race,
      classicalProgress,
      topLeaderCount: Infinity,
      includeExcludedParticipants,
      ...clock,
    });
  }, [course, race, classicalProgress, includeExcludedParticipants, now, simulated]);
}

/** In whole seconds. Null if the race is not being simulated. */
function useSimulatedRaceTime(raceToken: string): number | null {
  return useRaceSimulation(({ status, config, raceClocks, simulationElapsedMs }) => {
    const clock = raceClocks.get(raceToken);
    if (!clock || !SIMULATED_STATUSES.includes(status) || !config.targetRaceTokens.includes(raceToken))
      return null;
    const { ms, countdown } = getRaceClockDisplay(clock, simulationElapsedMs);
    return countdown ? null : Math.round(ms / SECOND) * SECOND;
  });
}
