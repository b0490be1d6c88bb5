/*
 * Maps the type of a tab to the screen that it shows. `TabContent` looks up a render function by
 * type and calls it with the tokens, the tab id and the properties of the tab. The function picks
 * what its screen needs, and LazyScreen wraps the result while the code of the screen loads. Some
 * screens serve several tab types, and some get a key, so that they start afresh when they are
 * given another race, cup or participant.
 */
import { type ReactNode } from 'react';
import { DockInteractionProvider } from '../../domain/stores/dockInteraction';
// Loaded with the workspace, so that support can turn on the diagnostics before a team cup is opened.
import '../../results/team-cup/diagnostics/cupDiagnostics';
import type { TabProps, TabType } from '../../tabs/tabTypes';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyScreen } from '../../ui/LazyScreen';

/**
 * The import stands inside a function, so the module is not requested when the workspace itself
 * loads. The same holds for the other screens below.
 */
const EventSettingsTab = lazyComponent(
  () => import('../../event-design/event-settings/EventSettingsTab'),
  'EventSettingsTab',
);

const GroupsTab = lazyComponent(() => import('../../event-design/groups/GroupsTab'), 'GroupsTab');

const AgeGroupsTab = lazyComponent(
  () => import('../../event-design/age-groups/AgeGroupsTab'),
  'AgeGroupsTab',
);

const WelcomeGuide = lazyComponent(() => import('../welcome-guide/WelcomeGuide'), 'WelcomeGuide');

/**
 * Serves both the normal and the 'tt' type of race dashboard through `raceDashboard`.
 */
const RaceDashboardPanel = lazyComponent(
  () => import('../../race-operations/race-dashboard/RaceDashboardPanel'),
  'RaceDashboardPanel',
);

const RaceResultsPanel = lazyComponent(
  () => import('../../results/race-results/RaceResultsPanel'),
  'RaceResultsPanel',
);

const RaceSegmentView = lazyComponent(
  () => import('../../results/race-segment/RaceSegmentView'),
  'RaceSegmentView',
);

const TimeVisualizationView = lazyComponent(
  () => import('../../results/time-visualization/TimeVisualizationView'),
  'TimeVisualizationView',
);

/**
 * Serves three tab types. Only 'participants-race' takes a race token from the properties of its
 * tab.
 */
const ParticipantsView = lazyComponent(
  () => import('../../participants/participants-view/ParticipantsView'),
  'ParticipantsView',
);

const DevicesView = lazyComponent(() => import('../../devices/devices-view/DevicesView'), 'DevicesView');

/**
 * Its key is the participant token. Without the key, React would keep the state of the editor when
 * the same place in the tree gets another participant.
 */
const ParticipantEditor = lazyComponent(
  () => import('../../participants/participant-editor/ParticipantEditor'),
  'ParticipantEditor',
);

/**
 * Its key is the id of the cup, so switching to another cup mounts a new view and does not carry
 * over the state of the previous one.
 */
const TeamCupView = lazyComponent(() => import('../../results/team-cup/TeamCupView'), 'TeamCupView');

const EventDashboardPanel = lazyComponent(
  () => import('../../race-operations/event-dashboard/EventDashboardPanel'),
  'EventDashboardPanel',
);

/**
 * Serves the two checkpoint tab types, which share one render function and therefore need
 * compatible properties.
 */
const CheckpointView = lazyComponent(
  () => import('../../devices/checkpoint-views/CheckpointView'),
  'CheckpointView',
);

const CourseDesignerTab = lazyComponent(
  () => import('../../event-design/course-designer/CourseDesignerTab'),
  'CourseDesignerTab',
);

/**
 * The default `object` is for code that does not read the properties of the tab, such as
 * `allParticipants`.
 */
interface TabContentProps<Props = object> {
  event_token: string;
  company_api_token: string;
  tabId: string;
  tabType: string;
  tabProps: Props;
}

/**
 * Ties the type of a tab to the properties its screen receives. As `screens` is mapped over
 * TabType, a new tab type without a screen does not compile.
 */
type Screen<Type extends TabType> = (props: TabContentProps<TabProps<Type>>) => ReactNode;

/** The code of each screen is loaded when its first tab is shown. */
const screens: { [Type in TabType]: Screen<Type> } = {
  'welcome-guide': ({ event_token, company_api_token }) => (
    <WelcomeGuide event_token={event_token} company_api_token={company_api_token} />
  ),
  'event-settings': (props) => <EventSettingsTab {...props} />,
  // Event settings, groups and age groups receive the props unchanged, including `tabType` and
  // `tabProps`. Most other entries choose single values.
  groups: (props) => <GroupsTab {...props} />,
  'age-groups': (props) => <AgeGroupsTab {...props} />,
  'race-dashboard': raceDashboard,
  'tt-race-dashboard': raceDashboard,
  'course-designer': ({ event_token, tabId }) => (
    <CourseDesignerTab event_token={event_token} tabId={tabId} />
  ),
  'event-control': ({ event_token, tabId }) => (
    <EventDashboardPanel event_token={event_token} tabId={tabId} />
  ),
  'checkpoint-dashboard': checkpointView,
  'checkpoint-race': checkpointView,
  'devices-list': ({ event_token }) => <DevicesView event_token={event_token} />,
  'race-results': ({ event_token, tabId, tabProps }) => (
    <RaceResultsPanel event_token={event_token} tabId={tabId} raceToken={tabProps.raceToken} />
  ),
  'race-segment': ({ event_token, tabId, tabProps }) => (
    <RaceSegmentView {...tabProps} event_token={event_token} tabId={tabId} />
  ),
  'time-visualization': ({ event_token, tabId, tabProps }) => (
    <TimeVisualizationView event_token={event_token} tabId={tabId} raceToken={tabProps.raceToken} />
  ),
  'team-cup': ({ event_token, tabProps }) => (
    <TeamCupView key={tabProps.teamCupId} {...tabProps} event_token={event_token} />
  ),
  'participants-all': allParticipants,
  'participants-filtered': allParticipants,
  'participants-race': ({ event_token, tabId, tabProps }) => (
    <ParticipantsView event_token={event_token} tabId={tabId} raceToken={tabProps.raceToken} />
  ),
  'edit-participant': ({ event_token, tabId, tabProps: { participant_token } }) => (
    <ParticipantEditor
      key={participant_token}
      event_token={event_token}
      tabId={tabId}
      participant_token={participant_token}
    />
  ),
};

/**
 * The tab properties are spread first, so the event token and tab id given afterwards win if a
 * name occurs twice. As a function declaration it is hoisted, which is why `screens` can use it
 * further up.
 */
function checkpointView({ event_token, tabId, tabProps }: TabContentProps<TabProps<'checkpoint-dashboard'>>) {
  return <CheckpointView {...tabProps} event_token={event_token} tabId={tabId} />;
}

function allParticipants({ event_token, tabId }: TabContentProps) {
  return <ParticipantsView event_token={event_token} tabId={tabId} raceToken="" />;
}

/**
 * The key makes React mount a new dashboard for another race token, where it would otherwise
 * update the existing one and keep its local state.
 */
function raceDashboard({
  event_token,
  tabId,
  tabProps: { raceToken },
}: TabContentProps<TabProps<'race-dashboard'>>) {
  return <RaceDashboardPanel key={raceToken} event_token={event_token} raceToken={raceToken} tabId={tabId} />;
}

/**
 * The type of the tab has to be a key of `screens`, since the function found there is called at
 * once. It is called directly and not rendered as a component, which works because these functions
 * use no hooks themselves. Each tab content has its own DockInteractionProvider, so two mounted
 * tabs do not share that state.
 */
export function TabContent(props: TabContentProps) {
  // The cast is safe, because a tab can only be opened with the properties of its type (see `NewTab`).
  const screen = screens[props.tabType as TabType] as (props: TabContentProps) => ReactNode;
  return (
    <DockInteractionProvider>
      <LazyScreen>{screen(props)}</LazyScreen>
    </DockInteractionProvider>
  );
}
