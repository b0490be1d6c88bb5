/*
 * Checks race time arithmetic on a single day with the gun at 09:00. Most expectations are
 * milliseconds that can be worked out by hand from the clock times, the pauses and the
 * corrections. The clock's methods differ in which corrections they include, so the same offset or
 * penalty is expected in some results and absent from others. Start times are compared as local
 * dates.
 */
import { describe, expect, it } from 'vitest';
import { wallClockMillis } from '../formats/wallClock';
import {
  buildIndividualStartUTC_V2,
  createTimeTrialClock,
  effectiveStartUTC_V2,
  getGroupOffsetMillisForInterval,
} from './raceTimeCalculation';

const at = (time: string) => wallClockMillis(`2024-05-01T${time}`);
const race = { start_timestamp: '2024-05-01T09:00:00.000' };
const individualRace = { ...race, start_mode: 'INDIVIDUAL' };
/**
 * A null end passes through `&&` unchanged and so describes a running pause.
 */
const pause = (start: string, end: string | null) => ({
  start_ts: `2024-05-01T${start}`,
  end_ts: end && `2024-05-01T${end}`,
});

describe('race time at 10:00 if the gun was at 09:00', () => {
  // Each base value is the hour from 09:00 to 10:00, 3,600,000 ms. The individual start "9:5" is
  // read as 09:05, which leaves 55 minutes, and the 120-second offset is dropped. The overlapping
  // pauses merge into 09:30 to 09:45, so 15 minutes are subtracted once and 2,700,000 remain.
  it.each([
    ['no corrections', { race }, 3_600_000],
    ['a group that started 2 minutes earlier', { race, groupOffsetSec: 120 }, 3_720_000],
    ['a group that started 2 minutes later', { race, groupOffsetSec: -120 }, 3_480_000],
    ['a penalty', { race, participant: { penalty_or_reward_time_seconds: 30 } }, 3_630_000],
    ['a bonus', { race, participant: { penalty_or_reward_time_seconds: -10 } }, 3_590_000],
    [
      'an individual start time, which excludes the group offset',
      { race: individualRace, participant: { individual_start_time: '9:5' }, groupOffsetSec: 120 },
      3_300_000,
    ],
    [
      'individual starts, but no start time for the participant',
      { race: individualRace, groupOffsetSec: 120 },
      3_720_000,
    ],
    [
      'an individual start time that is ignored after a gun start',
      { race, participant: { individual_start_time: '09:05:00' }, groupOffsetSec: 120 },
      3_720_000,
    ],
    ['no start time', { race: {} }, null],
    ['a pause', { race: { ...race, pauses: [pause('09:30:00', '09:40:00')] } }, 3_000_000],
    ['a pause that is still running', { race: { ...race, pauses: [pause('09:50:00', null)] } }, 3_000_000],
    [
      'overlapping pauses in any order',
      { race: { ...race, pauses: [pause('09:35:00', '09:45:00'), pause('09:30:00', '09:40:00')] } },
      2_700_000,
    ],
    [
      'a pause that began before the start',
      { race: { ...race, pauses: [pause('08:00:00', '09:10:00')] } },
      3_000_000,
    ],
    [
      'pauses that ended before the start or have invalid times',
      {
        race: {
          ...race,
          pauses: [pause('08:00:00', '08:50:00'), pause('later', null), pause('09:10:00', 'x')],
        },
      },
      3_600_000,
    ],
  ])('is calculated with %s', (_case, entry, expected) => {
    expect(createTimeTrialClock(entry).elapsedAt(at('10:00:00'))).toBe(expected);
  });
});

it('subtracts only the elapsed part of a running pause', () => {
  const clock = createTimeTrialClock({ race: { ...race, pauses: [pause('09:30:00', '09:40:00')] } });
  expect(clock.activeAt(at('09:20:00'))).toBe(1_200_000);
  // Five of the ten pause minutes have passed at 09:35, so 35 minutes shrink to 30.
  expect(clock.activeAt(at('09:35:00'))).toBe(1_800_000);
  expect(clock.activeAt(null)).toBeNull();
});

it('includes penalties in the time that is compared with the cutoff', () => {
  const participant = { penalty_or_reward_time_seconds: 30 };
  const clock = createTimeTrialClock({ race, participant, groupOffsetSec: 120 });
  // 3,600,000 plus the 30-second penalty and the 2-second checkpoint correction. The group offset
  // of 120 seconds is left out.
  expect(clock.cutoffAt(at('10:00:00'), { time_correction_seconds: 2 })).toBe(3_632_000);
});

it('subtracts pauses from lap times', () => {
  const clock = createTimeTrialClock({
    race: { ...race, pauses: [pause('09:30:00', '09:40:00')] },
    groupOffsetSec: 120,
  });
  const from = at('09:20:00');
  const to = at('09:50:00');
  // Half an hour minus the ten-minute pause. The group offset is not added without `fromGun`.
  expect(clock.durationBetween(from, to)).toBe(1_200_000);
  // A correction at the first checkpoint moves the beginning 5 seconds later and shortens the
  // interval.
  expect(clock.durationBetween(from, to, { time_correction_seconds: 5 }, null)).toBe(1_195_000);
  // From the gun, the offset adds 120,000 to the 1,200,000.
  expect(clock.durationBetween(from, to, null, null, { fromGun: true })).toBe(1_320_000);
  expect(clock.durationBetween(to, from)).toBeNull();
  expect(clock.durationBetween(from, null)).toBeNull();
});

it('applies the group offset only to intervals that begin at the start', () => {
  const created = { status: 'SYNTHETIC_START_CREATED' };
  expect(getGroupOffsetMillisForInterval({ groupOffsetSec: 60, fromGun: true })).toBe(60_000);
  expect(
    getGroupOffsetMillisForInterval({ groupOffsetSec: 60, fromGun: true, individualStartTime: '09:05' }),
  ).toBe(0);
  // A created start passing stands for the gun, so the offset applies even without `fromGun`. A
  // `VALID` passing is a real reading and gets none.
  expect(getGroupOffsetMillisForInterval({ groupOffsetSec: 60, fromPassing: created })).toBe(60_000);
  expect(getGroupOffsetMillisForInterval({ groupOffsetSec: 60, fromPassing: { status: 'VALID' } })).toBe(0);
  expect(getGroupOffsetMillisForInterval({ groupOffsetSec: NaN, fromGun: true })).toBe(0);
});

it('calculates the start time of a participant', () => {
  const participant = { individual_start_time: '24:00:00' };
  // 24:00:00 rolls over to midnight of the next day. Months count from 0 in `Date`, so 4 is May.
  expect(effectiveStartUTC_V2({ race: individualRace, participant })).toEqual(new Date(2024, 4, 2));
  expect(effectiveStartUTC_V2({ race, participant })).toEqual(new Date(2024, 4, 1, 9));
  expect(effectiveStartUTC_V2({ race: {}, participant })).toBeNull();
  // 00:05 is more than 12 hours before the 23:30 gun, so the start moves to the next day.
  const night = { ...individualRace, start_timestamp: '2024-05-01T23:30:00' };
  const afterMidnight = { individual_start_time: '00:05:00' };
  expect(effectiveStartUTC_V2({ race: night, participant: afterMidnight })).toEqual(
    new Date(2024, 4, 2, 0, 5),
  );
  // Without a time argument the result is midnight, and the time in the date string is discarded,
  // milliseconds included.
  expect(buildIndividualStartUTC_V2('2024-05-01T09:00:00.500')).toEqual(new Date(2024, 4, 1));
  expect(buildIndividualStartUTC_V2('soon', '09:00')).toBeNull();
});
