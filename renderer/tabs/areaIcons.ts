/*
 * Assigns an icon to each navigation area and to each type of tab. The tab icons mostly reuse the
 * area icons, so a tab looks like the navigation entry it belongs to, and replacing an area icon
 * changes both places. A few tab types have an icon of their own.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import CategoryOutlined from '@mui/icons-material/CategoryOutlined';
import DirectionsRun from '@mui/icons-material/DirectionsRun';
import EmojiEventsOutlined from '@mui/icons-material/EmojiEventsOutlined';
import FlagOutlined from '@mui/icons-material/FlagOutlined';
import LeaderboardOutlined from '@mui/icons-material/LeaderboardOutlined';
import Loop from '@mui/icons-material/Loop';
import MenuBookOutlined from '@mui/icons-material/MenuBookOutlined';
import PeopleAltOutlined from '@mui/icons-material/PeopleAltOutlined';
import PersonOutlined from '@mui/icons-material/PersonOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import SensorsOutlined from '@mui/icons-material/SensorsOutlined';
import SettingsOutlined from '@mui/icons-material/SettingsOutlined';
import SpaceDashboardOutlined from '@mui/icons-material/SpaceDashboardOutlined';
import TimelineOutlined from '@mui/icons-material/TimelineOutlined';
import type { TabType } from './tabTypes';

/**
 * The keys are part of the type of a navigation entry's icon, which accepts only the icons listed
 * here.
 */
export const areaIcons = {
  eventDashboard: SpaceDashboardOutlined,
  participants: PeopleAltOutlined,
  results: LeaderboardOutlined,
  checkpoints: PlaceOutlined,
  races: FlagOutlined,
  segments: TimelineOutlined,
  teamCups: EmojiEventsOutlined,
  groups: CategoryOutlined,
  devices: SensorsOutlined,
  settings: SettingsOutlined,
};

/**
 * The `Record` type demands an entry for each `TabType`, so a new tab type does not compile until
 * it has an icon.
 */
const tabIcons: Record<TabType, SvgIconComponent> = {
  'welcome-guide': MenuBookOutlined,
  'event-settings': areaIcons.settings,
  'event-control': areaIcons.eventDashboard,
  'race-results': areaIcons.results,
  'race-dashboard': DirectionsRun,
  'tt-race-dashboard': Loop,
  'course-designer': areaIcons.races,
  'race-segment': areaIcons.segments,
  'time-visualization': areaIcons.segments,
  'checkpoint-dashboard': areaIcons.checkpoints,
  'checkpoint-race': areaIcons.checkpoints,
  'edit-participant': PersonOutlined,
  'participants-all': areaIcons.participants,
  'participants-race': areaIcons.participants,
  'participants-filtered': areaIcons.participants,
  'devices-list': areaIcons.devices,
  groups: areaIcons.groups,
  'age-groups': areaIcons.groups,
  'team-cup': areaIcons.teamCups,
};

/**
 * Takes a plain string, since the type of a stored tab need not be a current `TabType`. The cast
 * only satisfies the compiler. A type without an entry, such as 'vistrel', gets the segments icon.
 */
export function tabIcon(tabType: string): SvgIconComponent {
  return tabIcons[tabType as TabType] ?? areaIcons.segments;
}
