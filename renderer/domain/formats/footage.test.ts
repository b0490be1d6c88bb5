import { expect, it } from 'vitest';
import {
  formatFootageTimestamp,
  formatRecordingDuration,
  formatUtcDateTime,
  parseFootageTimestamp,
} from './footage';

it('formats recording times and durations', () => {
  expect([999.2, 1e17, Infinity, undefined].map(formatFootageTimestamp)).toEqual([
    '1970-01-01T00:00:01',
    '',
    '',
    '',
  ]);
  // Browsers report video times slightly too low, for example 17.619999 instead of 17.62 seconds.
  expect([999.999, '2026-05-01T12:00:00.900+02:00', 'soon', null].map(formatUtcDateTime)).toEqual([
    '1970-01-01 00:00:01',
    '2026-05-01 10:00:00',
    '—',
    '—',
  ]);
  expect([0, 3599.9, 3725, -1, null].map(formatRecordingDuration)).toEqual([
    '0m 0s',
    '59m 59s',
    '1h 2m',
    '—',
    '—',
  ]);
});

it.each([
  ['1970-01-01T00:00:01', 1000],
  ['1970', NaN],
  ['1970-01-01', NaN],
  ['1970-02-31T00:00:00', NaN],
])('parses the timestamp %s as %d ms', (text, millis) => expect(parseFootageTimestamp(text)).toBe(millis));
