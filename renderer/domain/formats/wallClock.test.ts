/*
 * Checks how written timestamps, instants and epoch numbers become wall-clock milliseconds, and
 * how these become text and instants again. The tests compare formatted text rather than raw
 * numbers, through a helper that leaves null as null. One test switches the process to several
 * time zones, so the zone is put back after each test.
 */
import { afterEach, describe, expect, it } from 'vitest';
import { atTimeOfDay, formatWallClock, instantOfWallClock, wallClockMillis } from './wallClock';

const machineZone = process.env.TZ;
afterEach(() => {
  // Assigning undefined to an entry of `process.env` would store the text "undefined", so an unset
  // zone becomes UTC.
  process.env.TZ = machineZone ?? 'UTC';
});

const textOf = (value: unknown) => {
  const millis = wallClockMillis(value);
  return millis === null ? null : formatWallClock(millis);
};

describe('wallClockMillis', () => {
  it.each([
    ['2024-05-01T10:00:00', '2024-05-01T10:00:00.000'],
    ['2024-05-01T10:00:00.070', '2024-05-01T10:00:00.070'],
    ['2024-05-01T10:00:00.000Z', '2024-05-01T10:00:00.000'],
    ['2024-05-01T10:00:00+02:00', '2024-05-01T10:00:00.000'],
    ['2024-05-01T10:00:00.123456', '2024-05-01T10:00:00.123'],
    [' 2024-05-01 10:00 ', '2024-05-01T10:00:00.000'],
    ['2024/05/01 10:00:05', '2024-05-01T10:00:05.000'],
    ['20240501T100000,57', '2024-05-01T10:00:00.570'],
    ['2024-05-01T10', '2024-05-01T10:00:00.000'],
    ['2024-W18-3T10:00', '2024-05-01T10:00:00.000'],
    ['2020W537', '2021-01-03T00:00:00.000'],
    ['2024-122', '2024-05-01T00:00:00.000'],
    ['2024-02-29T24:00:00', '2024-03-01T00:00:00.000'],
  ])('parses the timestamp %j', (text, expected) => {
    expect(textOf(text)).toBe(expected);
  });

  // Well-formed dates that do not exist are rejected too: 2023 has 52 ISO weeks and 365 days, so
  // week 53 and day 366 give null.
  it.each([
    '',
    'yesterday',
    '2024',
    '2023-02-29T10:00:00',
    '2024-13-01T10:00:00',
    '2024-05-01T24:00:01',
    '2024-05-01T10:60:00',
    '2024-05-01T1x:00:00',
    '2024-05-01T10:00:00.1x3',
    '2023-W53-1',
    '2023-366',
    '2024-05-01T10:00 11:00',
    null,
    undefined,
    NaN,
    new Date(NaN),
    {},
  ])('returns null for %j', (value) => {
    expect(wallClockMillis(value)).toBeNull();
  });

  it('counts 24 hours in every day, even when clocks change', () => {
    for (const zone of ['UTC', 'Europe/Madrid', 'America/Sao_Paulo', 'Pacific/Apia']) {
      process.env.TZ = zone;
      // In Madrid, clocks jump from 02:00 to 03:00 on this day. Only one hour really passes
      // between the two times, but their wall-clock difference must stay two hours.
      const beforeClockChange = wallClockMillis('2024-03-31T01:30:00')!;
      const afterClockChange = wallClockMillis('2024-03-31T03:30:00')!;
      expect(afterClockChange - beforeClockChange).toBe(2 * 3_600_000);
      // Months count from 0 in this constructor, so 6 is July. The date is built after the zone is
      // set, so its local fields belong to that zone.
      expect(textOf(new Date(2024, 6, 1, 10, 5))).toBe('2024-07-01T10:05:00.000');
      expect(textOf(new Date(2024, 6, 1, 10, 5).getTime())).toBe('2024-07-01T10:05:00.000');
      expect(instantOfWallClock(wallClockMillis('2024-07-01T10:05:00')!)).toEqual(
        new Date(2024, 6, 1, 10, 5),
      );
    }
  });
});

it.each([
  ['09:30:15', '2024-05-01T09:30:15.000'],
  ['9:5', '2024-05-01T09:05:00.000'],
  ['24:00:00', '2024-05-02T00:00:00.000'],
  ['x:10', '2024-05-01T00:10:00.000'],
])('combines a day with the time of day %s', (time, expected) => {
  // The day's own time, 18:20:30.400, must vanish completely, including its milliseconds.
  expect(formatWallClock(atTimeOfDay(wallClockMillis('2024-05-01T18:20:30.400')!, time))).toBe(expected);
});
