import { DEVICE_TOKEN } from '../../domain/rules/domainConstants';
import type { EventConfiguration, Passing } from '../../domain/generated/records';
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
  // The field empties as after a success: only the notice tells that a typed bib does not count.
  const isTyped = passing.device_token === DEVICE_TOKEN.MANUAL;
  if (isTyped && family && family.name !== 'valid') return `approved.${family.name}`;

  const checkpoint = settings.checkpoints?.find(
    (candidate) => candidate?.checkpoint_token === passing.checkpoint_token,
  );
  if (checkpoint && !isTruthyFlag(checkpoint.show_notifications)) return 'filtered.checkpointDisabled';

  if (!family) return 'filtered.unknownStatus';
  const isWanted = isTruthyFlag(settings.notifications?.[family.flag]);
  return isWanted ? `approved.${family.name}` : `filtered.${family.name}Disabled`;
}

export interface QueuedPassing {
  passing: Passing;
  arrivedAt: number;
}

const BURST_MS = 1000;
const BURST_SIZE = 4;

/** Takes what the next toast shows out of the queue: a burst together, else the first passing alone. */
export function takeNextNotice(queue: QueuedPassing[]): Passing[] {
  const burstEnd = (queue[0]?.arrivedAt ?? 0) + BURST_MS;
  const firstLater = queue.findIndex(({ arrivedAt }) => arrivedAt > burstEnd);
  const gathered = firstLater < 0 ? queue.length : firstLater;
  return queue.splice(0, gathered >= BURST_SIZE ? gathered : 1).map(({ passing }) => passing);
}

/** How often each value occurs, the most frequent first. */
export function countByFrequency(values: readonly string[]): [string, number][] {
  const counts = new Map<string, number>();
  for (const value of values) counts.set(value, (counts.get(value) ?? 0) + 1);
  return [...counts].sort(([, left], [, right]) => right - left);
}
