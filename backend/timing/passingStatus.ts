import { PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import type { TimingDraft } from './timingDraft';

/** The number of the operator's next word on a participant's passings. */
export function nextValidation(store: EventStore, participantToken: string | null): number {
  let latest = 0;
  for (const { validation = 0 } of participantToken ? store.passingsOf(participantToken).values() : [])
    latest = Math.max(latest, validation);
  return latest + 1;
}

/** The operator says that passings count, all with one word. */
export function validatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  if (passings.every(isReplacedStart))
    throw new Refusal('A start that was read counts in place of this one. Invalidate that one first.');
  const validations = new Map<string | null, number>();
  for (const passing of passings) {
    const { participant_token: owner } = passing;
    const validation = validations.get(owner) ?? nextValidation(draft.store, owner);
    validations.set(owner, validation);
    // A start that was made for a participant carries his group's time difference only as what it is.
    if (passing.type === PASSING_TYPE.SYSTEM) draft.putPassing({ ...passing, status: '' });
    else draft.putPassing({ ...passing, status: PASSING_STATUS.VALIDATED_BY_USER, validation });
  }
}

export function invalidatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  for (const passing of passings)
    draft.putPassing({ ...passing, status: PASSING_STATUS.INVALIDATED_BY_USER, validation: undefined });
}

const isReplacedStart = ({ type, status }: StoredPassing) =>
  type === PASSING_TYPE.SYSTEM && status === PASSING_STATUS.INVALIDATED_BY_POLICY;
