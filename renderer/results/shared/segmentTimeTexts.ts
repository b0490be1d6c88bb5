import { formatRaceTime } from '../../domain/formats/formatRaceTime';

export function formatSegmentTime(millis: unknown, timekeeping: string | null | undefined): string {
  return Number(millis) > 0 ? formatRaceTime(timekeeping, millis) : '';
}
