/*
 * Re-renders the caller when the window is resized. Width and height are separate snapshots,
 * because a new object per snapshot would count as a change at every check.
 */
import { useMemo, useSyncExternalStore } from 'react';
import type { Size } from './dockPlacement';

function subscribe(listener: () => void): () => void {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
}

export function useWindowSize(): Size {
  const width = useSyncExternalStore(subscribe, () => window.innerWidth);
  const height = useSyncExternalStore(subscribe, () => window.innerHeight);
  return useMemo(() => ({ width, height }), [width, height]);
}
