import { useRefetchWhenQuiet } from '../data/live/useRefetchWhenQuiet';
import { useUiState } from './uiState';

/**
 * Like `useRefetchWhenQuiet`, but only while the side menu is open. A closed menu stays mounted, and refetches when it
 * opens if it missed a change.
 */
export function useRefetchInMenu(
  scope: Parameters<typeof useRefetchWhenQuiet>[0],
  quietMs: number,
  refetch: () => Promise<unknown>,
): void {
  const isActive = useUiState((ui) => ui.drawerOpen);
  // If this fails, the menu keeps the last figures until the next change.
  useRefetchWhenQuiet(scope, quietMs, () => refetch().catch(() => undefined), { isActive });
}
