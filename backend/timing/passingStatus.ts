import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isTyped } from '../storage/readingIndex';
import type { StoredPassing } from '../storage/records';
import { isCounted, isValidatedByHand } from './course';
import { readingsWithoutBreak } from './crossings';
import { choiceOfStored } from './gates';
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

/**
 * Takes their crossings away, whoever else has read them. What the operator himself has typed, or put in place of a
 * reading, goes alone, and so does a reading beside one that counts.
 */
export function invalidatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  const [newest] = draft.store.newestPassings();
  const goesAlone = (passing: StoredPassing) => {
    const { participant_token: owner } = passing;
    const others = owner ? passingsWithoutBreak(draft.passingsOf(owner), passing) : [];
    const isReplaced = ({ status, timestamp }: StoredPassing) =>
      isValidatedByHand(passing) && status === PASSING_STATUS.EOTR && timestamp <= passing.timestamp;
    const stays = (other: StoredPassing) => isCounted(other.status) && !passings.includes(other);
    return isTyped(passing) || others.some((other) => isReplaced(other) || stays(other));
  };
  const refused = passings.map((passing) => ({
    ...undecided(passing),
    status: PASSING_STATUS.INVALIDATED_BY_USER,
    crossing_refused_at: goesAlone(passing) ? undefined : newest?.passing_token,
  }));
  for (const passing of refused) draft.putPassing(passing);
}

function passingsWithoutBreak(passings: readonly StoredPassing[], passing: StoredPassing): StoredPassing[] {
  const readings = passings.map((each) => ({
    passing: each,
    at: wallClockMillis(each.timestamp) ?? NaN,
    places: choiceOfStored(each) ?? [],
  }));
  readings.sort((a, b) => a.at - b.at);
  const index = readings.findIndex((each) => each.passing.passing_token === passing.passing_token);
  return readingsWithoutBreak(readings, index).map((other) => readings[other]!.passing);
}

/** A passing without what the operator has said of it. */
export const undecided = (passing: StoredPassing): StoredPassing => ({
  ...passing,
  validation: undefined,
  crossing_refused_at: undefined,
});

const isReplacedStart = ({ type, status }: StoredPassing) =>
  type === PASSING_TYPE.SYSTEM && status === PASSING_STATUS.INVALIDATED_BY_POLICY;
