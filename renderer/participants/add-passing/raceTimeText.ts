/** Race times are typed as HH:MM:SS, followed by a fraction of a second if the race's timekeeping allows it. */

type Timekeeping = string | null | undefined;

export function timekeepingFractionDigits(timekeeping: Timekeeping): 0 | 2 | 3 {
  if (timekeeping === 'MILLISECONDS') return 3;
  return timekeeping === 'TENTHS_OF_A_SECOND' ? 2 : 0;
}

export function raceTimeInputPattern(timekeeping: Timekeeping): string {
  const digits = timekeepingFractionDigits(timekeeping);
  return digits > 0 ? `HH:MM:SS.${'S'.repeat(digits)}` : 'HH:MM:SS';
}

/** Returns milliseconds, or null if the typed time is incomplete. */
export function parseRaceTimeInput(text: unknown, timekeeping: Timekeeping): number | null {
  const digits = timekeepingFractionDigits(timekeeping);
  const fractionPart = digits > 0 ? `(?:\\.(\\d{1,${digits}}))?` : '';
  const pattern = new RegExp(`^(\\d{2}):([0-5]\\d):([0-5]\\d)${fractionPart}$`);
  const found = typeof text === 'string' ? pattern.exec(text.trim()) : null;
  if (!found) return null;

  const [, hours, minutes, seconds, fraction = ''] = found;
  const wholeSeconds = (Number(hours) * 60 + Number(minutes)) * 60 + Number(seconds);
  return wholeSeconds * 1000 + Number(fraction.padEnd(3, '0'));
}

/** Digits beyond the race's precision are cut off, not rounded. */
export function formatRaceTimeInput(millis: unknown, timekeeping: Timekeeping): string {
  if (typeof millis !== 'number' || !Number.isFinite(millis) || millis < 0) return '';
  const seconds = Math.floor(millis / 1000);
  const hours = Math.min(99, Math.floor(seconds / 3600));
  const clock = [hours, Math.floor((seconds % 3600) / 60), seconds % 60];
  const text = clock.map((part) => twoDigits(part)).join(':');

  const digits = timekeepingFractionDigits(timekeeping);
  const fraction = String(Math.floor(millis) % 1000).padStart(3, '0');
  return digits > 0 ? `${text}.${fraction.slice(0, digits)}` : text;
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}

/** Inserts the separators while the operator types. Does not validate. */
export function maskRaceTimeInput(text: string, timekeeping: Timekeeping): string {
  const digits = timekeepingFractionDigits(timekeeping);
  const [beforePoint = '', ...afterPoint] = digits > 0 ? text.split('.') : [text];
  const hasPoint = afterPoint.length > 0;
  const typed = beforePoint.replace(/\D/g, '');
  const fraction = hasPoint ? afterPoint.join('').replace(/\D/g, '') : typed.slice(6);

  const clock =
    typed
      .slice(0, 6)
      .match(/\d{1,2}/g)
      ?.join(':') ?? '';
  const shownFraction = fraction.slice(0, digits);
  return hasPoint || shownFraction ? `${clock}.${shownFraction}` : clock;
}
