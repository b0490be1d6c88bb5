import type { PublicationKind } from '../../domain/contracts/publicLists';
import { settings } from '../../settings';

/** Which kinds the backend publishes again by itself after changes. */
export type PublicationAutoUpdate = Record<PublicationKind | 'enabled', boolean>;

export type StoredAutoUpdate =
  Partial<Record<keyof PublicationAutoUpdate, boolean | null>> | null | undefined;

export function readAutoPublication(stored: StoredAutoUpdate): PublicationAutoUpdate {
  return {
    enabled: stored?.enabled === true,
    participants: stored?.participants ?? true,
    results: stored?.results ?? true,
    progress: stored?.progress ?? false,
  };
}

export function hasAnyPublication({ participants, results, progress }: PublicationAutoUpdate): boolean {
  return participants || results || progress;
}

/** The settings after the main switch was turned: switching on publishes at least the usual kinds. */
export function switchAutoPublication(
  current: PublicationAutoUpdate,
  enabled: boolean,
): PublicationAutoUpdate {
  if (!enabled || hasAnyPublication(current)) return { ...current, enabled };
  return { enabled, participants: true, results: true, progress: false };
}

/** The settings after one kind was switched: without any kind there is nothing to publish by itself. */
export function switchPublicationKind(
  current: PublicationAutoUpdate,
  kind: PublicationKind,
  on: boolean,
): PublicationAutoUpdate {
  const next = { ...current, [kind]: on };
  return { ...next, enabled: hasAnyPublication(next) };
}

/** The public link of an event, or "" when there is none. */
export function publicEventUrl(slug: string | null | undefined, base = settings.publicEventsUrl): string {
  if (!slug || !base) return '';
  return `${base.replace(/\/+$/, '')}/event/${encodeURIComponent(slug)}`;
}

/** A page of the operator's cloud account, for a path such as "/event/…". */
export function cloudAccountUrl(path: string): string {
  return settings.cloudAccountUrl.replace(/\/+$/, '') + path;
}
