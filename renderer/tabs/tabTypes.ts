/*
 * Lists the types of tabs and ties each to the properties its screen needs. The types build on
 * each other: the constants give the union of type names, the table adds properties to some of
 * them, and `NewTab` combines both, so that a tab with the wrong properties does not compile.
 */
import type { Participant, Segment } from '../domain/generated/records';

/**
 * `as const` keeps the literal strings. Without it, `TabType` would be just `string` and the
 * checks below would be lost.
 */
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
  PARTICIPANTS_ALL: 'participants-all',
  PARTICIPANTS_RACE: 'participants-race',
  PARTICIPANTS_FILTERED: 'participants-filtered',
  DEVICES_LIST: 'devices-list',
  GROUPS: 'groups',
  AGE_GROUPS: 'age-groups',
  TEAM_CUP: 'team-cup',
} as const;

export type TabType = (typeof TAB_TYPE)[keyof typeof TAB_TYPE];

/** Types that are not listed have no properties. */
interface PropsByTabType {
  'race-results': { raceToken: string };
  'race-dashboard': { raceToken: string };
  'tt-race-dashboard': { raceToken: string };
  /** `raceOrder` is true if the segment determines the ranking of its race. */
  'race-segment': { segmentToken: string; raceToken: string; segmentName: string; raceOrder: boolean };
  'time-visualization': { raceToken: string; raceSegments: readonly Segment[] };
  'checkpoint-dashboard': { checkpointToken: string };
  'checkpoint-race': { checkpointToken: string; raceToken: string; lapId: string };
  /** `participant` is shown until the full record is loaded. */
  'edit-participant': { participant_token: string; participant?: Partial<Participant> | null };
  'participants-race': { raceToken: string };
  'team-cup': { teamCupId: string; teamCupName: string };
}

/**
 * For 'team-cup' this gives its entry in the table, for 'groups' an object without properties.
 */
export type TabProps<Type extends TabType> = Type extends keyof PropsByTabType
  ? PropsByTabType[Type]
  : Record<string, never>;

/** `tabIndex` is assigned when the tab is opened. */
export type NewTab = {
  /**
   * Builds one variant per type and joins them with the index at the end. Thus 'race-results'
   * requires `tabProps` with a `raceToken`, while 'groups' does not accept any.
   */
  [Type in TabType]: { tabLabel: string; tabId: string; tabType: Type } & (Type extends keyof PropsByTabType
    ? { tabProps: TabProps<Type> }
    : { tabProps?: never });
}[TabType];
