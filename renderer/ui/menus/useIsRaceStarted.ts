import { useSyncExternalStore } from 'react';
import { isRaceStarted } from '../../domain/rules/raceRecord';

const SECOND = 1000;

/** The calling component renders again only when the race starts, not every second. */
export function useIsRaceStarted(startTimestamp: unknown): boolean | null {
  return useSyncExternalStore(everySecond, () => isRaceStarted(startTimestamp, Date.now()));
}

function everySecond(listener: () => void): () => void {
  const timer = setInterval(listener, SECOND);
  return () => clearInterval(timer);
}
