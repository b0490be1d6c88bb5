/*
 * Feeds a reader clock one or more differences in seconds and checks the resulting error text.
 * Fake timers hold the current time still, so each difference is exact.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { ReaderClock } from './readerClock';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// For lines that arrive late, -63.5 after -60 is a change of -3.5 seconds, within the tolerance of
// 5, so one minute remains.
test.each([
  ['a small difference is ignored', [4.9], null],
  ['a clock that is ahead', [180.2], '00:03:00 ahead of'],
  ['a clock that is hours behind', [-93_784], '26:03:04 behind'],
  ['lines that arrive late', [-60, -63.5], '00:01:00 behind'],
  ['a line that arrives faster than the lines before it', [-63.5, -60], '00:01:00 behind'],
  ['a clock that was set', [180, -20], '00:00:20 behind'],
  ['a clock that was corrected', [180, 0.3], null],
])("reports the error of the reader's clock: %s", (_name, seconds, error) => {
  const clock = new ReaderClock();
  for (const ahead of seconds) clock.compare(formatWallClock(wallClockMillis(Date.now() + ahead * 1000)!));
  expect(clock.error).toBe(error);
});
