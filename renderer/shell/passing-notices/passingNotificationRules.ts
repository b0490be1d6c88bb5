import type { EventConfiguration, Passing } from '../../domain/generated/records';
import { DEVICE_TOKEN } from '../../domain/rules/domainConstants';
import type { PassingStatus } from '../../domain/rules/statuses';
import { isTruthyFlag } from '../../domain/stores/rendererPerformance';

type NotificationSettings = Pick<EventConfiguration, 'checkpoints' | 'notifications'>;

const FLAG_OF_FAMILY = {
  valid: 'valid_passings',
  bounced: 'bounced_passings',
  orphan: 'orphan_passings',
  eotr: 'eotr_passings',
} as const;
type Family = keyof typeof FLAG_OF_FAMILY;

/** A status without a family never causes a notice. */
const familyOfStatus: Record<PassingStatus, Family | null> = {
  VALID: 'valid',
  VALIDATED_BY_POLICY: 'valid',
  SYNTHETIC_START_CREATED: 'valid',
  TIME_INVALID: 'bounced',
  BOUNCED_BY_DEVICE: 'bounced',
  BOUNCED_BY_CHECKPOINT: 'bounced',
  BLOCKED_MISSING_START: 'bounced',
  AFTER_CUTOFF: 'bounced',
  WRONG_RACE: 'orphan',
  NO_RACE: 'orphan',
  ORPHAN: 'orphan',
  DEVICE_CLOSED: 'eotr',
  RACE_CLOSED: 'eotr',
  CHECKPOINT_CLOSED: 'eotr',
  EOTR: 'eotr',
  VALIDATED_BY_USER: null,
  INVALIDATED_BY_USER: null,
  INVALIDATED_BY_POLICY: null,
  RE_PROCESSED: null,
  ASSIGNED: null,
  TIME_VALID: null,
};

function familyOf({ status }: Passing): Family | null {
  return (familyOfStatus as Record<string, Family | null | undefined>)[status ?? ''] ?? null;
}

/** The reason begins with "approved." or "filtered.". */
export function notificationReason(passing: Passing, settings: NotificationSettings | null): string {
  if (!settings) return 'filtered.missingEventConfig';

  const family = familyOf(passing);
  if (family && isRejectedTypedBib(passing)) return `approved.${family}`;

  const checkpoint = settings.checkpoints?.find(
    (candidate) => candidate?.checkpoint_token === passing.checkpoint_token,
  );
  if (checkpoint && !isTruthyFlag(checkpoint.show_notifications)) return 'filtered.checkpointDisabled';

  if (!family) return 'filtered.unknownStatus';
  const isWanted = isTruthyFlag(settings.notifications?.[FLAG_OF_FAMILY[family]]);
  return isWanted ? `approved.${family}` : `filtered.${family}Disabled`;
}

/** A typed bib that does not count always causes a notice, because the entry field is cleared as usual. */
function isRejectedTypedBib(passing: Passing): boolean {
  return passing.device_token === DEVICE_TOKEN.MANUAL && familyOf(passing) !== 'valid';
}

export interface QueuedPassing {
  passing: Passing;
  arrivedAt: number;
}

const BURST_MS = 1000;
const BURST_SIZE = 4;
const MAX_WAIT_MS = 3000;

/**
 * Removes the passings of the next toast from the queue, and returns them. A typed bib that does not count comes first,
 * in a separate toast.
 */
export function takeNextNotice(queue: QueuedPassing[], now: number): Passing[] {
  const take = (from: number, count: number) => queue.splice(from, count).map(({ passing }) => passing);
  const typed = queue.findIndex(({ passing }) => isRejectedTypedBib(passing));
  if (typed >= 0) return take(typed, 1);

  const first = queue[0]?.arrivedAt ?? now;
  // Two or three finishers per second are too few for a summary, but they arrive faster than their toasts disappear.
  if (now - first > MAX_WAIT_MS) return take(0, queue.length);

  const burstEnd = first + BURST_MS;
  const firstLater = queue.findIndex(({ arrivedAt }) => arrivedAt > burstEnd);
  const gathered = firstLater < 0 ? queue.length : firstLater;
  return take(0, gathered >= BURST_SIZE ? gathered : 1);
}

/** The most frequent value comes first. */
export function countByFrequency(values: readonly string[]): [string, number][] {
  const counts = new Map<string, number>();
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return [...counts].sort(([, left], [, right]) => right - left);
}
