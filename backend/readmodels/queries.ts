/*
 * Maps each query name to the function that answers it from an event model and an options record.
 * Queries about a single race go through a wrapper that finds the race first, so their functions
 * can rely on having one. The others receive the event directly and look up what they need
 * themselves. Small adapters in the table fit functions with other parameters to this common
 * shape.
 */
import { checkpointLookup, type LookupOptions } from './checkpointLookup';
import { checkpointDashboard, eventCompactState, eventDashboard } from './eventDashboard';
import type { EventModel } from './eventModel';
import { liveMapRows } from './liveMap';
import { menuSummary, panelState } from './panelState';
import { participantDetail, swapPreview, trackingProgress } from './participantDetail';
import { publicLists } from './publicLists';
import { publicStandings } from './publicStandings';
import { classicalProgressPage, raceState } from './raceDashboard';
import type { RaceModel } from './raceModel';
import { resultsPage } from './resultsPage';
import { screenSnapshot } from './screens/screenSnapshot';
import { screenView } from './screens/screenView';
import { segmentPage, timeVisualizationPage } from './segmentPages';
import { teamCups, teamCupsSummary, teamCupState } from './teamCups';

/**
 * The wrapper adds this token to the options of each query it wraps, so a caller must send it even
 * if the wrapped function doesn't read it.
 */
interface RaceOptions {
  race_token: string;
}

/** Returns null if the event has no such race. */
const aboutRace =
  <Options, Answer>(answer: (event: EventModel, race: RaceModel, options: Options & RaceOptions) => Answer) =>
  (event: EventModel, options: Options & RaceOptions): Answer | null => {
    // The race is looked up on every call, so a query never holds on to a race model between
    // requests. The options are passed on whole, including the token.
    const race = event.race(options.race_token);
    return race ? answer(event, race, options) : null;
  };

/** Options are plain records. Results are plain records or JSON strings. */
export const QUERIES = {
  raceState: aboutRace(raceState),
  classicalProgressPage: aboutRace((_event, race, options: Parameters<typeof classicalProgressPage>[1]) =>
    classicalProgressPage(race, options),
  ),
  resultsPage: aboutRace(resultsPage),
  eventDashboard,
  // Only an explicit true includes participant progress; null and a missing option both become
  // false.
  eventCompactState: (event: EventModel, options: { include_participant_progress?: boolean | null }) =>
    eventCompactState(event, options.include_participant_progress === true),
  checkpointDashboard,
  checkpointLookup: (event: EventModel, options: LookupOptions) => checkpointLookup(event, options),
  panelState: aboutRace(panelState),
  // The options are accepted to match the other queries, but have no effect.
  menuSummary: (event: EventModel, _options: object) => menuSummary(event),
  timeVisualizationPage: aboutRace(timeVisualizationPage),
  segmentPage,
  resultsList: aboutRace((_event, race) => (race.isTimeTrial ? [] : race.results)),
  liveMap: aboutRace((_event, race, options: Parameters<typeof liveMapRows>[1]) => ({
    items: liveMapRows(race, options),
  })),
  participantDetail: aboutRace(participantDetail),
  participantTracking: aboutRace((_event, race, options: Parameters<typeof trackingProgress>[1]) => ({
    items: trackingProgress(race, options),
  })),
  swapPreview: aboutRace(swapPreview),
  screenView,
  screenSnapshot,
  publicLists,
  publicStandings,
  teamCups,
  teamCupsSummary,
  teamCupState,
};
