import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';

/** At the venue, as "YYYY-MM-DDTHH:mm:ss.SSS". */
export function wallClockNow(): string {
  return formatWallClock(wallClockMillis(new Date()) ?? 0);
}
