import type { TFunction } from 'i18next';
import { areaIcons } from '../../tabs/areaIcons';
import { openDevices, openEventDashboard, openEventSettings } from '../../tabs/openTabs';
import { TAB_TYPE, type TabType } from '../../tabs/tabTypes';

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
  /** The tab that the entry opens. */
  tab?: { tabType: TabType; open: (t: TFunction) => void };
}

/** The areas of an event, as the rail shows them from top to bottom. */
export const navigationEntries: NavigationEntry[] = [
  {
    route: '/eventcontrol',
    label: 'Event Dashboard',
    icon: areaIcons.eventDashboard,
    tab: { open: openEventDashboard, tabType: TAB_TYPE.EVENT_CONTROL },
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
    tab: { open: openDevices, tabType: TAB_TYPE.DEVICES_LIST },
  },
  {
    route: '/settings',
    label: 'Settings',
    icon: areaIcons.settings,
    tab: { open: openEventSettings, tabType: TAB_TYPE.EVENT_SETTINGS },
  },
];

export const railButtonId = (route: string): string => `rail${route}`;

interface DrawerState {
  drawerOpen: boolean;
  selectedRoute: string;
}

/** What a click on an entry does to the side drawer. */
export function drawerAfterClick(
  { drawerOpen, selectedRoute }: DrawerState,
  route: NavigationRoute,
): DrawerState {
  const opensNoMenu = route === '/eventcontrol' || route === '/settings';
  if (opensNoMenu) return { selectedRoute: route, drawerOpen: false };
  if (selectedRoute === route) return { selectedRoute, drawerOpen: !drawerOpen };
  return { selectedRoute: route, drawerOpen: true };
}
