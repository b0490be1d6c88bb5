import type { Passing } from '../../domain/generated/records';

type Listener = (passings: readonly Passing[]) => void;
const listeners = new Set<Listener>();

export function subscribeSimulatedPassings(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function notifySimulatedPassings(passings: readonly Passing[]): void {
  const simulated = passings.filter(
    ({ progress_count, race_clocks }) => progress_count != null || race_clocks,
  );
  if (simulated.length > 0) for (const listener of listeners) listener(simulated);
}
