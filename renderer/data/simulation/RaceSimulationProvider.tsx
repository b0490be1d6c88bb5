/*
 * Creates one simulation per provider, feeds it the simulated passings while mounted, and offers
 * it to components as selected state or as actions.
 */
import { useApolloClient } from '@apollo/client/react';
import { createContext, useContext, useEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { subscribeSimulatedPassings } from '../live/simulatedPassings';
import { RaceSimulation, type RaceSimulationState } from './RaceSimulation';

const RaceSimulationContext = createContext(new RaceSimulation(null));

export function RaceSimulationProvider({ children }: { children: ReactNode }) {
  const client = useApolloClient();
  const [simulation] = useState(() => new RaceSimulation(client));
  useEffect(() => subscribeSimulatedPassings(simulation.followPassings), [simulation]);
  return <RaceSimulationContext value={simulation}>{children}</RaceSimulationContext>;
}

/** Select only what you show, because the clock changes with every frame. */
export function useRaceSimulation<T>(select: (state: RaceSimulationState) => T): T {
  const { subscribe, getSnapshot } = useContext(RaceSimulationContext);
  // `select` must return the same value for an unchanged state. A new object on each call would
  // make React render again and again.
  return useSyncExternalStore(subscribe, () => select(getSnapshot()));
}

/**
 * Does not subscribe, so the component is not rendered anew with each frame.
 */
export function useRaceSimulationActions(): RaceSimulation {
  return useContext(RaceSimulationContext);
}
