import type { TFunction } from 'i18next';
import type { PassingStatus } from '../../domain/rules/statuses';

const TIME_UNKNOWN = 'Race time unknown';

const explanations: Record<PassingStatus, string> = {
  VALID: TIME_UNKNOWN,
  ASSIGNED: TIME_UNKNOWN,
  TIME_VALID: TIME_UNKNOWN,
  VALIDATED_BY_USER: 'This passing has been validated by a user manually',
  VALIDATED_BY_POLICY:
    'This START passing was validated automatically by race policy. This passing is used for ranking calculations',
  INVALIDATED_BY_USER:
    'This passing has been invalidated by a user manually. This passing is not used for ranking calculations',
  INVALIDATED_BY_POLICY:
    'This START passing was invalidated automatically by race policy because a newer START passing was validated',
  ORPHAN: 'Race time unknown. There is no start time reference for this passing',
  TIME_INVALID: 'Race time is negative. The race has not started yet or does not have a valid start time',
  CHECKPOINT_CLOSED:
    'This passing was captured while the checkpoint was closed. This passing is ignored for ranking calculations',
  BLOCKED_MISSING_START:
    'This passing was captured while the participant was not started. This passing is ignored for ranking calculations',
  RACE_CLOSED:
    'This passing was captured while the race was closed. This passing is ignored for ranking calculations',
  DEVICE_CLOSED:
    'This passing was captured while the device was closed. This passing is ignored for ranking calculations',
  NO_RACE:
    'Race time is unknown. No race is assigned for this participant so there is no start time reference for this passing',
  WRONG_RACE:
    'This passing was captured in a different checkpoint than the ones assigned to the participants race. This passing is not valid for ranking calculations',
  AFTER_CUTOFF:
    'This passing was captured after the race duration limit was reached. This passing is ignored for ranking calculations',
  EOTR: 'End Of The Road. This passing was captured after the last lap for this checkpoint. This passing is ignored for ranking calculations',
  RE_PROCESSED: 'This passing was reprocessed. This passing is ignored for ranking calculations',
  BOUNCED_BY_DEVICE:
    'Passing bounced. This passing is ignnored for ranking calculations due to being captured too soon after a previous valid one',
  BOUNCED_BY_CHECKPOINT:
    'Passing bounced. This passing is ignnored for ranking calculations due to being captured too soon after a previous valid one',
  SYNTHETIC_START_CREATED:
    'A synthetic start time was created for this participant. This passing is valid for ranking calculations',
};

const SYNTHETIC_START_TOO_LATE =
  'A synthetic start time was created for this participant. Passing is valid but the participant has an invalid negative racetime. Check the time discounts for the participant';
const VALID_BUT_NEGATIVE =
  'Passing is valid but the participant has an invalid negative racetime. Check the time discounts for the participant.';

export function passingStatusExplanation(
  status: unknown,
  raceTimeMillis: number | null,
  t: TFunction,
): string {
  return t(explanation(String(status), raceTimeMillis));
}

function explanation(status: string, raceTimeMillis: number | null): string {
  const millis = raceTimeMillis ?? 0;
  if (status === 'SYNTHETIC_START_CREATED' && millis <= 0) return SYNTHETIC_START_TOO_LATE;
  if (status === 'VALID' && millis < 0) return VALID_BUT_NEGATIVE;
  return (explanations as Record<string, string | undefined>)[status] ?? TIME_UNKNOWN;
}
