import type { EventConfiguration, Passing } from '../../domain/generated/records';
import { DEVICE_TOKEN } from '../../domain/rules/domainConstants';
import { isTruthyFlag } from '../../domain/stores/rendererPerformance';

type NotificationSettings = Pick<EventConfiguration, 'checkpoints' | 'notifications'>;

const FAMILIES = [
  {
    name: 'valid',
    flag: 'valid_passings',
    statuses: ['VALID', 'VALIDATED_BY_POLICY', 'SYNTHETIC_START_CREATED'],
  },
  {
    name: 'bounced',
    flag: 'bounced_passings',
    statuses: [
      'TIME_INVALID',
      'BOUNCED_BY_DEVICE',
      'BOUNCED_BY_CHECKPOINT',
      'BLOCKED_MISSING_START',
      'AFTER_CUTOFF',
    ],
  },
  { name: 'orphan', flag: 'orphan_passings', statuses: ['WRONG_RACE', 'NO_RACE', 'ORPHAN'] },
  {
    name: 'eotr',
    flag: 'eotr_passings',
    statuses: ['DEVICE_CLOSED', 'RACE_CLOSED', 'CHECKPOINT_CLOSED', 'EOTR'],
  },
] as const;

const familyOfStatus = new Map<string, (typeof FAMILIES)[number]>(
  FAMILIES.flatMap((family) => family.statuses.map((status) => [status, family] as const)),
);

/** Does the operator want to hear of this passing? The answer is its reason, "approved." or "filtered." first. */
export function notificationReason(passing: Passing, settings: NotificationSettings | null): string {
  if (!settings) return 'filtered.missingEventConfig';

  const family = familyOfStatus.get(passing.status ?? '');
  if (family && isTypedInVain(passing)) return `approved.${family.name}`;

  const checkpoint = settings.checkpoints?.find(
    (candidate) => candidate?.checkpoint_token === passing.checkpoint_token,
  );
  if (checkpoint && !isTruthyFlag(checkpoint.show_notifications)) return 'filtered.checkpointDisabled';

  if (!family) return 'filtered.unknownStatus';
  const isWanted = isTruthyFlag(settings.notifications?.[family.flag]);
  return isWanted ? `approved.${family.name}` : `filtered.${family.name}Disabled`;
}

/** The field empties as after a success: only the notice tells that a typed bib does not count. */
function isTypedInVain({ device_token, status }: Passing): boolean {
  return device_token === DEVICE_TOKEN.MANUAL && familyOfStatus.get(status ?? '')?.name !== 'valid';
}

export interface QueuedPassing {
  passing: Passing;
  arrivedAt: number;
}

const BURST_MS = 1000;
const BURST_SIZE = 4;
const LONGEST_WAIT_MS = 3000;

/**
 * Takes what the next toast shows out of the queue: a burst together, else the first passing alone. A typed bib that
 * does not count goes first and by itself.
 */
export function takeNextNotice(queue: QueuedPassing[], now: number): Passing[] {
  const take = (from: number, count: number) => queue.splice(from, count).map(({ passing }) => passing);
  const typed = queue.findIndex(({ passing }) => isTypedInVain(passing));
  if (typed >= 0) return take(typed, 1);

  const first = queue[0]?.arrivedAt ?? now;
  // Two or three finishers a second make no burst, and yet come faster than their toasts go.
  if (now - first > LONGEST_WAIT_MS) return take(0, queue.length);

  const burstEnd = first + BURST_MS;
  const firstLater = queue.findIndex(({ arrivedAt }) => arrivedAt > burstEnd);
  const gathered = firstLater < 0 ? queue.length : firstLater;
  return take(0, gathered >= BURST_SIZE ? gathered : 1);
}

/** How often each value occurs, the most frequent first. */
export function countByFrequency(values: readonly string[]): [string, number][] {
  const counts = new Map<string, number>();
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return [...counts].sort(([, left], [, right]) => right - left);
}
