export function penaltySecondsOf(text: string): number | null {
  const seconds = Number(text);
  return Number.isFinite(seconds) ? seconds : null;
}

/** For example "+30s · Littering". Empty if there is no penalty or bonus. */
export function penaltyLabel(seconds: number, reason: string): string {
  if (seconds === 0 && !reason) return '';
  const time = `${seconds > 0 ? '+' : ''}${seconds}s`;
  return [time, reason].filter(Boolean).join(' · ');
}
