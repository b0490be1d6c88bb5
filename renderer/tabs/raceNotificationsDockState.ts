import { useWidgetState } from './useWidgetState';

const DEFAULT_PEXLA_DOCK_STATE = { collapsed: true, detached: false, detachedPosition: { x: 0, y: 0 } };

/** Of its title bar, to which the dock shrinks when it is left alone. */
export const ROOM_FOR_DOCK = 40;

export const DOCK_SIZES = { collapsed: { width: 360, height: 132 }, expanded: { width: 420, height: 390 } };

/** Where and how large the dock of race notifications is. */
export function useRaceNotificationsDockState() {
  return useWidgetState('pexlaActionsDockGlobal', DEFAULT_PEXLA_DOCK_STATE);
}

/** The pixels that a strip at the bottom of a tab leaves free below itself. */
export function useRoomForNotificationsDock(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return collapsed && !detached ? ROOM_FOR_DOCK : 0;
}

/** The pixels that a button at the left end of that strip moves aside: with an alert the dock rises over the strip. */
export function useRoomBesideNotificationsDock(): number {
  const [{ collapsed, detached }] = useRaceNotificationsDockState();
  return detached ? 0 : DOCK_SIZES[collapsed ? 'collapsed' : 'expanded'].width;
}
