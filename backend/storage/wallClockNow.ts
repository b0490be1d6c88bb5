import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';

/** What the clocks at the venue show now, "YYYY-MM-DDTHH:mm:ss.SSS". */
export function wallClockNow(): string {
  return formatWallClock(wallClockMillis(new Date()) ?? 0);
}
