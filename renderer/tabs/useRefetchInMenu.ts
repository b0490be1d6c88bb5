import { useRefetchWhenQuiet } from '../data/live/useRefetchWhenQuiet';
import { useUiState } from './uiState';

/**
 * Reads the figures of a side menu again, as `useRefetchWhenQuiet` does, but only while the menu is open: closed it stays
 * on the page, and reads what it missed when it opens again.
 */
export function useRefetchInMenu(
  scope: Parameters<typeof useRefetchWhenQuiet>[0],
  quietMs: number,
  refetch: () => Promise<unknown>,
): void {
  const isActive = useUiState((ui) => ui.drawerOpen);
  // A failed renewal leaves the last figures; the next news asks again.
  useRefetchWhenQuiet(scope, quietMs, () => refetch().catch(() => undefined), { isActive });
}
