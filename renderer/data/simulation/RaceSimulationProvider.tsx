import { useApolloClient } from '@apollo/client/react';
import { createContext, useContext, useEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { subscribeSimulatedPassings } from '../live/simulatedPassings';
import { RaceSimulation, type RaceSimulationState } from './RaceSimulation';

const RaceSimulationContext = createContext(new RaceSimulation(null));

/** Keeps the one simulation of the application. */
export function RaceSimulationProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient();
  const [simulation] = useState(() => new RaceSimulation(client));
  useEffect(() => subscribeSimulatedPassings(simulation.followPassings), [simulation]);
  return <RaceSimulationContext value={simulation}>{children}</RaceSimulationContext>;
}

/** A part of the simulation's state. Its clock moves with every frame: readers choose what they show. */
export function useRaceSimulation<T>(select: (state: RaceSimulationState) => T): T {
  const { subscribe, getSnapshot } = useContext(RaceSimulationContext);
  return useSyncExternalStore(subscribe, () => select(getSnapshot()));
}

/** Starts, pauses and cancels runs, and holds their settings. */
export function useRaceSimulationActions(): RaceSimulation {
  return useContext(RaceSimulationContext);
}
