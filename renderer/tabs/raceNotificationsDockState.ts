import { useWidgetState } from './useWidgetState';

const DEFAULT_PEXLA_DOCK_STATE = { collapsed: true, detached: false, detachedPosition: { x: 0, y: 0 } };

/** The height in pixels of the minimized dock, which shows only its title bar. */
export const ROOM_FOR_DOCK = 40;

export const DOCK_SIZES = { collapsed: { width: 360, height: 132 }, expanded: { width: 420, height: 390 } };

/** The position of the race notifications dock, and whether it is collapsed or detached. */
export function useRaceNotificationsDockState() {
  return useWidgetState('pexlaActionsDockGlobal', DEFAULT_PEXLA_DOCK_STATE);
}

/** The space that a toolbar at the bottom of a tab leaves below itself for the minimized dock, in pixels. */
export function useRoomForNotificationsDock(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return collapsed && !detached ? ROOM_FOR_DOCK : 0;
}

/** The space that this toolbar leaves to its left, in pixels. A new alert expands the dock there. */
export function useRoomBesideNotificationsDock(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return detached ? 0 : DOCK_SIZES[collapsed ? 'collapsed' : 'expanded'].width;
}
