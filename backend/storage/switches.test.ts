import { expect, test } from 'vitest';
import { isClosedTo } from './switches';

const OPENED = { at: '2025-06-01T09:00:00.000', is_open: true };
const OPENED_AHEAD = { ...OPENED, at: '2025-06-02T09:00:00.000' };
const CLOSED = { at: '2025-06-01T12:00:00.000', is_open: false };

test.each([
  ['the race is open now', { process_passings: true, switches: [CLOSED, OPENED] }, '08:00', false],
  ['the race was never opened', { process_passings: false }, '10:00', true],
  ['the reading is from before the race was opened', { switches: [OPENED, CLOSED] }, '08:59', true],
  ['the reading is from while the race was open', { switches: [OPENED, CLOSED] }, '09:00', false],
  ['the reading is from after the race was closed', { switches: [OPENED, CLOSED] }, '12:00', true],
  ['the race was open from the beginning', { switches: [CLOSED] }, '08:00', false],
  [
    'the clock was a day ahead when the race was opened',
    { switches: [OPENED_AHEAD, CLOSED] },
    '11:00',
    false,
  ],
  [
    'the race was opened again after the clock was set back',
    { switches: [CLOSED, OPENED, CLOSED] },
    '11:00',
    false,
  ],
])('refuses readings from times when the race was closed: %s', (_, gate, time, isClosed) => {
  expect(isClosedTo(gate, `2025-06-01T${time}:00.000`)).toBe(isClosed);
});
