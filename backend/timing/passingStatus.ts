import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { CHECKPOINT_TYPE, PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isTyped } from '../storage/readingIndex';
import type { StoredPassing } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { isHeldBack, liesTooEarly } from './classifyParticipant';
import { isRefusedWhereItStands, isCounted, isDecidedByHand, isValidatedByHand } from './course';
import { readingsWithoutBreak } from './crossings';
import type { TimingDraft } from './timingDraft';

/** The number of the operator's next word on a participant's passings. */
export function nextValidation(store: EventStore, participantToken: string | null): number {
  let latest = 0;
  for (const { validation = 0 } of participantToken ? store.passingsOf(participantToken).values() : [])
    latest = Math.max(latest, validation);
  return latest + 1;
}

/** Tells the operator that they would not count, though he says so. */
export function refuseTooEarly(
  draft: TimingDraft,
  passings: readonly Pick<
    StoredPassing,
    'participant_token' | 'timestamp' | 'checkpoint_token' | 'lap_by_hand'
  >[],
): void {
  const validated_at = wallClockNow();
  const isTooEarly = (passing: (typeof passings)[number]) => {
    const { participant_token, timestamp, checkpoint_token, lap_by_hand } = passing;
    const participant = draft.participant(participant_token);
    const race = draft.race(participant?.race_token);
    if (!participant || !race) return false;
    // The mat may also be the finish: then the lap tells which of the two the operator added.
    const isStart = race.checkpoints?.some(
      (entry) =>
        entry.checkpoint_type === CHECKPOINT_TYPE.START &&
        entry.checkpoint_token === checkpoint_token &&
        (lap_by_hand?.lap_id ?? entry.lap_id) === entry.lap_id,
    );
    // Without a start time the gun is still to come. What was read elsewhere tells that it is only noted late.
    if (isStart && !race.start_timestamp) return true;
    return liesTooEarly({ timestamp, validated_at }, race, participant);
  };
  if (passings.every(isTooEarly))
    throw new Refusal(
      'A passing before the start can only count in a classical race, and only once that has started.',
    );
}

/** The operator says that passings count, all with one word. */
export function validatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  if (passings.every(isReplacedStart))
    throw new Refusal('A start that was read counts in place of this one. Invalidate that one first.');
  refuseTooEarly(draft, passings);
  const beside = besideCounted(draft, new Set(passings));
  const validations = new Map<string | null, number>();
  const validated_at = wallClockNow();
  for (const passing of passings) {
    const { participant_token: owner } = passing;
    const validation = validations.get(owner) ?? nextValidation(draft.store, owner);
    validations.set(owner, validation);
    const stands_for_other = passing.stands_for_other || beside.has(passing) || undefined;
    const word = { status: PASSING_STATUS.VALIDATED_BY_USER, validation, validated_at, stands_for_other };
    // A start that was made for a participant carries his group's time difference only as what it is.
    const isMade = passing.type === PASSING_TYPE.SYSTEM;
    draft.putPassing(isMade ? { ...passing, status: '' } : { ...undecided(passing), ...word });
  }
}

/**
 * Takes their crossings away, whoever else has read them. What the operator himself has typed, or put in place of a
 * reading, leaves the others of its crossing; so does what is chosen beside a passing that counts.
 */
export function invalidatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  const [newest] = draft.store.newestPassings();
  const beside = besideCounted(draft, new Set(passings));
  for (const passing of passings) {
    const goesAlone = isTyped(passing) || passing.stands_for_other || beside.has(passing);
    draft.putPassing({
      ...undecided(passing),
      status: PASSING_STATUS.INVALIDATED_BY_USER,
      crossing_refused_at: goesAlone ? undefined : newest?.passing_token,
    });
  }
}

/** Those passings of whose crossing another one counts. */
function besideCounted(draft: TimingDraft, chosen: ReadonlySet<StoredPassing>): Set<StoredPassing> {
  const found = new Set<StoredPassing>();
  for (const owner of new Set([...chosen].map(({ participant_token }) => participant_token))) {
    for (const passings of owner ? passingsWithoutBreak(draft.passingsOf(owner)) : []) {
      const isBeside = passings.some((passing) => isCounted(passing.status) && !chosen.has(passing));
      for (const passing of isBeside ? passings : []) if (chosen.has(passing)) found.add(passing);
    }
  }
  return found;
}

function passingsWithoutBreak(passings: readonly StoredPassing[]): StoredPassing[][] {
  const readings = passings.map((passing) => ({
    passing,
    at: wallClockMillis(passing.timestamp) ?? NaN,
    places: passing.checkpoint_token ?? [],
  }));
  readings.sort((a, b) => a.at - b.at);
  return readingsWithoutBreak(readings).map((indexes) => indexes.map((index) => readings[index]!.passing));
}

/**
 * Before passings are deleted: what the operator decided about their crossings holds for what is left of them. Who deletes
 * a passing that he has validated takes that back: then only what he took away stays so.
 */
export function handOnDecisions(
  draft: TimingDraft,
  leaving: ReadonlySet<StoredPassing>,
  isValidationTakenBack = false,
): void {
  const isHeld = (passing: StoredPassing) =>
    Boolean(passing.crossing_refused_at) ||
    (!isValidationTakenBack && isValidatedByHand(passing) && !isTyped(passing));
  const held = new Set([...leaving].filter(isHeld));
  for (const owner of new Set([...held].map(({ participant_token }) => participant_token))) {
    for (const passings of owner ? passingsWithoutBreak(draft.passingsOf(owner)) : []) {
      const decided = passings.find((passing) => held.has(passing));
      const left = passings.filter((passing) => !leaving.has(passing));
      const heir = left.find((passing) => !isTyped(passing) && !isRefusedWhereItStands(passing.status));
      if (!decided || !heir || left.some(isDecidedByHand)) continue;
      const { status, validation, validated_at, lap_by_hand, crossing_refused_at } = decided;
      const word = { status, validation, validated_at, lap_by_hand, crossing_refused_at };
      draft.putPassing({ ...heir, ...word });
    }
  }

  // Nobody starts by losing passings, though what is left of a crossing may have come after he was set to not started.
  const [newest] = draft.store.newestPassings();
  for (const owner of new Set([...leaving].map(({ participant_token }) => participant_token))) {
    const participant = draft.participant(owner);
    if (participant && isHeldBack(participant))
      draft.putParticipant({ ...participant, not_started_since: newest?.passing_token });
  }
}

/** A passing without what the operator has said of it. */
export const undecided = (passing: StoredPassing): StoredPassing => ({
  ...passing,
  validation: undefined,
  validated_at: undefined,
  stands_for_other: undefined,
  crossing_refused_at: undefined,
});

const isReplacedStart = ({ type, status }: StoredPassing) =>
  type === PASSING_TYPE.SYSTEM && status === PASSING_STATUS.INVALIDATED_BY_POLICY;
