const NO_GAP = '—';

/** Formats a gap compactly, without its sign: 250ms, 12.3'', 2m 5''. */
export function formatGapCompact(gapMillis: unknown, timekeeping?: string | null): string {
  if (typeof gapMillis !== 'number' || !Number.isFinite(gapMillis)) return NO_GAP;
  if (gapMillis === 0) return "0''";

  const millis = Math.abs(gapMillis);
  if (millis < 1000) return `${Math.round(millis)}ms`;
  if (millis < 60_000) return `${secondsText(millis, timekeeping === 'MILLISECONDS' ? 3 : 1)}''`;
  const wholeMinutes = Math.floor(millis / 60_000);
  const seconds = Math.round((millis - wholeMinutes * 60_000) / 1000);
  return seconds === 60 ? `${wholeMinutes + 1}m 0''` : `${wholeMinutes}m ${seconds}''`;
}

/** Rounds halves up: 12,350 ms becomes 12.4. `toFixed` alone would return 12.3. */
function secondsText(millis: number, decimals: number): string {
  const factor = 10 ** decimals;
  return (Math.round((millis * factor) / 1000) / factor).toFixed(decimals);
}

/** Formats a gap of at least one lap in laps, and a smaller gap as a time. */
export function formatTimeTrialGap(
  gapMillis: unknown,
  gapLaps: unknown,
  timekeeping?: string | null,
): string {
  if (typeof gapLaps === 'number' && gapLaps > 0) return `${gapLaps} L`;
  return typeof gapMillis === 'number' && gapMillis >= 0 ? formatGapCompact(gapMillis, timekeeping) : NO_GAP;
}
