import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { CHECKPOINT_TYPE, PASSING_STATUS, PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { isTyped } from '../storage/readingIndex';
import type { StoredPassing } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { isSetToNotStarted, isRefusedBeforeStart } from './classifyParticipant';
import { isRecordRefused, isCounted, isDecidedByHand, isValidatedByHand } from './course';
import { readingsWithoutBreak } from './crossings';
import type { TimingDraft } from './timingDraft';

/** The operator's decisions on a participant's passings are numbered in the order in which they were made. */
export function nextValidation(store: EventStore, participantToken: string | null): number {
  let latest = 0;
  for (const { validation = 0 } of participantToken ? store.passingsOf(participantToken).values() : [])
    latest = Math.max(latest, validation);
  return latest + 1;
}

/** Refuses to validate passings if all of them are before the start, because none of them could count. */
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
    // If the start mat is also the finish, the lap shows whether the operator added a start or a finish.
    const isStart = race.checkpoints?.some(
      (entry) =>
        entry.checkpoint_type === CHECKPOINT_TYPE.START &&
        entry.checkpoint_token === checkpoint_token &&
        (lap_by_hand?.lap_id ?? entry.lap_id) === entry.lap_id,
    );
    // A race without a start time has usually not started yet. A reading at another checkpoint, however, shows that the
    // race has started and that its start time will be entered later.
    if (isStart && !race.start_timestamp) return true;
    return isRefusedBeforeStart({ timestamp, validated_at }, race, participant);
  };
  if (passings.every(isTooEarly))
    throw new Refusal('A passing before the start counts only in a classical race that has started.');
}

/** Validates all the passings in one operator decision. */
export function validatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  if (passings.every(isReplacedStart))
    throw new Refusal('A start read by a device counts instead of this one. Invalidate that start first.');
  refuseTooEarly(draft, passings);
  const beside = besideCounted(draft, new Set(passings));
  const validations = new Map<string | null, number>();
  const validated_at = wallClockNow();
  for (const passing of passings) {
    const { participant_token: owner } = passing;
    const validation = validations.get(owner) ?? nextValidation(draft.store, owner);
    validations.set(owner, validation);
    const stands_for_other = passing.stands_for_other || beside.has(passing) || undefined;
    const decision = { status: PASSING_STATUS.VALIDATED_BY_USER, validation, validated_at, stands_for_other };
    // A synthetic start keeps its type, because results add the group's time difference only to synthetic starts.
    const isSyntheticStart = passing.type === PASSING_TYPE.SYSTEM;
    draft.putPassing(isSyntheticStart ? { ...passing, status: '' } : { ...undecided(passing), ...decision });
  }
}

/**
 * Invalidates passings and all other readings of the same crossings, from all readers. In three cases, only the passing
 * itself is invalidated:
 *
 * - Its bib was typed.
 * - It was validated in place of another reading.
 * - Another passing of the crossing counts.
 */
export function invalidatePassings(draft: TimingDraft, passings: readonly StoredPassing[]): void {
  const [newest] = draft.store.newestPassings();
  const beside = besideCounted(draft, new Set(passings));
  for (const passing of passings) {
    const isInvalidatedAlone = isTyped(passing) || passing.stands_for_other || beside.has(passing);
    draft.putPassing({
      ...undecided(passing),
      status: PASSING_STATUS.INVALIDATED_BY_USER,
      crossing_refused_at: isInvalidatedAlone ? undefined : newest?.passing_token,
    });
  }
}

/** Returns those chosen passings that belong to a crossing in which another passing counts. */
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
 * Transfers the operator's decisions to other passings of the same crossings. Call this before passings are deleted. If
 * the operator deletes a passing to undo its validation, only invalidations are transferred.
 */
export function transferDecisions(
  draft: TimingDraft,
  leaving: ReadonlySet<StoredPassing>,
  undoesValidations = false,
): void {
  const isHeld = (passing: StoredPassing) =>
    Boolean(passing.crossing_refused_at) ||
    (!undoesValidations && isValidatedByHand(passing) && !isTyped(passing));
  const held = new Set([...leaving].filter(isHeld));
  for (const owner of new Set([...held].map(({ participant_token }) => participant_token))) {
    for (const passings of owner ? passingsWithoutBreak(draft.passingsOf(owner)) : []) {
      const decided = passings.find((passing) => held.has(passing));
      const left = passings.filter((passing) => !leaving.has(passing));
      const successor = left.find((passing) => !isTyped(passing) && !isRecordRefused(passing.status));
      if (!decided || !successor || left.some(isDecidedByHand)) continue;
      const { status, validation, validated_at, lap_by_hand, crossing_refused_at } = decided;
      const decision = { status, validation, validated_at, lap_by_hand, crossing_refused_at };
      draft.putPassing({ ...successor, ...decision });
    }
  }

  // Participants who were set to "not started" must keep this status when passings are deleted, even if a remaining
  // passing was stored after the status was set.
  const [newest] = draft.store.newestPassings();
  for (const owner of new Set([...leaving].map(({ participant_token }) => participant_token))) {
    const participant = draft.participant(owner);
    if (participant && isSetToNotStarted(participant))
      draft.putParticipant({ ...participant, not_started_since: newest?.passing_token });
  }
}

export const undecided = (passing: StoredPassing): StoredPassing => ({
  ...passing,
  validation: undefined,
  validated_at: undefined,
  stands_for_other: undefined,
  crossing_refused_at: undefined,
});

const isReplacedStart = ({ type, status }: StoredPassing) =>
  type === PASSING_TYPE.SYSTEM && status === PASSING_STATUS.INVALIDATED_BY_POLICY;
