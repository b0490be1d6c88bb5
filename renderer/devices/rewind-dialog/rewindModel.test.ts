/*
 * Covers the path from the typed fields to the device command and the cloud window, and the
 * marking of invalid fields.
 */
import { expect, test } from 'vitest';
import { cloudRewindWindow, rewindCommand, rewindProblems, rewindWindowOf } from './rewindModel';

const form = { dateI: '01.05.2024', timeI: '08:00:00', dateE: '02.05.2024', timeE: '08:00:00' };

test('accepts periods of up to one day', () => {
  const window = rewindWindowOf(form)!;
  expect(rewindCommand(window)).toBe('REWIND;2024-05-01T08:00:00;2024-05-02T08:00:00');
  expect(cloudRewindWindow(window).end_timestamp).toBe('2024-05-02T08:00:00.000Z');
  // The form spans exactly 24 hours, which is still accepted. One second more is rejected.
  expect(rewindWindowOf({ ...form, timeE: '08:00:01' })).toBeNull();
});

test('marks each invalid field', () => {
  // February has no 31st, and the hour 24 is out of range.
  const problems = rewindProblems({ ...form, dateI: '31.02.2024', timeE: '24:00:00' });
  expect(Object.values(problems).map(Boolean)).toEqual([true, false, false, true]);
});
