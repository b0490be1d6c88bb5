import { useApolloClient } from '@apollo/client/react';
import { createContext, useContext, useEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { subscribeSimulatedPassings } from '../live/simulatedPassings';
import { RaceSimulation, type RaceSimulationState } from './RaceSimulation';

const RaceSimulationContext = createContext(new RaceSimulation(null));

/** Provides the application's only race simulation. */
export function RaceSimulationProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient();
  const [simulation] = useState(() => new RaceSimulation(client));
  useEffect(() => subscribeSimulatedPassings(simulation.followPassings), [simulation]);
  return <RaceSimulationContext value={simulation}>{children}</RaceSimulationContext>;
}

/** Returns a part of the simulation's state. Select only what you show, because the clock changes with every frame. */
export function useRaceSimulation<T>(select: (state: RaceSimulationState) => T): T {
  const { subscribe, getSnapshot } = useContext(RaceSimulationContext);
  return useSyncExternalStore(subscribe, () => select(getSnapshot()));
}

/** Returns the simulation, which starts, pauses and cancels runs and stores their settings. */
export function useRaceSimulationActions(): RaceSimulation {
  return useContext(RaceSimulationContext);
}
