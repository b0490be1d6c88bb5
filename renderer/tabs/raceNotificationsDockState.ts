import { useWidgetState } from './useWidgetState';

const DEFAULT_PEXLA_DOCK_STATE = { collapsed: true, detached: false, detachedPosition: { x: 0, y: 0 } };

/** Of its title bar, to which the dock shrinks when it is left alone. */
const ROOM_FOR_DOCK = 40;

/** Where and how large the dock of race notifications is. */
export function useRaceNotificationsDockState() {
  return useWidgetState('pexlaActionsDockGlobal', DEFAULT_PEXLA_DOCK_STATE);
}

/** The pixels that a strip at the bottom of a tab leaves free below itself. */
export function useRoomForNotificationsDock(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return collapsed && !detached ? ROOM_FOR_DOCK : 0;
}
