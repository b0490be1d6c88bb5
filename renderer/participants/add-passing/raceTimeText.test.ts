import { expect, it } from 'vitest';
import {
  formatRaceTimeInput,
  maskRaceTimeInput,
  parseRaceTimeInput,
  raceTimeInputPattern,
} from './raceTimeText';

it.each<[string, string | null, number | null]>([
  ['01:02:03.5', 'MILLISECONDS', 3_723_500],
  ['01:02:03.5', 'TENTHS_OF_A_SECOND', 3_723_500],
  ['00:00:01.05', 'TENTHS_OF_A_SECOND', 1050],
  ['00:00:01.123', 'TENTHS_OF_A_SECOND', null],
  [' 01:02:03 ', 'SECONDS', 3_723_000],
  ['01:02:03.5', 'SECONDS', null],
  ['1:02:03', null, null],
  ['100:00:00', null, null],
  ['99:99:99', null, null],
  ['', null, null],
])('parses the race time "%s" (timekeeping: %s) as %s ms', (text, timekeeping, millis) =>
  expect(parseRaceTimeInput(text, timekeeping)).toBe(millis),
);

it.each<[number, string | null, string]>([
  [1239, 'TENTHS_OF_A_SECOND', '00:00:01.23'],
  [3_723_005, 'MILLISECONDS', '01:02:03.005'],
  [360_300_000, 'SECONDS', '99:05:00'],
  [-1, 'SECONDS', ''],
  [NaN, 'SECONDS', ''],
])('formats a race time of %s ms (timekeeping: %s) as "%s"', (millis, timekeeping, text) =>
  expect(formatRaceTimeInput(millis, timekeeping)).toBe(text),
);

it.each([
  ['0102035', 'MILLISECONDS', '01:02:03.5'],
  ['123', 'MILLISECONDS', '12:3'],
  ['01:02:03.', 'MILLISECONDS', '01:02:03.'],
  ['1.5', 'MILLISECONDS', '1.5'],
  ['01:02:03.45', 'SECONDS', '01:02:03'],
  ['01020345678', 'TENTHS_OF_A_SECOND', '01:02:03.45'],
  ['99:99:99', 'SECONDS', '99:99:99'],
  ['12:', 'SECONDS', '12'],
])('inserts separators into the typed race time "%s" (timekeeping: %s): "%s"', (typed, timekeeping, shown) =>
  expect(maskRaceTimeInput(typed, timekeeping)).toBe(shown),
);

it('returns the input pattern for each timekeeping precision', () => {
  expect(['MILLISECONDS', 'TENTHS_OF_A_SECOND', 'SECONDS'].map(raceTimeInputPattern)).toEqual([
    'HH:MM:SS.SSS',
    'HH:MM:SS.SS',
    'HH:MM:SS',
  ]);
});
