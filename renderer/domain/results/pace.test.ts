import { expect, it } from 'vitest';
import { formatPaceForRaceType, formatPaceMinutes, formatSegmentPace } from './pace';

it.each([
  [59_994, '0:59'],
  [59_995, '1:00'],
  [299_994, '4:59'],
  [3_599_995, '60:00'],
  [0, null],
  [NaN, null],
])('formats a pace of %s ms per unit as %s', (millis, text) => {
  expect(formatPaceMinutes(millis)).toBe(text);
});

it.each([
  ['RUNNING', 10, 'KILOMETERS', 3_000_000, '5:00 min/Km'],
  ['SWIMMING', 1500, 'METERS', 1_200_000, '1:20 min/100m'],
  ['CYCLING', 40_000, 'METERS', 3_600_000, '40 Km/h'],
  ['WHEELCHAIR', 1000, 'METERS', 108_000, '33.33 Km/h'],
  ['NONE', 1000, 'METERS', 108_000, null],
  ['RUNNING', 0, 'METERS', 108_000, null],
  ['RUNNING', 1000, 'METERS', null, null],
])(
  'formats the pace in the unit of the discipline: %s, %s %s in %s ms: %s',
  (discipline, distance, units, millis, pace) => {
    expect(formatSegmentPace({ discipline, distance, units }, millis)).toBe(pace);
  },
);

it('chooses the pace unit for the race type', () => {
  expect(formatPaceForRaceType('run', 1000, 240_000)).toBe('4:00 min/Km');
  expect(formatPaceForRaceType('CHESS', 1000, 240_000)).toBeNull();
});
