import type { PublicationKind } from '../../domain/contracts/publicLists';

const COOLDOWN_MS = 30_000;

export interface PublicationTarget {
  eventToken: string | null | undefined;
  /** Absent for buttons that publish for the whole event. */
  raceToken?: string | null;
  domain: PublicationKind;
}

export function cooldownKey({ eventToken, raceToken, domain }: PublicationTarget): string {
  return ['tvk-publication-action-cooldown', eventToken || 'no-event', domain, raceToken || 'event'].join(
    ':',
  );
}

export function readCooldownEnd(key: string): number | null {
  const stored = localStorage.getItem(key);
  const end = Number(stored);
  return stored && Number.isFinite(end) ? end : null;
}

/** Applies to all buttons with the same target, even after the page is reloaded. */
export function storeCooldown(key: string, now: number): number {
  const end = now + COOLDOWN_MS;
  localStorage.setItem(key, String(end));
  return end;
}

/** Returns a string such as "20s" or "2:05". */
export function formatCooldown(milliseconds: number): string {
  const seconds = Math.ceil(milliseconds / 1000);
  if (seconds < 60) return `${seconds}s`;
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
