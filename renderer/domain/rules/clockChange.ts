import { DAY, MINUTE } from '../formats/calendar';
import { instantOfWallClock, wallClockMillis } from '../formats/wallClock';
import type { Race } from '../generated/records';

/** A race that started longer ago than this is over, even if nobody has closed it. */
const MAX_RACE_DURATION = 10 * DAY;

/**
 * Returns the moment at which this computer's clock changes during an open race, for example at the end of summer time.
 * Checks the time from the gun until 24 hours from now. Passings store the time that the clock displays, so race times
 * that span a clock change are wrong.
 */
export function clockChangeDuring(
  { process_passings, start_timestamp }: Pick<Race, 'process_passings' | 'start_timestamp'>,
  now: number,
): Date | null {
  if (!process_passings) return null;
  const gun = wallClockMillis(start_timestamp);
  const start = gun === null ? now : instantOfWallClock(gun).getTime();
  const from = start < now && now - start < MAX_RACE_DURATION ? start : now;
  return clockChangeBetween(from, now + DAY);
}

function clockChangeBetween(from: number, to: number): Date | null {
  const offsetAt = (instant: number) => new Date(instant).getTimezoneOffset();
  const offset = offsetAt(from);
  if (offsetAt(to) === offset) return null;
  let [before, after] = [from, to];
  while (after - before > MINUTE) {
    const middle = Math.floor((before + after) / 2);
    if (offsetAt(middle) === offset) before = middle;
    else after = middle;
  }
  return new Date(Math.floor(after / MINUTE) * MINUTE);
}
