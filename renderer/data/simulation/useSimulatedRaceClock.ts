/*
 * Selects from the simulation state what a race's clock display needs: the race's own clock, the
 * overall simulation clock and whether to show them. The values are selected separately as strings
 * and booleans, so that a new elapsed time which leaves them unchanged causes no render.
 */
import type { RaceSimulationState } from './RaceSimulation';
import { useRaceSimulation } from './RaceSimulationProvider';
import { formatSimulationClock, getRaceClockDisplay } from './simulationClock';

export function useSimulatedRaceClock(raceToken: string | null) {
  const displayOf = ({ raceClocks, simulationElapsedMs }: RaceSimulationState) => {
    const race = raceClocks.get(raceToken ?? '');
    return race ? getRaceClockDisplay(race, simulationElapsedMs) : null;
  };
  const showSimulationClock = useRaceSimulation(({ status, config }) => {
    // A paused simulation still counts as running here, so the clock stays visible during a pause.
    const isRunning = status === 'running' || status === 'paused';
    return isRunning && config.targetRaceTokens.includes(raceToken ?? '');
  });
  // Selecting the formatted string renders the clock once per second instead of with every frame.
  const formatted = useRaceSimulation((state) => displayOf(state)?.formatted);
  // A race without a snapshot counts as not active.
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
