import { PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { isCounted } from './course';
import { passingsOfCrossing } from './crossings';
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
    else draft.putPassing({ ...undecided(passing), status: PASSING_STATUS.VALIDATED_BY_USER, validation });
  }
}

/** Takes their crossings away, whoever else has read them. Where another reading of one counts, that stays. */
export function invalidatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  const [newest] = draft.store.newestPassings();
  const stays = (other: StoredPassing) => isCounted(other.status) && !passings.includes(other);
  const crossingOf = (passing: StoredPassing) =>
    passing.participant_token ? passingsOfCrossing(draft.passingsOf(passing.participant_token), passing) : [];
  const refused = passings.map((passing) => ({
    ...undecided(passing),
    status: PASSING_STATUS.INVALIDATED_BY_USER,
    crossing_refused_at: crossingOf(passing).some(stays) ? undefined : newest?.passing_token,
  }));
  for (const passing of refused) draft.putPassing(passing);
}

/** A passing without what the operator has said of it. */
export const undecided = (passing: StoredPassing): StoredPassing => ({
  ...passing,
  validation: undefined,
  crossing_refused_at: undefined,
});

const isReplacedStart = ({ type, status }: StoredPassing) =>
  type === PASSING_TYPE.SYSTEM && status === PASSING_STATUS.INVALIDATED_BY_POLICY;
