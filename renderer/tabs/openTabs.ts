/*
 * Turns records such as races, segments and checkpoints into tabs and passes them to the shared UI
 * state. Fixed screens have a constant id and a translated label, while the others build the id
 * from tokens and use the record's name. The ids must stay distinct across all functions, because
 * a tab is recognized by its id and not by its type.
 */
import type { TFunction } from 'i18next';
import type { Race, Segment } from '../domain/generated/records';
import { TAB_TYPE, type NewTab } from './tabTypes';
import { uiOperations } from './uiState';

/*
 * Each function in this file opens one kind of tab and sets its id. Opening the same content again therefore shows the
 * existing tab.
 */

type NamedRace = Partial<Pick<Race, 'race_token' | 'name'>>;
type NamedCheckpoint = { checkpoint_token?: string | null; name?: string | null };

/**
 * All functions go through here, so the `NewTab` type checks that the properties fit the tab type.
 */
const open = (tab: NewTab) => uiOperations.createNewTab(tab);

export function openWelcomeGuide(t: TFunction): void {
  open({ tabLabel: t('Welcome Guide'), tabId: 'welcome-guide', tabType: TAB_TYPE.WELCOME_GUIDE });
}

export function openEventDashboard(t: TFunction): void {
  open({ tabLabel: t('Event Dashboard'), tabId: 'event-control', tabType: TAB_TYPE.EVENT_CONTROL });
}

export function openEventSettings(t: TFunction): void {
  open({ tabLabel: t('Settings'), tabId: 'settings', tabType: TAB_TYPE.EVENT_SETTINGS });
}

export function openDevices(t: TFunction): void {
  open({ tabLabel: t('Devices'), tabId: 'devices', tabType: TAB_TYPE.DEVICES_LIST });
}

export function openGroups(t: TFunction): void {
  open({ tabLabel: t('Groups'), tabId: 'groups', tabType: TAB_TYPE.GROUPS });
}

export function openAgeGroups(t: TFunction): void {
  open({ tabLabel: t('Age groups'), tabId: 'age-groups', tabType: TAB_TYPE.AGE_GROUPS });
}

export function openCourseDesigner(t: TFunction, event_token: string): void {
  // The token gives each event a designer tab of its own.
  const tabId = `course-designer-${event_token}`;
  open({ tabLabel: t('Course Designer'), tabId, tabType: TAB_TYPE.COURSE_DESIGNER });
}

export function openAllParticipants(t: TFunction): void {
  open({ tabLabel: t('All'), tabId: 'participants-all', tabType: TAB_TYPE.PARTICIPANTS_ALL });
}

export function openRaceParticipants({ race_token, name }: NamedRace): void {
  open({
    tabLabel: name ?? '',
    tabId: `participants-${race_token}`,
    tabType: TAB_TYPE.PARTICIPANTS_RACE,
    tabProps: { raceToken: race_token ?? '' },
  });
}

/**
 * Only 'CLASSICAL' selects the classical dashboard. Any other format, also a missing one, gets the
 * other type.
 */
function raceDashboardType(timingFormat: string | null | undefined) {
  return timingFormat === 'CLASSICAL' ? TAB_TYPE.RACE_DASHBOARD : TAB_TYPE.TT_RACE_DASHBOARD;
}

export function openRaceDashboard(race: NamedRace & { timing_format?: string | null }): void {
  // The bare token is the id of the dashboard. Other tabs of the same race add a prefix or suffix,
  // so for a race 'r1' the tabs 'r1', 'r1-results', 'r1-segments' and 'participants-r1' can be
  // open side by side.
  const raceToken = race.race_token ?? '';
  open({
    tabLabel: race.name ?? '',
    tabId: raceToken,
    tabType: raceDashboardType(race.timing_format),
    tabProps: { raceToken },
  });
}

/** Shows the map with the overall leaders first. */
export function openRaceLiveMap(race: NamedRace): void {
  const raceDashboardState = {
    isLiveMapView: true,
    liveMapDisplayMode: 'head_overall',
    liveMapSpecificParticipantsInput: '',
  };
  // The values are stored under the race token because `openRaceDashboard` uses it as the tab id.
  // With a different id, the dashboard would not be linked to them. They are stored first, so they
  // are in place when the tab opens.
  uiOperations.setActiveTabsData({ tabId: race.race_token ?? '', values: { raceDashboardState } });
  // The fixed format makes this a 'race-dashboard' tab, whatever format the given race has.
  openRaceDashboard({ ...race, timing_format: 'CLASSICAL' });
}

export function openRaceResults({ race_token, name }: NamedRace): void {
  open({
    tabLabel: name ?? '',
    tabId: `${race_token}-results`,
    tabType: TAB_TYPE.RACE_RESULTS,
    tabProps: { raceToken: race_token ?? '' },
  });
}

/**
 * The same segment can be used in several races, so both tokens form the id and both names the
 * label, for example 'Climb [City Run]'.
 */
export function openRaceSegment(segment: Segment, race: NamedRace): void {
  open({
    tabLabel: `${segment.name} [${race.name}]`,
    tabId: `${segment.segment_token}-${race.race_token}`,
    tabType: TAB_TYPE.RACE_SEGMENT,
    tabProps: {
      segmentToken: segment.segment_token ?? '',
      raceToken: race.race_token ?? '',
      segmentName: segment.name ?? '',
      raceOrder: segment.race_order_segment ?? false,
    },
  });
}

/**
 * The segments are handed over with the tab, so the caller has to load them first.
 */
export function openTimeVisualization(
  { race_token, name }: NamedRace,
  raceSegments: readonly Segment[],
): void {
  open({
    tabLabel: name ?? '',
    tabId: `${race_token}-segments`,
    tabType: TAB_TYPE.TIME_VISUALIZATION,
    tabProps: { raceToken: race_token ?? '', raceSegments },
  });
}

export function openCheckpointDashboard({ checkpoint_token, name }: NamedCheckpoint): void {
  const checkpointToken = checkpoint_token ?? '';
  open({
    tabLabel: name ?? '',
    tabId: checkpointToken,
    tabType: TAB_TYPE.CHECKPOINT_DASHBOARD,
    tabProps: { checkpointToken },
  });
}

/**
 * As with segments, the id joins both tokens. It therefore differs from the id of the checkpoint's
 * own dashboard, which is the checkpoint token alone.
 */
export function openCheckpointInRace(checkpoint: NamedCheckpoint, race: NamedRace, lapId: string): void {
  open({
    tabLabel: `${checkpoint.name} [${race.name}]`,
    tabId: `${checkpoint.checkpoint_token}-${race.race_token}`,
    tabType: TAB_TYPE.CHECKPOINT_RACE,
    tabProps: { checkpointToken: checkpoint.checkpoint_token ?? '', raceToken: race.race_token ?? '', lapId },
  });
}

export function openTeamCup(t: TFunction, teamCupId: string, name: string | null | undefined): void {
  // `||` also replaces an empty name, which `??` would keep. The label and the property share the
  // result.
  const teamCupName = name || t('Untitled Team Cup');
  open({
    tabLabel: teamCupName,
    tabId: `team-cup-${teamCupId}`,
    tabType: TAB_TYPE.TEAM_CUP,
    tabProps: { teamCupId, teamCupName },
  });
}
