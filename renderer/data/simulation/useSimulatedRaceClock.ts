import type { RaceSimulationState } from './RaceSimulation';
import { useRaceSimulation } from './RaceSimulationProvider';
import { formatSimulationClock, getRaceClockDisplay } from './simulationClock';

/** Returns the clock that replaces a race's real clock during a simulation. */
export function useSimulatedRaceClock(raceToken: string | null) {
  const displayOf = ({ raceClocks, simulationElapsedMs }: RaceSimulationState) => {
    const race = raceClocks.get(raceToken ?? '');
    return race ? getRaceClockDisplay(race, simulationElapsedMs) : null;
  };
  const showSimulationClock = useRaceSimulation(({ status, config }) => {
    const isRunning = status === 'running' || status === 'paused';
    return isRunning && config.targetRaceTokens.includes(raceToken ?? '');
  });
  // Selects texts, so that the clock renders once per second and not with every frame.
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
