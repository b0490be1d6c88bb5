/** The seconds typed into a penalty or bonus; null while they are no number. */
export function penaltySecondsOf(text: string): number | null {
  const seconds = Number(text);
  return Number.isFinite(seconds) ? seconds : null;
}

/** Tells a penalty or bonus in short; empty without one. */
export function penaltyLabel(seconds: number, reason: string): string {
  if (seconds === 0 && !reason) return '';
  const time = `${seconds > 0 ? '+' : ''}${seconds}s`;
  return [time, reason].filter(Boolean).join(' · ');
}
