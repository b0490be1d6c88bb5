/*
 * Turns an edited draft into the data for saving it, and checks whether the race could be tracked
 * live. Planning compares the draft with the stored records and splits the result into single
 * checkpoint saves and one course save. The live tracking check builds a temporary race from the
 * draft's route and positions, so it judges the unsaved edits. Both use the same rule for
 * assigning checkpoints to route points, and neither sends anything itself.
 */
import { buildRaceLiveTrackingModel } from '../../domain/course/liveTracking';
import {
  readCourseRoute,
  readLocation,
  routeBounds,
  routeLengthMeters,
  toLineStringGeometry,
  type RoutePoint,
} from '../../domain/course/route';
import type { Translate } from '../../domain/course/trackingCheckpoints';
import type { Checkpoint, Race } from '../../domain/generated/records';
import { indexCheckpointsByToken } from '../../domain/rules/recordValues';
import { assignedPointIndex, type CourseDraft } from './courseDraft';

export const toGeoPoint = ({ lat, lng }: RoutePoint) => ({ latitude: lat, longitude: lng });
/**
 * Writes explicit nulls for a missing location, so that the request states its removal instead of
 * leaving the fields out.
 */
const toPosition = (point: RoutePoint | null) =>
  point ? toGeoPoint(point) : { latitude: null, longitude: null };

function toCourseInput(draft: CourseDraft, now: Date) {
  // A single point is not a line. Below two points, geometry and bounds are both null.
  const route = draft.routePoints.length >= 2 ? draft.routePoints : null;
  return {
    source_type: draft.sourceType,
    source_filename: draft.sourceFilename || null,
    default_location: draft.defaultLocation || null,
    default_center: draft.defaultCenter && toGeoPoint(draft.defaultCenter),
    default_zoom: draft.defaultZoom,
    geometry: route && JSON.stringify(toLineStringGeometry(route)),
    bounds: route && routeBounds(route),
    distance_meters: routeLengthMeters(draft.routePoints),
    updated_at: now.toISOString(),
  };
}

/**
 * Returns the requests that store a draft. Checkpoints that lost their location or that the race does not use are saved
 * one by one. The others are saved together with the course.
 */
export function planCourseSave(
  draft: CourseDraft,
  race: Race,
  eventCheckpoints: readonly Checkpoint[],
  now: Date,
) {
  const stored = indexCheckpointsByToken(eventCheckpoints);
  const changed = draft.checkpoints.filter(({ checkpoint_token, location }) => {
    const old = stored.get(checkpoint_token);
    const oldLocation = readLocation(old?.latitude, old?.longitude);
    // Two missing locations compare as undefined on both sides and count as unchanged. If only one
    // side has a location, the comparison fails and the checkpoint counts as changed.
    return oldLocation?.lat !== location?.lat || oldLocation?.lng !== location?.lng;
  });
  // Removed locations come first in the list, then moved checkpoints outside the race. Changed
  // checkpoints that are located and used are left out, because their coordinates travel in
  // `checkpoint_positions`.
  const checkpointSaves = [
    ...changed.filter((each) => !each.location),
    ...changed.filter((each) => each.location && !each.usedInSelectedRace),
  ].map(({ checkpoint_token, name, location }) => {
    const old = stored.get(checkpoint_token);
    // Only the name and position come from the draft. The other settings are carried over from the
    // stored checkpoint, so one with a `bounce_time` of 5 keeps it, and the defaults apply just
    // where no value is stored.
    const checkpoint = {
      name,
      ...toPosition(location),
      process_passings: old?.process_passings ?? true,
      show_notifications: old?.show_notifications ?? true,
      bounce_time: old?.bounce_time ?? 60,
      time_correction_seconds: old?.time_correction_seconds ?? 0,
    };
    return { checkpoint_token, checkpoint };
  });

  const used = draft.checkpoints.filter((each) => each.usedInSelectedRace);
  // A used checkpoint has at least one pass, so its first id exists. Placements include used
  // checkpoints without a location, with a null index, while positions leave them out.
  const courseSave = {
    course: toCourseInput(draft, now),
    checkpoint_placements: used.map((each) => ({
      race_checkpoint_id: each.raceCheckpointIds[0]!,
      checkpoint_token: each.checkpoint_token,
      route_point_index: assignedPointIndex(each, draft.routePoints),
    })),
    checkpoint_positions: used.flatMap(({ checkpoint_token, location }) =>
      location ? [{ checkpoint_token, ...toGeoPoint(location) }] : [],
    ),
  };
  // Looks at the stored route as well as the draft, because clearing a stored route must also be
  // saved. A first single point on a race without a route does not count.
  const concernsRoute = draft.routePoints.length >= 2 || readCourseRoute(race.course).length >= 2;
  // `isEmpty` looks at every changed checkpoint, not just those with a save of their own. The
  // course save can also go out without a route, to carry the positions of the race's checkpoints.
  return {
    isEmpty: !concernsRoute && changed.length === 0,
    checkpointSaves,
    courseSave: concernsRoute || courseSave.checkpoint_positions.length > 0 ? courseSave : null,
  };
}

/** Returns the reasons why the race could not be tracked live. A race that has no route is not checked. */
export function liveTrackingProblems(draft: CourseDraft, race: Race, t: Translate): string[] {
  const { routePoints } = draft;
  if (routePoints.length < 2) return [];

  const drafts = indexCheckpointsByToken(draft.checkpoints);
  const checkpoints = race.checkpoints?.map((entry) => {
    const checkpoint = drafts.get(entry.checkpoint_token ?? '');
    const index = checkpoint ? assignedPointIndex(checkpoint, routePoints) : null;
    // Index -1 yields undefined, so an unassigned checkpoint gets a placement without coordinates.
    const point = routePoints[index ?? -1];
    // The new placement has to follow the spread to replace the stored one, which may refer to
    // points of an older route.
    return {
      ...entry,
      placement: { route_point_index: index, snapped_latitude: point?.lat, snapped_longitude: point?.lng },
    };
  });
  return buildRaceLiveTrackingModel({
    race: { ...race, checkpoints, course: { geometry: JSON.stringify(toLineStringGeometry(routePoints)) } },
    eventCheckpoints: draft.checkpoints.map(({ checkpoint_token, name, location }) => ({
      checkpoint_token,
      name,
      ...toPosition(location),
    })),
    t,
  }).validationDetails;
}
