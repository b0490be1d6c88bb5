/*
 * Exercises the editing steps and the save plan together on a small race. Tests run a list of
 * steps from a freshly loaded draft and compare the resulting route, checkpoints or requests. The
 * race passes one checkpoint as both start and finish, and another event checkpoint stays outside
 * the race, which covers the cases where passes and checkpoints differ.
 */
import { describe, expect, it } from 'vitest';
import { toLineStringGeometry } from '../../domain/course/route';
import type { Race } from '../../domain/generated/records';
import { buildCourseCheckpointDrafts, formatCheckpointTypeLabel, sampleHandleIndexes } from './courseDraft';
import { liveTrackingProblems, planCourseSave } from './courseSave';
import * as steps from './designerState';

/**
 * Lets tests write points as plain numbers along one parallel. One unit is 0.01 degrees, roughly
 * 700 metres, so `at(1.02)` lies only about 14 metres from `at(1)`.
 */
const at = (number: number) => ({ lat: 50, lng: 8 + number / 100 });
/**
 * `spare` is not in the race, and only `line` starts with a location. Drafts list the race's
 * checkpoints first, so they have the order line, km, spare instead of this one.
 */
const checkpoints = [
  { checkpoint_token: 'spare', name: 'Spare', bounce_time: 5 },
  { checkpoint_token: 'line', name: 'Line', latitude: 50, longitude: at(1).lng },
  { checkpoint_token: 'km', name: 'Km 5' },
];
const raceOn = (route: number[]): Race => ({
  race_token: 'A',
  timing_format: 'CLASSICAL',
  course: { geometry: JSON.stringify(toLineStringGeometry(route.map(at))) },
  checkpoints: [
    { checkpoint_token: 'line', checkpoint_type: 'START', lap_id: 0 },
    { checkpoint_token: 'km', checkpoint_type: 'INTERMEDIATE', lap_id: 1 },
    { checkpoint_token: 'line', checkpoint_type: 'FINISH', lap_id: 9999 },
  ],
});
/**
 * Applies the steps from left to right, each to the result of the one before.
 */
const after = (route: number[], ...done: steps.Step[]) =>
  done.reduce((state, step) => step(state), steps.loadCourseDraft(raceOn(route), checkpoints));
const click = (number: number) => steps.clickAt(at(number), steps.addRoutePoint(at(number)));

describe('editing', () => {
  // The expected numbers show which point a running task refers to. Reversing 1, 2, 3 turns a move
  // of point 0 into a move of the last point, so a click at 9 gives 3, 2, 9. Deleting point 0
  // shifts a move from index 1 to 0, which gives 9, 3. A moved point snaps to the checkpoint at 1,
  // while an added one stays at 1.02.
  it.each([
    [
      'reversing the route during a move',
      [steps.startTask({ moving: 0 }), steps.reverseRoute, click(9)],
      [3, 2, 9],
    ],
    [
      'deleting another point during a move',
      [steps.startTask({ moving: 1 }), steps.deletePoint(0), click(9)],
      [9, 3],
    ],
    ['moving a point next to a checkpoint', [steps.startTask({ moving: 2 }), click(1.02)], [1, 2, 1]],
    ['adding a point next to a checkpoint', [click(1.02)], [1, 2, 3, 1.02]],
    ['placing a checkpoint', [steps.startTask({ placing: 'km' }), click(9)], [1, 2, 3]],
    ['clicking a handle', [steps.clickHandle(1)], [1, 2, 3, 2]],
    ['double-clicking a handle', [steps.clickHandle(1), steps.doubleClickHandle], [1, 3]],
    ['a late response for another race', [steps.forRace('B', steps.clearRoute)], [1, 2, 3]],
  ])('keeps the route consistent after %s', (_name, done, route) => {
    expect(after([1, 2, 3], ...done).draft.routePoints).toEqual(route.map(at));
  });

  it('keeps both points of a two-point route after a double-click', () => {
    // Compares the whole state, so the point added by the first click must be gone and the draft
    // must not be left marked as changed.
    expect(after([1, 2], steps.clickHandle(1), steps.doubleClickHandle)).toEqual(after([1, 2]));
  });

  it('adopts checkpoint locations that were changed in the checkpoint dialog', () => {
    const race = raceOn([1, 2]);
    const changed = checkpoints.map((each) => ({ ...each, latitude: 50, longitude: at(7).lng }));
    const follow = steps.followCheckpoints(
      buildCourseCheckpointDrafts(race, checkpoints),
      buildCourseCheckpointDrafts(race, changed),
    );
    // The operator places `km` before the outside change arrives. That edit survives at 2, while
    // `line` and `spare` adopt 7.
    const { draft } = after([1, 2], steps.placeCheckpoint('km', at(2)), follow);
    expect(draft.checkpoints.map(({ location }) => location)).toEqual([7, 2, 7].map(at));
    // `km` still differs from the stored records, but it is located and used by the race, so it
    // belongs to the course save.
    expect(planCourseSave(draft, race, changed, new Date()).checkpointSaves).toEqual([]);
  });

  it('keeps edits that are made during a save marked as unsaved', () => {
    const sent = after([1, 2], click(3));
    expect(steps.markSaved(sent)(sent).dirty).toBe(false);
    // The click at 4 happens after `sent` was captured, so the save does not cover it and the
    // draft has to stay dirty.
    expect(steps.markSaved(sent)(click(4)(sent)).dirty).toBe(true);
  });

  it('lists each checkpoint once, even if the race passes it several times', () => {
    expect(after([]).draft.checkpoints.map(formatCheckpointTypeLabel)).toEqual([
      'START / FINISH',
      'INTERMEDIATE',
      'Checkpoint',
    ]);
  });

  it('distributes the handles evenly over a long route', () => {
    // With 201 points for 200 handles, exactly one is skipped. Step 99 gives 99.497, rounded to
    // 99, and step 100 gives 100.503, rounded to 101, so 100 is the missing index.
    expect(sampleHandleIndexes(201)).toEqual([...Array(201).keys()].filter((index) => index !== 100));
  });
});

describe('saving', () => {
  // Loads and plans against the same race, so the differences in the plan come from the steps
  // alone.
  const plan = (route: number[], ...done: steps.Step[]) =>
    planCourseSave(after(route, ...done).draft, raceOn(route), checkpoints, new Date());

  it('saves the located checkpoints of the race together with the course', () => {
    // Each step covers one way of saving: `spare` is outside the race, `km` is used and located,
    // and `line` loses its location.
    const { checkpointSaves, courseSave } = plan(
      [1, 2, 3],
      steps.placeCheckpoint('spare', at(7)),
      steps.placeCheckpoint('km', at(2.2)),
      steps.clearCheckpointLocation('line'),
    );
    expect(checkpointSaves).toMatchObject([
      { checkpoint_token: 'line', checkpoint: { latitude: null } },
      { checkpoint_token: 'spare', checkpoint: { latitude: 50, bounce_time: 5 } },
    ]);
    // `line:0` is the fallback id, made from the token and the position of its first pass. `km` at
    // 2.2 is nearest to the point at 2, which has index 1. The cleared `line` keeps a placement
    // but has no position.
    expect(courseSave).toMatchObject({
      checkpoint_placements: [
        { race_checkpoint_id: 'line:0', route_point_index: null },
        { route_point_index: 1 },
      ],
      checkpoint_positions: [{ checkpoint_token: 'km' }],
    });
  });

  it('saves the removal of a route', () => {
    expect(plan([1, 2], steps.clearRoute)).toMatchObject({
      isEmpty: false,
      courseSave: { course: { geometry: null, distance_meters: 0 } },
    });
    // One point is not yet a route and no checkpoint has changed, so there is nothing to save.
    expect(plan([], click(1)).isEmpty).toBe(true);
  });

  it('warns if the race cannot be tracked live', () => {
    // The route returns to its first point, so start and finish can share the checkpoint at 1.
    const loop = [1, 2, 3, 1];
    const problems = (...done: steps.Step[]) =>
      liveTrackingProblems(after(loop, ...done).draft, raceOn(loop), (key) => key);
    // `km` has no location at first, which causes the one message. Placing it on the route at 3
    // removes it.
    expect(problems()).toEqual([expect.stringContaining('intermediate')]);
    expect(problems(steps.placeCheckpoint('km', at(3)))).toEqual([]);
  });
});
