import { useSyncExternalStore } from 'react';
import { isRaceStarted } from '../../domain/rules/raceRecord';

const SECOND = 1000;

/** Whether the race has started by now. The caller renders again only when that changes, not every second. */
export function useIsRaceStarted(startTimestamp: unknown): boolean | null {
  return useSyncExternalStore(everySecond, () => isRaceStarted(startTimestamp, Date.now()));
}

function everySecond(listener: () => void): () => void {
  const timer = setInterval(listener, SECOND);
  return () => clearInterval(timer);
}
