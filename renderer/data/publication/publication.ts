import type { PublicationKind } from '../../domain/contracts/publicLists';
import { settings } from '../../settings';

/** Which kinds of data are published automatically after each change. */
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

/** Turning the main switch on selects the default kinds if no kind is selected. */
export function switchAutoPublication(
  current: PublicationAutoUpdate,
  enabled: boolean,
): PublicationAutoUpdate {
  if (!enabled || hasAnyPublication(current)) return { ...current, enabled };
  return { enabled, participants: true, results: true, progress: false };
}

/** Turning off the last kind also turns off automatic publication. */
export function switchPublicationKind(
  current: PublicationAutoUpdate,
  kind: PublicationKind,
  on: boolean,
): PublicationAutoUpdate {
  const next = { ...current, [kind]: on };
  return { ...next, enabled: hasAnyPublication(next) };
}

export function publicEventUrl(slug: string | null | undefined, base = settings.publicEventsUrl): string {
  if (!slug || !base) return '';
  return `${base.replace(/\/+$/, '')}/event/${encodeURIComponent(slug)}`;
}

/** Expects a path such as "/event/…". */
export function cloudAccountUrl(path: string): string {
  return settings.cloudAccountUrl.replace(/\/+$/, '') + path;
}
