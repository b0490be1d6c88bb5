import { useRefetchWhenQuiet } from '../data/live/useRefetchWhenQuiet';
import { useUiState } from './uiState';

/** Works like `useRefetchWhenQuiet`, but waits until the side menu is open. */
export function useRefetchInMenu(
  scope: Parameters<typeof useRefetchWhenQuiet>[0],
  quietMs: number,
  refetch: () => Promise<unknown>,
): void {
  const isActive = useUiState((ui) => ui.drawerOpen);
  // If the request fails, the menu keeps the old data until the next change.
  useRefetchWhenQuiet(scope, quietMs, () => refetch().catch(() => undefined), { isActive });
}
