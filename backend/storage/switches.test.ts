import { expect, test } from 'vitest';
import { isClosedTo } from './switches';

const OPENED = { at: '2025-06-01T09:00:00.000', is_open: true };
const OPENED_AHEAD = { ...OPENED, at: '2025-06-02T09:00:00.000' };
const CLOSED = { at: '2025-06-01T12:00:00.000', is_open: false };

test.each([
  ['open now', { process_passings: true, switches: [CLOSED, OPENED] }, '08:00', false],
  ['never opened', { process_passings: false }, '10:00', true],
  ['a reading from before it was opened', { switches: [OPENED, CLOSED] }, '08:59', true],
  ['a reading from while it was open', { switches: [OPENED, CLOSED] }, '09:00', false],
  ['a reading from after it was closed', { switches: [OPENED, CLOSED] }, '12:00', true],
  ['open from the beginning', { switches: [CLOSED] }, '08:00', false],
  ['opened by a clock that was a day ahead', { switches: [OPENED_AHEAD, CLOSED] }, '11:00', false],
  ['opened again after the clock was set back', { switches: [CLOSED, OPENED, CLOSED] }, '11:00', false],
])('decides whether a gate refuses a reading: %s', (_, gate, time, isClosed) => {
  expect(isClosedTo(gate, `2025-06-01T${time}:00.000`)).toBe(isClosed);
});
