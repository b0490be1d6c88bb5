import { formatRaceTime } from '../../domain/formats/formatRaceTime';

/** Formats a segment or lap time for an export. Returns an empty text where the screen shows dashes. */
export function formatSegmentTime(millis: unknown, timekeeping: string | null | undefined): string {
  return Number(millis) > 0 ? formatRaceTime(timekeeping, millis) : '';
}
