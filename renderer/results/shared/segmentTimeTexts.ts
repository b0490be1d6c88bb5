import { formatRaceTime } from '../../domain/formats/formatRaceTime';

/** A time over a segment or a lap in a file; empty where the screen shows dashes. */
export function formatSegmentTime(millis: unknown, timekeeping: string | null | undefined): string {
  return Number(millis) > 0 ? formatRaceTime(timekeeping, millis) : '';
}
