/*
 * Checks the path from a drawn course to a runner's estimated position and forecast. Test courses
 * run along a meridian, so a point can be written as its distance north of a start point in
 * metres, and expected positions can be worked out by hand. The first group joins drawn lines into
 * a route; the second places mats on a route, reports why a race cannot be tracked, and moves
 * runners between mats by pace. Most runner cases use the same pace of 1000 m in 300 seconds.
 */
import { describe, expect, it } from 'vitest';
import type { Race } from '../generated/records';
import { leaderForecast } from './leaderForecast';
import { buildRaceLiveTrackingModel } from './liveTracking';
import { readCourseRoute, readCourseRoutePoints, toLineStringGeometry } from './route';
import { buildRouteFromGeoJson } from './routeFromGeoJson';

/**
 * Turns metres into degrees of latitude, so 1000 m is roughly 0.009 degrees. The longitude stays
 * fixed, which makes distances along the course simple differences.
 */
const north = (meters: number) => ({ lat: 50 + meters / 111_194.9266, lng: 8 });
const courseOf = (meters: number[]) => ({
  geometry: JSON.stringify(toLineStringGeometry(meters.map(north))),
});
/**
 * The text has no time zone, so it is read as local time. The race's start time is written in the
 * same form.
 */
const at = (time: string) => new Date(`2026-05-01T${time}:00`).getTime();
const ROUTE = [0, 1000, 3000, 5000];

/** `mats` contains the distance of each mat from the start in metres, or null for a mat without a position. */
function raceWith(mats: (number | null)[], changes: Partial<Race> = {}) {
  // Equal distances produce the same token, so raceWith([0, 0, 0]) describes three laps over one
  // mat. A null distance yields a race checkpoint without an entry among the event checkpoints.
  const checkpoints = mats.map((meters, lap_id) => ({ checkpoint_token: `at ${meters}`, lap_id }));
  const race = { timing_format: 'CLASSICAL', start_timestamp: '2026-05-01T10:00:00.000', checkpoints };
  return {
    race: { ...race, course: courseOf(ROUTE), ...changes } as Race,
    eventCheckpoints: mats.flatMap((meters) =>
      meters === null
        ? []
        : [{ checkpoint_token: `at ${meters}`, latitude: north(meters).lat, longitude: 8 }],
    ),
  };
}

/**
 * The times follow the order of the race's checkpoints and count milliseconds from the start. A
 * null entry is a mat without a reading.
 */
const runner = (times: (number | null)[], more = {}) => ({
  participant_token: 'p',
  participant_status: 'IN_RACE',
  checkpoints: times.map((checkpoint_time_millis) => ({ checkpoint_time_millis })),
  ...more,
});

describe('buildRouteFromGeoJson', () => {
  // Coordinates are in GeoJSON order: longitude, latitude, elevation. The expected points have no
  // elevation, so the join must drop it.
  const join = (lines: number[][]) =>
    buildRouteFromGeoJson({
      type: 'MultiLineString',
      coordinates: lines.map((line) => line.map((meters) => [8, north(meters).lat, 12])),
    });

  // In the second case the line ends at 100 m and 104 m are treated as one joint, and the second
  // line is reversed, so 104 disappears from the route. In the circuit both lines run from 0 to
  // 100, so the second is followed backwards.
  it.each([
    ['a single line', [[0, 0, 100]], [0, 100]],
    [
      'a line drawn in the opposite direction',
      [
        [0, 100],
        [200, 104],
      ],
      [0, 100, 200],
    ],
    [
      'a circuit',
      [
        [0, 100],
        [0, 50, 100],
      ],
      [0, 100, 50, 0],
    ],
  ])('joins the lines of a document into one route: %s', (_name, lines, route) =>
    expect(join(lines)).toEqual(route.map(north)),
  );

  // The first column is part of the expected error message. A gap of 7 m is too wide to join,
  // unlike the 4 m gap above, and three lines that meet at 100 m leave no single way on.
  it.each([
    ['valid route line', [[0]]],
    [
      'disconnected',
      [
        [0, 100],
        [107, 200],
      ],
    ],
    [
      'branched',
      [
        [0, 100],
        [100, 200],
        [100, 300],
      ],
    ],
  ])('rejects lines that do not form a single route: "%s"', (message, lines) =>
    expect(() => join(lines)).toThrow(message),
  );

  it('keeps repeated points in the stored route, because checkpoint placements refer to point indexes', () => {
    // The point at 9 m has index 2 in the stored points but index 1 in the route without
    // repetitions, so an index from one list must not be used in the other.
    expect(readCourseRoutePoints(courseOf([0, 0, 9]))).toHaveLength(3);
    expect(readCourseRoute(courseOf([0, 0, 9]))).toHaveLength(2);
  });
});

describe('live tracking', () => {
  // The sequence is invalid when a later checkpoint lies nearer the start, here 1000 m after 3000
  // m. The geometry "{" is broken JSON and must be reported as missing, not thrown.
  it.each([
    ['UNSUPPORTED_TIMING_FORMAT', raceWith(ROUTE, { timing_format: 'TIME_TRIAL' })],
    ['MISSING_ROUTE_GEOMETRY', raceWith(ROUTE, { course: { geometry: '{' } })],
    ['MISSING_CHECKPOINT_PLACEMENTS', raceWith([0, 1036, null])],
    ['MISSING_INTERMEDIATE_CHECKPOINT', raceWith([0, 5000])],
    ['INVALID_CHECKPOINT_SEQUENCE', raceWith([0, 3000, 1000])],
    [null, raceWith([0, 1034, 5000])],
  ])('returns the reason why a race cannot be tracked: %s', (reason, input) => {
    const model = buildRaceLiveTrackingModel(input);
    expect([model.reason, model.isTrackable, model.validationDetails.length === 0]).toEqual([
      reason,
      !reason,
      !reason,
    ]);
  });

  it('places each lap over the same mat further along the route', () => {
    // The course returns to the mat after 1000 m and again after 2000 m. The extra point at 20 m
    // is also close to the mat, but must not be taken for the second crossing.
    const model = buildRaceLiveTrackingModel(
      raceWith([0, 0, 0], { course: courseOf([0, 20, 500, 0, 500, 0]) }),
    );
    expect(model.orderedCheckpoints.map((each) => each.courseDistanceMeters)).toEqual([0, 1000, 2000]);
    expect(model.checkpointGroups).toHaveLength(1);
  });

  // The route goes north and returns on a parallel line. `apart` is the distance between the two lines in metres.
  it.each([
    ['a mat on the way back', 29, ['start', 'mat', 'finish'], [0, 1529, 2029]],
    ['a mat on a road that is used in both directions', 5, ['start', 'mat', 'finish'], [0, 500, 2005]],
    ['a mat that is crossed in both directions', 29, ['start', 'mat', 'mat', 'finish'], [0, 500, 1529, 2029]],
    ['a mat that is crossed before the turn', 29, ['start', 'mat', 'turn', 'finish'], [0, 500, 1000, 2029]],
  ])('places a mat on an out-and-back course: %s', (_name, apart, names, distances) => {
    // A degree of longitude is shorter than a degree of latitude here, hence the other divisor.
    // With 29 m between the lines, the way back passes the mat at 1000 + 29 + 500 = 1529 m.
    const back = (meters: number) => ({ ...north(meters), lng: 8 + apart / 71_475 });
    const route = [...[0, 500, 1000].map(north), ...[1000, 500, 0].map(back)];
    const places = { start: north(0), mat: back(500), turn: north(1000), finish: back(0) };
    const { orderedCheckpoints } = buildRaceLiveTrackingModel({
      race: {
        timing_format: 'CLASSICAL',
        course: { geometry: JSON.stringify(toLineStringGeometry(route)) },
        checkpoints: names.map((checkpoint_token, lap_id) => ({ checkpoint_token, lap_id })),
      },
      eventCheckpoints: Object.entries(places).map(([checkpoint_token, { lat, lng }]) => ({
        checkpoint_token,
        latitude: lat,
        longitude: lng,
      })),
    });
    expect(orderedCheckpoints.map((each) => each.courseDistanceMeters)).toEqual(distances);
  });

  // The course consists of two laps of one kilometre. The finish mat is 20 m before the start mat.
  it.each([
    [
      ['start', 'finish', 'finish'],
      [0, 10, 20],
    ],
    [
      ['start', 'start', 'finish'],
      [0, 10, 20],
    ],
    [
      ['start', 'turn', 'finish', 'turn', 'finish'],
      [0, 5, 10, 15, 20],
    ],
    [
      ['finish', 'finish'],
      [10, 20],
    ],
  ])('places the mats of a two-lap course in crossing order: %s', (names, hundreds) => {
    // One round takes 480 m to the turn and 500 m back to the finish mat, so the finish is crossed
    // at 980 m and 1980 m, and the second lap begins at 1000 m.
    const round = [20, 250, 500, 250, 0];
    const { orderedCheckpoints } = buildRaceLiveTrackingModel({
      race: {
        timing_format: 'CLASSICAL',
        course: courseOf([...round, ...round]),
        checkpoints: names.map((checkpoint_token, lap_id) => {
          // Only the last crossing has the type FINISH. An earlier crossing of the mat named
          // "finish" is an intermediate checkpoint.
          const checkpoint_type = lap_id === names.length - 1 ? 'FINISH' : 'INTERMEDIATE';
          return { checkpoint_token, checkpoint_type, lap_id };
        }),
      },
      eventCheckpoints: Object.entries({ start: 20, finish: 0, turn: 500 }).map(
        ([checkpoint_token, meters]) => ({
          checkpoint_token,
          latitude: north(meters).lat,
          longitude: 8,
        }),
      ),
    });
    // Rounding to hundreds hides the 20 m between the two mats: 980 m and 1000 m both become 10.
    expect(orderedCheckpoints.map((each) => Math.round(each.courseDistanceMeters / 100))).toEqual(hundreds);
  });

  it('uses the new position of a mat that was moved after the course was saved', () => {
    const input = raceWith([0, 3000, 5000]);
    // The saved point index refers to the point at 1000 m, while the mat's coordinates are at 3000
    // m. The coordinates must win.
    input.race.checkpoints![1]!.placement = { route_point_index: 1 };
    expect(buildRaceLiveTrackingModel(input).orderedCheckpoints[1]?.courseDistanceMeters).toBe(3000);
  });

  // This pause has no end, so it still applies at 10:30. The runner stops at the 1200 m reached at
  // 10:06.
  const paused = raceWith(ROUTE, { pauses: [{ start_ts: '2026-05-01T10:06:00.000' }] });
  const waves = raceWith(ROUTE, { start_mode: 'INDIVIDUAL' });
  // The first reading is at 10:15, a quarter of an hour after the race start. At 10:21 six minutes
  // have therefore passed for this runner, not 21.
  const secondWave = runner([], {
    checkpoints: [
      { checkpoint_time_millis: 0, timestamp: '2026-05-01T10:15:00.000' },
      { checkpoint_time_millis: 300_000, timestamp: '2026-05-01T10:20:00.000' },
    ],
  });
  // Six minutes at 1000 m per 300 seconds give 1200 m, the result of several rows. At 11:00 the
  // same pace would give 12,000 m, but the estimate stops at the next mat, at 3000 m. A finisher
  // is placed at the last mat even though this course continues to 5000 m.
  it.each([
    ['they continue at their last pace', raceWith(ROUTE), runner([0, 300_000]), '10:06', 1200],
    ['they do not pass the next mat without a reading', raceWith(ROUTE), runner([0, 300_000]), '11:00', 3000],
    [
      'they stay at the last mat if they missed the mat before it',
      raceWith(ROUTE),
      runner([0, null, 900_000]),
      '10:20',
      3000,
    ],
    ['they do not move during a pause', paused, runner([0, 300_000]), '10:30', 1200],
    [
      'their time counts from their individual start',
      waves,
      runner([0, 300_000], { individual_start_time: '10:10:00' }),
      '10:16',
      1200,
    ],
    ['their time counts from the start of their wave', raceWith(ROUTE), secondWave, '10:21', 1200],
    [
      'they have no position until they cross a mat that has one',
      raceWith([null, 1000, 5000]),
      runner([0]),
      '10:06',
      undefined,
    ],
    [
      'their pace is measured from the start of the route if the start mat has no position',
      raceWith([null, 1000, 5000]),
      runner([0, 300_000]),
      '10:06',
      1200,
    ],
    [
      'finishers are at the last mat',
      raceWith([0, 1000, 3000]),
      runner([0], { participant_status: 'FINISH' }),
      '10:06',
      3000,
    ],
    [
      'they stop when they leave the race',
      raceWith(ROUTE),
      runner([0, 300_000], { participant_status: 'DNF' }),
      '10:06',
      1000,
    ],
  ])("estimates a runner's position: %s", (_name, input, row, time, meters) => {
    const sources = { classicalProgress: [row], now: at(time), includeExcludedParticipants: true };
    expect(buildRaceLiveTrackingModel({ ...input, ...sources }).leaders[0]?.courseDistanceMeters).toBe(
      meters,
    );
  });

  it('forecasts the finish time during a race simulation', () => {
    // The elapsed time is given directly instead of a clock time, again six minutes.
    const sources = { classicalProgress: [runner([0, 300_000])], elapsedRaceTimeMillisOverride: 360_000 };
    const [leader] = buildRaceLiveTrackingModel({ ...raceWith(ROUTE), ...sources }).leaders;
    // Six decimal places of a degree allow a difference of about 5 cm.
    expect(leader!.point.lat).toBeCloseTo(north(1200).lat, 6);
    // At 5 minutes per kilometre, the remaining 3.8 km take 19 minutes. Added to the 6 minutes
    // already run, this gives a finish time of 25 minutes.
    expect(leaderForecast(leader!, 5000)).toEqual({
      raceTime: '00:06:00',
      pace: '05:00/km',
      distanceToGo: '3.8 km',
      finishTime: '00:25:00',
      timeToGo: '19m',
    });
  });
});
