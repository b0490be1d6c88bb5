import { expect, it } from 'vitest';
import { formatRaceTime } from './formatRaceTime';

it.each([
  [3_723_456, '1:02:03.456', '1:02:03.45', '1:02:03'],
  [3_599_999, '59:59.999', '59:59.99', '59:59'],
  [83_456, '1:23.456', '1:23.45', '1:23'],
  [60_000, '1:00.000', '1:00.00', '1:00'],
  [59_999, "59.999''", "59.99''", "59''"],
  [7_500, "07.500''", "07.50''", "07''"],
  [1_005, "01.005''", "01.00''", "01''"],
  [1, "00.001''", "00.00''", "00''"],
  [0, '--:--.000', '--:--.00', '--:--'],
  ['', '--:--.000', '--:--.00', '--:--'],
  [36_000_000, '10:00:00.000', '10:00:00.00', '10:00:00'],
  [360_000_000, '100:00:00.000', '100:00:00.00', '100:00:00'],
  ['83456', '1:23.456', '1:23.45', '1:23'],
  [-1, '--:--:--', '--:--:--', '--:--:--'],
  ['soon', '--:--:--', '--:--:--', '--:--:--'],
  [Infinity, '--:--:--', '--:--:--', '--:--:--'],
])('formats a race time of %s ms in each precision', (millis, milliseconds, hundredths, seconds) => {
  expect(formatRaceTime('MILLISECONDS', millis)).toBe(milliseconds);
  expect(formatRaceTime('TENTHS_OF_A_SECOND', millis)).toBe(hundredths);
  expect(formatRaceTime('SECONDS', millis)).toBe(seconds);
  expect(formatRaceTime(null, millis)).toBe(seconds);
});
