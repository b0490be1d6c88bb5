import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { carrierOf, isTyped } from '../storage/readingIndex';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { CROSSING_MS } from './crossings';
import { choiceOfStored } from './gates';
import { ownStart } from './ownStart';
import type { TimingDraft } from './timingDraft';

export interface Owner {
  participant: StoredParticipant | undefined;
  resolved_via_chip_bib_reference?: boolean;
  reference_chip_code?: string;
}

/** The fields in which a passing keeps its owner. */
type Ownership = Pick<
  StoredPassing,
  'participant_token' | 'resolved_via_chip_bib_reference' | 'reference_chip_code' | 'has_fixed_owner'
>;

export const ownership = (owner: Owner): Ownership => ({
  participant_token: owner.participant?.participant_token ?? null,
  resolved_via_chip_bib_reference: owner.resolved_via_chip_bib_reference,
  reference_chip_code: owner.reference_chip_code,
});

type Read = Pick<
  StoredPassing,
  'timestamp' | 'bib' | 'chip' | 'epc' | 'device_token' | 'checkpoint_token' | 'checkpoint_choice'
>;

const timeOf = ({ timestamp }: Pick<StoredPassing, 'timestamp'>) => wallClockMillis(timestamp) ?? NaN;

/** Whose reading it is: by bib, by the chip-to-bib table, then by the participant's own chip. */
export function ownerOf(
  draft: TimingDraft,
  { bib, chip, epc }: Pick<StoredPassing, 'bib' | 'chip' | 'epc'>,
): Owner {
  const named = draft.participantByBib(bib);
  if (named) return { participant: named };
  const reference = draft.store.referenceOfChip(chip) ?? draft.store.referenceOfChip(epc);
  const participant = draft.participantByBib(reference?.bib);
  if (!participant) return { participant: draft.participantByChip(chip) ?? draft.participantByChip(epc) };
  return {
    participant,
    resolved_via_chip_bib_reference: true,
    reference_chip_code: chip ?? epc ?? undefined,
  };
}

/** Whether two readings of one chip are of the same crossing, whichever readers made them. */
export function isSameCrossing(a: Read, b: Read): boolean {
  if (isTyped(a) || isTyped(b) || Math.abs(timeOf(a) - timeOf(b)) > CROSSING_MS) return false;
  const places = choiceOfStored(b);
  return (choiceOfStored(a) ?? []).some((place) => places?.includes(place));
}

/**
 * Chips are used again in the next race. What was read before its start stays with the one who wore the chip then, or
 * he would lose his result.
 */
export function isOfEarlierRace(draft: TimingDraft, passing: StoredPassing, { participant }: Owner): boolean {
  if (!passing.participant_token || !participant || participant.race_token === passing.race_token)
    return false;
  return !hasStarted(draft, participant, timeOf(passing));
}

function hasStarted(draft: TimingDraft, participant: StoredParticipant | undefined, at: number): boolean {
  const race = draft.race(participant?.race_token);
  const start = race && participant ? ownStart(race, participant) : null;
  return start !== null && at >= start;
}

/**
 * The owner of a new reading, which may come long after its time. Where its chip has changed hands since, the chip's other
 * readings tell who wore it then: whoever raced at that time, if it serves in a later race by now; and if it was replaced,
 * its last wearer until he was read by the new one.
 */
export function ownerAtTime(draft: TimingDraft, read: Read): Ownership {
  const owner = ownerOf(draft, read);
  const at = timeOf(read);
  const others = read.bib ? [] : draft.store.wearersOf(carrierOf(read));
  const isKnown = others.every((token) => token === owner.participant?.participant_token);
  if (isKnown || hasStarted(draft, owner.participant, at)) return ownership(owner);

  const worn = others.flatMap((token) => {
    const participant = draft.participant(token);
    const passings = draft.passingsOf(token).filter((passing) => !isTyped(passing));
    const isOther = (passing: StoredPassing) => carrierOf(passing) !== carrierOf(read);
    const isReplaced = passings.some((passing) => isOther(passing) && timeOf(passing) <= at);
    const hasChip = owner.participant !== undefined || Boolean(participant?.chip);
    const isWearer = hasChip && !isReplaced && hasStarted(draft, participant, at);
    return isWearer ? passings.filter((passing) => !isOther(passing)) : [];
  });
  const distance = (passing: StoredPassing) => Math.abs(timeOf(passing) - at);
  return worn.sort((a, b) => distance(a) - distance(b))[0] ?? ownership(owner);
}
