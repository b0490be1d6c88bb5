import { formatRaceTime } from '../../domain/formats/formatRaceTime';

/** Formats a segment or lap time. Returns an empty string if the time is invalid. */
export function formatSegmentTime(millis: unknown, timekeeping: string | null | undefined): string {
  return Number(millis) > 0 ? formatRaceTime(timekeeping, millis) : '';
}
