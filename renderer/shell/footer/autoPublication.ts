import { format, isValid } from 'date-fns';
import type { TFunction } from 'i18next';
import type { GetAutoPublicationStatusQuery } from '../../data/generated/graphql';
import type { StoredAutoUpdate } from '../../data/publication/publication';
import type { PublicationKind } from '../../domain/contracts/publicLists';

type AutoPublicationStatus = NonNullable<GetAutoPublicationStatusQuery['getAutoPublicationStatus']>;
export type AutoPublicationRuntime = NonNullable<AutoPublicationStatus['participants']>;

/** One kind of published data, such as the results. `enabled` means that this data is published automatically. */
export interface AutoPublicationKind {
  key: PublicationKind;
  label: string;
  enabled: boolean;
  runtime: AutoPublicationRuntime | null;
}

export type PublicationTone = 'error' | 'warning' | 'success' | 'default';

export interface AutoPublicationSummary {
  label: string;
  chipLabel: string;
  tone: PublicationTone;
  effect: 'error' | 'busy' | 'queued' | 'attention' | 'success' | 'ready' | 'off';
}

const RECENT = 9000;
const ATTENTION = 5000;

export function autoPublicationKinds(
  settings: StoredAutoUpdate,
  status: AutoPublicationStatus | null | undefined,
  t: TFunction,
): AutoPublicationKind[] {
  const kind = (key: PublicationKind, label: string) => ({
    key,
    label: t(label),
    enabled: settings?.enabled === true && settings[key] === true,
    runtime: status?.[key] ?? null,
  });
  return [kind('participants', 'Participants'), kind('progress', 'Progress'), kind('results', 'Results')];
}

/**
 * Returns the most urgent status of all kinds of data. Ignores errors of data that is published manually, because the
 * operator has already seen them.
 */
export function summarizeAutoPublication(
  kinds: AutoPublicationKind[],
  now: number,
  t: TFunction,
): AutoPublicationSummary {
  if (kinds.some(({ enabled, runtime }) => enabled && runtime?.last_publish_error)) {
    return { label: t('Auto publish error'), chipLabel: t('Error'), tone: 'error', effect: 'error' };
  }

  const busy = kinds.find(({ runtime }) => runtime?.is_publishing || runtime?.has_pending_publication);
  if (busy) {
    const { label } = busy;
    return {
      label: t('Auto publishing {{label}}', { label }),
      chipLabel: t('Publishing {{label}}', { label }),
      tone: 'warning',
      effect: 'busy',
    };
  }

  const queued = kinds.filter(({ enabled, runtime }) => enabled && runtime?.dirty);
  if (queued.length > 0) {
    const countdown = Math.min(...queued.map(({ runtime }) => runtime?.countdown_ms ?? Infinity));
    const time = countdown === Infinity ? t('soon') : formatPublicationCountdown(countdown);
    return {
      label: t('Auto publish {{time}}', { time }),
      chipLabel: time,
      tone: 'warning',
      effect: countdown <= ATTENTION ? 'attention' : 'queued',
    };
  }

  const recent = kinds.find(({ runtime }) => isRecentAutoPublication(runtime, now));
  if (recent) {
    const count = recent.runtime?.auto_publish_count ?? 0;
    return {
      label: t('Auto published #{{count}}', { count }),
      chipLabel: t('Published #{{count}}', { count }),
      tone: 'success',
      effect: 'success',
    };
  }

  if (kinds.some(({ enabled }) => enabled)) {
    const count = kinds.reduce((sum, { runtime }) => sum + (runtime?.auto_publish_count ?? 0), 0);
    return {
      label: t('Auto publish #{{count}}', { count }),
      chipLabel: `#${count}`,
      tone: 'success',
      effect: 'ready',
    };
  }
  return { label: t('Auto publish off'), chipLabel: t('Off'), tone: 'default', effect: 'off' };
}

export function describePublicationRuntime(
  { enabled, runtime }: AutoPublicationKind,
  now: number,
  t: TFunction,
): { label: string; detail: string; tone: PublicationTone } {
  const state = runtime ?? {};
  const automatic = t('Auto #{{count}}', { count: state.auto_publish_count ?? 0 });

  if (state.last_publish_error)
    return { label: t('Error'), detail: t(state.last_publish_error), tone: 'error' };
  if (state.is_publishing) {
    const detail = t(state.current_publish_source || 'In flight');
    return { label: t('Publishing'), detail, tone: 'warning' };
  }
  if (state.has_pending_publication) {
    return { label: t('In flight'), detail: t('Guard active'), tone: 'warning' };
  }
  if (enabled && state.dirty) {
    const duration = state.countdown_ms == null ? null : formatPublicationCountdown(state.countdown_ms);
    const affected = state.affected_count ?? 0;
    return {
      label: duration ? t('Queued {{duration}}', { duration }) : t('Dirty'),
      detail: affected > 0 ? t('{{count}} affected', { count: affected }) : t('Waiting for quiet window'),
      tone: 'warning',
    };
  }
  if (state.dirty) return { label: t('Dirty'), detail: t('Auto off'), tone: 'default' };
  if (isRecentAutoPublication(runtime, now)) {
    return { label: t('Published'), detail: automatic, tone: 'success' };
  }
  if (enabled) return { label: t('Ready'), detail: automatic, tone: 'success' };
  return {
    label: t('Off'),
    detail: t('Manual #{{count}}', { count: state.manual_publish_count ?? 0 }),
    tone: 'default',
  };
}

function isRecentAutoPublication(runtime: AutoPublicationRuntime | null, now: number): boolean {
  if (runtime?.last_publish_source !== 'AUTO' || runtime.last_publish_result !== 'SUCCESS') return false;
  const completedAt = Date.parse(runtime.last_publish_completed_at ?? '');
  return now - completedAt <= RECENT;
}

/** Formats a duration as "1m 5s" or "45s". */
export function formatPublicationCountdown(milliseconds: number | null | undefined): string {
  if (typeof milliseconds !== 'number' || Number.isNaN(milliseconds)) return 'N/A';
  const seconds = Math.max(0, Math.ceil(milliseconds / 1000));
  const minutes = Math.floor(seconds / 60);
  return minutes > 0 ? `${minutes}m ${seconds % 60}s` : `${seconds}s`;
}

export function formatPublicationTime(time: string | null | undefined, t: TFunction): string {
  if (!time) return t('Never');
  const date = new Date(time);
  return isValid(date) ? format(date, 'HH:mm:ss') : time;
}

/** Returns the names of the races without duplicates. A race that is not in the event is shown by its token. */
export function publicationRaceLabels(
  tokens: unknown,
  races: readonly { race_token?: string | null; name?: string | null }[],
): string[] {
  const labels = textList(tokens).map((entry) => {
    const token = entry.trim();
    const race = races.find(({ race_token }) => race_token?.trim() === token);
    return (race?.name || token).trim();
  });
  return [...new Set(labels.filter(Boolean))];
}

export function textList(value: unknown): string[] {
  return Array.isArray(value) ? value.map(String) : [];
}
