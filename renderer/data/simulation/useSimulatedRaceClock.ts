import type { RaceSimulationState } from './RaceSimulation';
import { useRaceSimulation } from './RaceSimulationProvider';
import { formatSimulationClock, raceClockDisplay } from './simulationClock';

/** What a race's clock shows instead of the real time while the race is being simulated. */
export function useSimulatedRaceClock(raceToken: string | null) {
  const displayOf = ({ raceClocks, simulationElapsedMs }: RaceSimulationState) => {
    const race = raceClocks.get(raceToken ?? '');
    return race ? raceClockDisplay(race, simulationElapsedMs) : null;
  };
  const showSimulationClock = useRaceSimulation(({ status, config }) => {
    const isRunning = status === 'running' || status === 'paused';
    return isRunning && config.targetRaceTokens.includes(raceToken ?? '');
  });
  // Texts, so that a clock renders when its second changes and not with every frame.
  const formatted = useRaceSimulation((state) => displayOf(state)?.formatted);
  const isActive = useRaceSimulation((state) => displayOf(state)?.isActive === true);
  const formattedSimulationClock = useRaceSimulation(({ simulationClockMs, countdownLimitMs }) =>
    formatSimulationClock(simulationClockMs, countdownLimitMs !== null),
  );
  return {
    showSimulationClock,
    raceClockOverride: formatted === undefined ? null : { formatted },
    formattedSimulationClock,
    raceSimulationEnded: showSimulationClock && !isActive,
  };
}
