import { formatRaceTime } from '../../domain/formats/formatRaceTime';

/**
 * Formats a segment or lap time for exports. Returns an empty string for invalid times, which the screen shows as
 * dashes.
 */
export function formatSegmentTime(millis: unknown, timekeeping: string | null | undefined): string {
  return Number(millis) > 0 ? formatRaceTime(timekeeping, millis) : '';
}
