/*
 * Checks the timer text and the selection of arrivals. Instants are counted in minutes from a
 * fixed start and passed in, so the results do not depend on the real clock.
 */
import { expect, test } from 'vitest';
import { boardPage, formatScreenRaceTimer } from './cloudBoardModel';

const START = Date.parse('2026-05-01T09:00:00+02:00');
const minute = (count: number) => START + count * 60_000;
const HOUR_RACE = { timing_format: 'time_trial', duration_limit_ms: 3_600_000 };

// Both pause cases subtract five minutes from 15: the open pause runs from minute 10 until now,
// the ended one from minute 1 to 6. The start `x` is not a date, so that pause subtracts nothing.
test.each([
  ['a race that started an hour ago', {}, 60, '01:00:00'],
  ['a closed race', { process_passings: false }, 60, 'CLOSED'],
  ['a race without a start', { start_timestamp: null }, 60, '--:--:--'],
  ['the remaining time', HOUR_RACE, 45, '00:15:00'],
  ['the last ten minutes', HOUR_RACE, 51, '-00:09:00'],
  ['a race past its time limit', HOUR_RACE, 61, '01:01:00'],
  ['an open pause', { pauses: [{ start_ts: minute(10) }] }, 15, '00:10:00'],
  [
    'an ended pause',
    { pauses: [{ start_ts: minute(1), end_ts: minute(6) }, { start_ts: 'x' }] },
    15,
    '00:10:00',
  ],
])('formats the race timer: %s', (_name, race, minutes, text) => {
  const running = { process_passings: true, start_timestamp: START, ...race };
  expect(formatScreenRaceTimer(running, minute(minutes))).toBe(text);
});

const arrivals = Array.from({ length: 20 }, (_, index) => ({ participantToken: `P${index}` }));
const races = [{ arrivals, winner: arrivals[0] }];

test.each([
  [{ visible_rows: 0 }, 8, 'P0'],
  [{ visible_rows: 10.6 }, 11, 'P0'],
  [{ pin_winner: true }, 8, 'P1'],
  [{ pin_winner: true, visible_rows: 1 }, 1, 'P1'],
])('lists the configured number of arrivals, not counting a pinned winner: %o', (screen, count, first) => {
  // There is no race at index 3, so the first race is used. A pinned winner uses one of nine
  // default rows, which leaves eight arrivals, and even a single row leaves one.
  const shown = boardPage(screen, { races }, 3).arrivals;
  expect([shown.length, shown[0]?.participantToken]).toEqual([count, first]);
});
