/*
 * Decides whether a race can be tracked live and builds the model that describes its course. The
 * checks run in a fixed order: timing format, route, placed checkpoints, intermediate checkpoint,
 * sequence. The first one that fails ends the run, and its reason is returned together with the
 * parts of the model built up to then. Leaders are computed only for a course that passed every
 * check.
 */
import { normalizeEnumToken } from '../rules/recordValues';
import { cumulativeRouteDistances, readCourseRoutePoints, type RoutePoint } from './route';
import {
  collectTrackingCheckpoints,
  groupCheckpointsByPoint,
  placeTrackingCheckpoints,
  type CheckpointCandidate,
  type CheckpointSources,
  type LiveTrackingCheckpoint,
  type LiveTrackingCheckpointGroup,
  type Translate,
} from './trackingCheckpoints';
import {
  trackLeaders,
  type LeaderSources,
  type LiveTrackingLeader,
  type TrackedCourse,
} from './trackingLeaders';

/** Titles for the log, in the order in which the reasons are checked. */
const LIVE_TRACKING_REASON = {
  UNSUPPORTED_TIMING_FORMAT: 'Unsupported timing format',
  MISSING_ROUTE_GEOMETRY: 'Missing route geometry',
  MISSING_CHECKPOINT_PLACEMENTS: 'Missing checkpoint placements',
  MISSING_INTERMEDIATE_CHECKPOINT: 'Missing intermediate checkpoint',
  INVALID_CHECKPOINT_SEQUENCE: 'Invalid checkpoint sequence',
};
type Reason = keyof typeof LIVE_TRACKING_REASON;

/**
 * Shared by two checks. The sentence is itself the translation key, so a change here also needs a
 * change in the translations.
 */
const NEEDS_INTERMEDIATE = 'Add at least one mapped intermediate checkpoint to enable predictive tracking.';

interface LiveTrackingInput extends CheckpointSources, LeaderSources {
  t?: Translate;
}

/**
 * A model returned by `buildRaceLiveTrackingModel` is either trackable with a null reason, or not
 * trackable with a reason and no leaders.
 */
export interface RaceLiveTrackingModel extends TrackedCourse {
  isTrackable: boolean;
  reason: Reason | null;
  /** Translated descriptions of the settings that the operator has to correct. */
  validationDetails: string[];
  routeStartPoint: RoutePoint | null;
  checkpointGroups: readonly LiveTrackingCheckpointGroup[];
  leaders: readonly LiveTrackingLeader[];
}

/**
 * The starting value for each check run. Models that are rejected early share these empty arrays,
 * so the arrays must not be changed in place.
 */
const NO_COURSE: RaceLiveTrackingModel = {
  isTrackable: false,
  reason: null,
  validationDetails: [],
  routePoints: [],
  cumulativeDistances: [],
  routeDistanceMeters: 0,
  routeStartPoint: null,
  orderedCheckpoints: [],
  checkpointGroups: [],
  hasMappedStartCheckpoint: false,
  leaders: [],
};

export function buildRaceLiveTrackingModel(input: LiveTrackingInput): RaceLiveTrackingModel {
  // Without a translator, the keys themselves serve as the texts.
  const course = checkCourse(input, input.t ?? ((key) => key));
  return course.isTrackable ? { ...course, leaders: trackLeaders(course, input) } : course;
}

function checkCourse(sources: CheckpointSources, t: Translate): RaceLiveTrackingModel {
  let model = NO_COURSE;
  // Reads `model` at the time of the call, so each stage has to store its results in `model`
  // before it rejects. Otherwise the rejected model would lack them. The set removes identical
  // messages but keeps their order.
  const reject = (reason: Reason, details: string[]) => ({
    ...model,
    reason,
    validationDetails: [...new Set(details)],
  });
  if (normalizeEnumToken(sources.race?.timing_format) !== 'CLASSICAL') {
    return reject('UNSUPPORTED_TIMING_FORMAT', [t('Live tracking is only available for classical races.')]);
  }

  const routePoints = readCourseRoutePoints(sources.race?.course);
  model = { ...model, routePoints, routeStartPoint: routePoints[0] ?? null };
  if (routePoints.length < 2) {
    return reject('MISSING_ROUTE_GEOMETRY', [t('Draw or import a course route with at least two points.')]);
  }

  const cumulativeDistances = cumulativeRouteDistances(routePoints);
  const candidates = collectTrackingCheckpoints(sources, { routePoints, cumulativeDistances }, t);
  const placed = placeTrackingCheckpoints(candidates);
  // At least two points are certain here, so a last distance exists. Only this total is rounded;
  // the cumulative distances keep their fractions.
  const routeDistanceMeters = Math.round(cumulativeDistances.at(-1)!);
  model = { ...model, cumulativeDistances, routeDistanceMeters, orderedCheckpoints: placed };
  // Placing drops candidates that have no point or no distance on the route. The count therefore
  // uses the placed checkpoints, while the messages are built from all candidates.
  if (placed.length < 2)
    return reject('MISSING_CHECKPOINT_PLACEMENTS', describeMissingPlacements(candidates, t));

  const hasMappedStartCheckpoint = placed.some(({ splitType }) => splitType === 'START');
  model = { ...model, hasMappedStartCheckpoint, checkpointGroups: groupCheckpointsByPoint(placed) };
  // Looks at placed checkpoints only, so an intermediate checkpoint that could not be placed does
  // not count.
  if (!hasIntermediate(placed)) return reject('MISSING_INTERMEDIATE_CHECKPOINT', [t(NEEDS_INTERMEDIATE)]);

  const problems = describeSequenceProblems(placed, t);
  return problems.length > 0
    ? reject('INVALID_CHECKPOINT_SEQUENCE', problems)
    : { ...model, isTrackable: true };
}

const hasIntermediate = (checkpoints: readonly { splitType: string }[]) =>
  checkpoints.some(({ splitType }) => splitType === 'INTERMEDIATE');

function describeMissingPlacements(candidates: readonly CheckpointCandidate[], t: Translate): string[] {
  const details: string[] = [];
  if (candidates.length < 2) details.push(t('Add at least two checkpoints to this race for live tracking.'));
  if (!hasIntermediate(candidates)) details.push(t(NEEDS_INTERMEDIATE));
  for (const { checkpointName, point, candidateCourseDistances } of candidates) {
    const addDetail = (detail: string) =>
      details.push(t('{{checkpointName}}: {{detail}}', { checkpointName, detail }));
    // A candidate without a point has no distances either and gets both messages. One that is
    // mapped too far from the route can get just the second.
    if (!point) addDetail(t('Checkpoint is missing a valid mapped location.'));
    if (candidateCourseDistances.length === 0) addDetail(t('Checkpoint is not linked to the route.'));
  }
  return details;
}

/**
 * Compares each checkpoint with its direct predecessor only. Distances of 0, 5000, 3000 and 4000 m
 * report just the third checkpoint, because the fourth again lies after the third. Such a step
 * back arises when placing finds no distance at or after the previous checkpoint and falls back to
 * the checkpoint's last one.
 */
function describeSequenceProblems(ordered: readonly LiveTrackingCheckpoint[], t: Translate): string[] {
  return ordered.flatMap(({ checkpointName, courseDistanceMeters }, index) => {
    const before = ordered[index - 1];
    // The first checkpoint has no predecessor. Equal distances are accepted, so two checkpoints
    // may share a spot.
    if (!before || before.courseDistanceMeters <= courseDistanceMeters) return [];
    return t(
      '{{checkpointName}} should happen after {{previousCheckpointName}} in the race sequence, but it is currently earlier on the route.',
      { checkpointName, previousCheckpointName: before.checkpointName },
    );
  });
}

/** The route is not logged, because the console keeps everything that is logged in memory. */
export function logLiveTrackingModel(race: LiveTrackingInput['race'], model: RaceLiveTrackingModel): void {
  const { reason, routeDistanceMeters, orderedCheckpoints, validationDetails, leaders } = model;
  console.groupCollapsed(
    `[RaceLiveTracking] ${reason ? `Rejected: ${LIVE_TRACKING_REASON[reason]}` : 'Ready'}`,
  );
  // The race may be null; its fields are then logged as undefined.
  console.debug({
    raceToken: race?.race_token,
    raceName: race?.name,
    timingFormat: race?.timing_format,
    raceCheckpoints: race?.checkpoints,
    routePointCount: model.routePoints.length,
    routeDistanceMeters,
    orderedCheckpoints,
    validationDetails,
    leaders,
  });
  console.groupEnd();
}
