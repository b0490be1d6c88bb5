/*
 * Turns the raw event data into the facts that the guide's cards and buttons are based on.
 * deriveGuideFacts is a pure function of its sources: it first works out counts and completion
 * flags, then combines them into rules such as when a simulation may run or which races can be
 * published. The small helpers below it match segments to races, compare timing formats and search
 * the summary counts.
 */
import type { WorkspaceTab } from '../../data/reactiveVars';
import type {
  Checkpoint,
  ParticipantsRegistrationSummary,
  Race,
  Segment,
  ValueCount,
} from '../../domain/generated/records';
import { isValidPassingStatus } from '../../domain/rules/statuses';
import { RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { normalizeEnumToken } from '../../domain/rules/recordValues';
import { hasMissingEnd } from '../../domain/rules/segmentRecord';
import { participantsTotal } from '../../participants/participants-menu/participantsMenuModel';
import { TAB_TYPE } from '../../tabs/tabTypes';

/**
 * Compared after upper-casing, so the entries here must be in upper case.
 */
const STATUSES_WITH_RESULT = ['IN_RACE', 'FINISH', 'DNF', 'DSQ', 'DISQUALIFIED', 'DID_NOT_FINISH'];
/**
 * Typed as plain strings so that includes accepts the type of any open tab.
 */
const DASHBOARD_TYPES: string[] = [TAB_TYPE.RACE_DASHBOARD, TAB_TYPE.TT_RACE_DASHBOARD];

type Counts = readonly ValueCount[] | null | undefined;

/** Data that has not loaded yet counts as empty. */
export interface GuideSources {
  checkpoints: readonly Checkpoint[];
  /** Does not include the list entry that means "all races". */
  races: readonly Race[];
  trackableRaces: readonly Race[];
  segments: readonly Segment[];
  summary: ParticipantsRegistrationSummary | null;
  passingsByStatus: Counts;
  deviceCount: number;
  openTabs: readonly Pick<WorkspaceTab, 'tabId' | 'tabType'>[];
  isPublished: boolean;
  isStartTimeReached: boolean;
  isSimulatorAvailable: boolean;
}

/**
 * Follows the returned object, so a new fact needs no separate declaration.
 */
export type GuideFacts = ReturnType<typeof deriveGuideFacts>;

export function deriveGuideFacts(sources: GuideSources) {
  const { checkpoints, races, trackableRaces, segments, summary, deviceCount, isPublished } = sources;
  const participantCount = participantsTotal(summary);
  // Decides whether missing segments block the setup. Two time trials without segments count as
  // complete, but adding one classical race makes the area incomplete until a segment exists.
  const hasClassicalRace = races.some((race) => hasFormat(race, RACE_TIMING_FORMAT.CLASSICAL));
  const has = {
    checkpoints: checkpoints.length > 0,
    races: races.length > 0,
    // Laps races need no segments, because each lap is timed anyway.
    segments: segments.length > 0 || (races.length > 0 && !hasClassicalRace),
    participants: participantCount > 0,
    devices: deviceCount > 0,
  };
  // With counts of 2 for R and 0 for L, only R remains. Tokens in the summary that match no known
  // race are ignored.
  const racesWithParticipants = races.filter(({ race_token }) =>
    countsAny(summary?.races_summary, (value) => value === race_token),
  );
  const hasValidPassings = countsAny(sources.passingsByStatus, isValidPassingStatus);
  // Applies to the whole event, not to one race. A single finisher makes every ranked race with
  // participants publishable.
  const hasResults = countsAny(summary?.status_summary, (status) =>
    STATUSES_WITH_RESULT.includes(status.toUpperCase()),
  );
  // Publishing the event or recording one valid passing ends this state, and the simulation is
  // then no longer offered.
  const isUntouchedDraft = !isPublished && !hasValidPassings;

  return {
    checkpoints,
    races,
    trackableRaces,
    segments,
    participantCount,
    deviceCount,
    has,
    isPublished,
    hasValidPassings,
    hasAssignedParticipants: racesWithParticipants.length > 0,
    hasClassicalRace,
    hasStarted: sources.isStartTimeReached || hasValidPassings,
    hasOpenDashboard: sources.openTabs.some(
      ({ tabType, tabId }) =>
        DASHBOARD_TYPES.includes(tabType) && races.some((race) => race.race_token === tabId),
    ),
    isSimulationReady:
      has.races && has.segments && has.participants && isUntouchedDraft && sources.isSimulatorAvailable,
    racesWithSegments: races.filter((race) => segmentsOf(race, segments).length > 0),
    publishableRaces: hasResults ? racesWithParticipants.filter((race) => isRanked(race, segments)) : [],
  };
}

export function segmentsOf({ race_token }: Race, segments: readonly Segment[]): Segment[] {
  return segments.filter((segment) => segment.race_token === race_token);
}

/**
 * A time trial is ranked without segments. Any other race needs at least one race-order segment
 * whose end is not missing.
 */
function isRanked(race: Race, segments: readonly Segment[]): boolean {
  if (hasFormat(race, RACE_TIMING_FORMAT.TIME_TRIAL)) return true;
  return segmentsOf(race, segments).some(
    (segment) => segment.race_order_segment && !hasMissingEnd(segment, race),
  );
}

function hasFormat(race: Race, format: string): boolean {
  return normalizeEnumToken(race.timing_format) === format;
}

/**
 * Entries with a count of zero do not match, even if their value is wanted. Missing counts, for
 * example before the summary has loaded, give false.
 */
function countsAny(counts: Counts, isWanted: (value: string) => boolean): boolean {
  // Number turns null into 0 and undefined into NaN, and neither is above 0, while a count given
  // as the string '2' still works. Values are trimmed before the test, so ' FINISH ' matches.
  return (counts ?? []).some(({ value, count }) => Number(count) > 0 && isWanted(value?.trim() ?? ''));
}
