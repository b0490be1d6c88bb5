import { useWidgetState } from './useWidgetState';

const DEFAULT_PEXLA_DOCK_STATE = { collapsed: true, detached: false, detachedPosition: { x: 0, y: 0 } };

/** In pixels. Only the title bar is visible. */
export const MINIMIZED_DOCK_HEIGHT = 40;

export const DOCK_SIZES = { collapsed: { width: 360, height: 132 }, expanded: { width: 420, height: 390 } };

export function useRaceNotificationsDockState() {
  return useWidgetState('pexlaActionsDockGlobal', DEFAULT_PEXLA_DOCK_STATE);
}

/** Returns the space that a toolbar has to leave for the minimized dock below it, in pixels. */
export function useNotificationsDockBottomInset(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return collapsed && !detached ? MINIMIZED_DOCK_HEIGHT : 0;
}

/** Returns the space that a toolbar has to leave to its left, in pixels. A new alert expands the dock in this space. */
export function useNotificationsDockLeftInset(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return detached ? 0 : DOCK_SIZES[collapsed ? 'collapsed' : 'expanded'].width;
}
