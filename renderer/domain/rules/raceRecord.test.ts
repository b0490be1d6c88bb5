/*
 * Checks the helpers that turn race records into backend input, state texts and start checks. The
 * cases are tables of input and expected result, and they concentrate on absent, empty and
 * unreadable values. The clock is passed in as a fixed `now` where a result depends on it.
 */
import { describe, expect, it } from 'vitest';
import {
  isRaceStarted,
  raceStateText,
  startCheckpointReusedOnOtherLap,
  toRaceCheckpointInput,
} from './raceRecord';

describe('toRaceCheckpointInput', () => {
  const entry = {
    race_checkpoint_id: 'R1',
    checkpoint_token: 'C1',
    lap_id: 1,
    checkpoint_type: 'INTERMEDIATE',
  };
  const nowhere = {
    route_point_index: null,
    course_distance_meters: null,
    snapped_latitude: null,
    snapped_longitude: null,
    placed_at: null,
  };

  // A placement with nothing but nulls is sent as null, while a distance of 0 is a real value and
  // keeps the placement.
  it.each([
    { placement: undefined, sent: null },
    { placement: nowhere, sent: null },
    {
      placement: { __typename: 'RaceCheckpointPlacement', course_distance_meters: 0 },
      sent: { ...nowhere, course_distance_meters: 0 },
    },
  ])('sends the placement $placement as $sent', ({ placement, sent }) => {
    const edited = { ...entry, id: 0.5, name: 'Bridge', __typename: 'RaceCheckpoint', placement };
    // `toEqual` tells null from a missing key, so the fields absent from the placement must be
    // filled with null.
    expect(toRaceCheckpointInput(edited)).toEqual({ ...entry, placement: sent });
  });
});

// Token A on laps 1 and 2 is no reuse, because neither entry is on the start lap. A on laps 0 and
// 2 is.
it.each([
  { laps: undefined, reused: false },
  { laps: [], reused: false },
  {
    laps: [
      ['A', 1],
      ['A', 2],
    ],
    reused: false,
  },
  {
    laps: [
      ['A', 0],
      ['B', 9999],
    ],
    reused: false,
  },
  {
    laps: [
      ['A', 0],
      ['B', 1],
      ['A', 2],
    ],
    reused: true,
  },
] as { laps?: [string, number][]; reused: boolean }[])(
  'detects whether the start checkpoint is used again on a later lap ($laps): $reused',
  ({ laps, reused }) => {
    const entries = laps?.map(([checkpoint_token, lap_id]) => ({ checkpoint_token, lap_id }));
    expect(startCheckpointReusedOnOtherLap(entries)).toBe(reused);
  },
);

describe('race state', () => {
  const now = new Date('2026-05-01T09:30:00').getTime();

  // A start equal to `now` counts as started.
  it.each([
    [null, null],
    ['soon', null],
    ['2026-05-01T09:30:00.000', true],
    ['2026-05-01T09:30:01.000Z', false],
  ])('reports whether a race with the start time %s has started: %s', (start, started) => {
    expect(isRaceStarted(start, now)).toBe(started);
  });

  // A start in the future still reads as open, since the text does not depend on the current time.
  it.each([
    [false, '2026-05-01T09:30:00', 'Race is closed'],
    [true, null, 'Race start time is not set'],
    [true, 'soon', 'Race start time is not set'],
    [true, '2036-05-01T09:30:00', 'Race is open and processing passings'],
  ])(
    'describes the state of a race (open: %s, start time: %s) as "%s"',
    (process_passings, start_timestamp, text) => {
      expect(raceStateText({ process_passings, start_timestamp })).toBe(text);
    },
  );
});
