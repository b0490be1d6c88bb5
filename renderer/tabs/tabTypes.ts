import type { Participant, Segment } from '../domain/generated/records';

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
  PARTICIPANTS_ALL: 'participants-all',
  PARTICIPANTS_RACE: 'participants-race',
  PARTICIPANTS_FILTERED: 'participants-filtered',
  DEVICES_LIST: 'devices-list',
  GROUPS: 'groups',
  AGE_GROUPS: 'age-groups',
  TEAM_CUP: 'team-cup',
} as const;

export type TabType = (typeof TAB_TYPE)[keyof typeof TAB_TYPE];

/** What the opener of a tab gives to its screen; a type that is not named here takes nothing. */
interface PropsByTabType {
  'race-results': { raceToken: string };
  'race-dashboard': { raceToken: string };
  'tt-race-dashboard': { raceToken: string };
  /** `raceOrder`: the segment ranks its race. */
  'race-segment': { segmentToken: string; raceToken: string; segmentName: string; raceOrder: boolean };
  'time-visualization': { raceToken: string; raceSegments: readonly Segment[] };
  'checkpoint-dashboard': { checkpointToken: string };
  'checkpoint-race': { checkpointToken: string; raceToken: string; lapId: string };
  /** `participant`: what the opener knows already, shown until the record is read. */
  'edit-participant': { participant_token: string; participant?: Partial<Participant> | null };
  'participants-race': { raceToken: string };
  'team-cup': { teamCupId: string; teamCupName: string };
}

export type TabProps<Type extends TabType> = Type extends keyof PropsByTabType
  ? PropsByTabType[Type]
  : Record<string, never>;

/** A tab to open, with the properties of its type; it receives its index when it opens. */
export type NewTab = {
  [Type in TabType]: { tabLabel: string; tabId: string; tabType: Type } & (Type extends keyof PropsByTabType
    ? { tabProps: TabProps<Type> }
    : { tabProps?: never });
}[TabType];
