/** Returns hh:mm:ss, with any number of hours. */
export function formatSignedHms(millis: unknown): string {
  if (millis == null) return '';
  const value = Number(millis);
  if (!Number.isFinite(value)) return '';

  const whole = Math.floor(value);
  const seconds = Math.floor(Math.abs(whole) / 1000);
  const groups = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60];
  return `${whole < 0 ? '-' : ''}${groups.map((group) => String(group).padStart(2, '0')).join(':')}`;
}
