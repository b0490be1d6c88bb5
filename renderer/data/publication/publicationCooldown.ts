import type { PublicationKind } from '../../domain/contracts/publicLists';

const COOLDOWN = 30_000;

export interface PublicationTarget {
  eventToken: string | null | undefined;
  /** None for a button that publishes for the whole event. */
  raceToken?: string | null;
  domain: PublicationKind;
}

export function cooldownKey({ eventToken, raceToken, domain }: PublicationTarget): string {
  return ['tvk-publication-action-cooldown', eventToken || 'no-event', domain, raceToken || 'event'].join(
    ':',
  );
}

/** When the cooldown ends, or null without one. */
export function readCooldownEnd(key: string): number | null {
  const stored = localStorage.getItem(key);
  const end = Number(stored);
  return stored && Number.isFinite(end) ? end : null;
}

/** Starts a cooldown that every button of the same target joins, also after a reload. */
export function storeCooldown(key: string, now: number): number {
  const end = now + COOLDOWN;
  localStorage.setItem(key, String(end));
  return end;
}

/** "20s", or from one minute on "2:05". */
export function formatCooldown(milliseconds: number): string {
  const seconds = Math.ceil(milliseconds / 1000);
  if (seconds < 60) return `${seconds}s`;
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
