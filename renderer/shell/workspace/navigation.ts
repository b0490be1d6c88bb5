/*
 * Describes the entries of the navigation rail and decides what a click on one does to the drawer.
 * An entry can open a tab, have a menu in the drawer, or both, as '/devices' does. The click logic
 * is a pure function: it takes the current drawer state and returns the next one, which the caller
 * has to store.
 */
import type { TFunction } from 'i18next';
import { areaIcons } from '../../tabs/areaIcons';
import { openDevices, openEventDashboard, openEventSettings } from '../../tabs/openTabs';

export type NavigationRoute =
  | '/eventcontrol'
  | '/participants'
  | '/results'
  | '/checkpoints'
  | '/races'
  | '/segments'
  | '/team-cups'
  | '/groups'
  | '/devices'
  | '/settings';

export interface NavigationEntry {
  route: NavigationRoute;
  label: string;
  icon: (typeof areaIcons)[keyof typeof areaIcons];
  /** Opens the tab of the area. Undefined if the area has only a menu. */
  openTab?: (t: TFunction) => void;
}

/** From top to bottom. */
export const navigationEntries: NavigationEntry[] = [
  {
    route: '/eventcontrol',
    label: 'Event Dashboard',
    icon: areaIcons.eventDashboard,
    openTab: openEventDashboard,
  },
  { route: '/participants', label: 'Participants', icon: areaIcons.participants },
  { route: '/results', label: 'Results', icon: areaIcons.results },
  { route: '/checkpoints', label: 'Checkpoints', icon: areaIcons.checkpoints },
  { route: '/races', label: 'Races', icon: areaIcons.races },
  { route: '/segments', label: 'Segments', icon: areaIcons.segments },
  { route: '/team-cups', label: 'Team Cups', icon: areaIcons.teamCups },
  { route: '/groups', label: 'Groups', icon: areaIcons.groups },
  {
    route: '/devices',
    label: 'Devices',
    icon: areaIcons.devices,
    openTab: openDevices,
  },
  {
    route: '/settings',
    label: 'Settings',
    icon: areaIcons.settings,
    openTab: openEventSettings,
  },
];

/**
 * The two excluded routes have no menu. Keep this type and the check in `isMenuRoute` in step,
 * because the compiler does not compare them.
 */
export type MenuRoute = Exclude<NavigationRoute, '/eventcontrol' | '/settings'>;

export function isMenuRoute(route: NavigationRoute): route is MenuRoute {
  return route !== '/eventcontrol' && route !== '/settings';
}

/**
 * The route keeps its slash, so '/races' gives 'rail/races'. In a CSS selector the slash would
 * have to be escaped.
 */
export const railButtonId = (route: string): string => `rail${route}`;

interface DrawerState {
  drawerOpen: boolean;
  selectedRoute: string;
}

export function drawerAfterClick(
  { drawerOpen, selectedRoute }: DrawerState,
  route: NavigationRoute,
): DrawerState {
  // Without a menu there is nothing to show, so an open drawer closes: a click on '/settings'
  // gives `drawerOpen: false`.
  if (!isMenuRoute(route)) return { selectedRoute: route, drawerOpen: false };
  // Clicking '/races' twice opens the drawer and closes it again. Clicking '/groups' while
  // '/races' is open skips this line and keeps the drawer open with the new selection.
  if (selectedRoute === route) return { selectedRoute, drawerOpen: !drawerOpen };
  return { selectedRoute: route, drawerOpen: true };
}
