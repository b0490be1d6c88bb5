import { HOUR, MINUTE } from './calendar';

export const TIMEKEEPING = Object.freeze({
  MILLISECONDS: 'MILLISECONDS',
  TENTHS_OF_A_SECOND: 'TENTHS_OF_A_SECOND',
  SECONDS: 'SECONDS',
} as const);

/**
 * Formats a duration with the event's precision, for example 1:02:03.45. Durations under a minute look like 07.50''.
 * Further digits are cut off, not rounded.
 */
export function formatRaceTime(timekeeping: string | null | undefined, millis: unknown): string {
  const duration = Number(millis);
  if (!Number.isFinite(duration) || duration < 0) return '--:--:--';

  const fraction = formatFraction(timekeeping, duration % 1000);
  if (duration === 0) return `--:--${fraction}`;

  const hours = Math.floor(duration / HOUR);
  const minutes = Math.floor(duration / MINUTE) % 60;
  const seconds = padded(Math.floor(duration / 1000) % 60, 2);
  if (hours > 0) return `${hours}:${padded(minutes, 2)}:${seconds}${fraction}`;
  return minutes > 0 ? `${minutes}:${seconds}${fraction}` : `${seconds}${fraction}''`;
}

function formatFraction(timekeeping: string | null | undefined, millis: number): string {
  if (timekeeping === TIMEKEEPING.MILLISECONDS) return `.${padded(Math.floor(millis), 3)}`;
  if (timekeeping === TIMEKEEPING.TENTHS_OF_A_SECOND) return `.${padded(Math.floor(millis / 10), 2)}`;
  return '';
}

function padded(value: number, digits: number): string {
  return String(value).padStart(digits, '0');
}
