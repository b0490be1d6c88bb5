/** The kinds of tab of the event workspace. */
export const TAB_TYPE = {
  WELCOME_GUIDE: 'welcome-guide',
  EVENT_SETTINGS: 'event-settings',
  EVENT_CONTROL: 'event-control',
  RACE_RESULTS: 'race-results',
  RACE_DASHBOARD: 'race-dashboard',
  TT_RACE_DASHBOARD: 'tt-race-dashboard',
  COURSE_DESIGNER: 'course-designer',
  RACE_SEGMENT: 'race-segment',
  TIME_VISUALIZATION: 'time-visualization',
  CHECKPOINT_DASHBOARD: 'checkpoint-dashboard',
  CHECKPOINT_RACE: 'checkpoint-race',
  EDIT_PARTICIPANT: 'edit-participant',
  ADD_PARTICIPANT: 'add-participant',
  ADD_PARTICIPANT_FROM_LIST: 'add-participant-from-list',
  PARTICIPANTS_ALL: 'participants-all',
  PARTICIPANTS_RACE: 'participants-race',
  PARTICIPANTS_FILTERED: 'participants-filtered',
  DEVICES_LIST: 'devices-list',
  GROUPS: 'groups',
  AGE_GROUPS: 'age-groups',
  TEAM_CUP: 'team-cup',
} as const;

export type TabType = (typeof TAB_TYPE)[keyof typeof TAB_TYPE];

/** The types whose screens are built; the others are offered nowhere yet. */
const BUILT_TAB_TYPES = [
  'race-dashboard',
  'tt-race-dashboard',
  'participants-all',
  'participants-race',
  'participants-filtered',
  'edit-participant',
] as const satisfies readonly TabType[];
export type BuiltTabType = (typeof BUILT_TAB_TYPES)[number];

export function hasScreen(tabType: string): tabType is BuiltTabType {
  return (BUILT_TAB_TYPES as readonly string[]).includes(tabType);
}
