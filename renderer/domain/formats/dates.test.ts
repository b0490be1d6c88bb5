import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import {
  combineDateAndTime,
  ddmmyyyyToIsoDate,
  formatDateValue,
  isValidDdmmyyyy,
  isValidTimeOfDay,
  parseToLocalIso,
  toLocalIsoString,
} from './dates';
import { parseTolerantDate } from './parseTolerantDate';
import { stripTimeZone } from './stripTimeZone';

describe.each(['UTC', 'Europe/Madrid', 'America/Sao_Paulo'])('in the time zone %s', (zone) => {
  const machineZone = process.env.TZ;
  beforeAll(() => {
    process.env.TZ = zone;
  });
  afterAll(() => {
    process.env.TZ = machineZone ?? 'UTC';
  });

  it.each([
    ['2024-05-01T10:00:00.000Z', 'local 10:00'],
    ['2024-05-01T10:00:00+02:00', 'local 10:00'],
    ['2024-05-01;10:00:00', 'local 10:00'],
    ['20240501T1000', 'local 10:00'],
    ['2024-05-01', 'UTC midnight'],
    [new Date('2024-05-01T00:00:00Z').getTime(), 'UTC midnight'],
    ['soon', null],
    ['', null],
    [null, null],
    [8.7e15, null],
    [new Date(NaN), null],
  ])('converts the timestamp %j to an instant', (value, expected) => {
    const instants = {
      'local 10:00': new Date(2024, 4, 1, 10),
      'UTC midnight': new Date('2024-05-01T00:00:00Z'),
    };
    expect(parseTolerantDate(value)).toEqual(expected && instants[expected as keyof typeof instants]);
  });

  it('formats dates and times as written, without converting the time zone', () => {
    expect(formatDateValue('1990-05-01', 'DD.MM.YYYY')).toBe('01.05.1990');
    expect(formatDateValue('2024-05-01T18:05:09Z', 'H:mm:ss')).toBe('18:05:09');
    expect(formatDateValue('2024-05-01T08:05:09+05:00', 'H:mm')).toBe('8:05');
    expect(formatDateValue(new Date(2024, 4, 1, 7, 30), 'DD.MM.YYYY H:mm')).toBe('01.05.2024 7:30');
    expect(formatDateValue(undefined, 'H:mm')).toBeNull();
    expect(formatDateValue('soon', 'H:mm')).toBeNull();
  });

  it('formats dates as local time without a time zone', () => {
    expect(toLocalIsoString(new Date(2024, 4, 1, 7, 30))).toBe('2024-05-01T07:30:00.000');
    expect(parseToLocalIso('2024-05-01T10:00:00+02:00')).toBe('2024-05-01T10:00:00.000');
    expect(parseToLocalIso('soon')).toBe('');
    expect(combineDateAndTime('01.05.2024', '07:30:00')).toBe('2024-05-01T07:30:00.000');
    expect(combineDateAndTime('01.05.2024', '07:30')).toBe('');
    expect(combineDateAndTime('01.05', '07:30:00')).toBe('');
  });
});

it.each([
  ['2024-05-01T10:00:00.000Z', '2024-05-01T10:00:00.000'],
  [' 2024-05-01T10:00:00+02:00 ', '2024-05-01T10:00:00'],
  ['2024-05-01T10:00:00-0300', '2024-05-01T10:00:00-0300'],
  ['2024-05-01T10:00:00z', '2024-05-01T10:00:00z'],
  ['not a date', 'not a date'],
  [0, ''],
  [null, ''],
  [new Date(NaN), ''],
  [{}, ''],
])('removes the time zone suffix from %j', (value, expected) => {
  expect(stripTimeZone(value)).toBe(expected);
});

it.each([
  ['01.05.2024', '2024-05-01', true],
  ['29.02.2024', '2024-02-29', true],
  ['01.01.0099', '0099-01-01', false],
  ['29.02.2023', null, false],
  ['31.02.2024', null, false],
  ['00.05.2024', null, false],
  ['1.5.2024', null, false],
  [' 01.05.2024', null, false],
  ['', null, false],
  [undefined, null, false],
])('validates the typed date %j', (text, isoDate, isValid) => {
  expect(ddmmyyyyToIsoDate(text)).toBe(isoDate);
  expect(isValidDdmmyyyy(text)).toBe(isValid);
});

it.each([
  ['23:59:59', true],
  ['24:00:00', false],
  ['7:05:00', false],
  ['07:05', false],
  ['07:05:00 ', false],
])('validates the typed time %j', (text, isValid) => {
  expect(isValidTimeOfDay(text)).toBe(isValid);
});
