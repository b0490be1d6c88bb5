import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import { carrierOf, isTyped } from '../storage/readingIndex';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { bounceMillis } from './crossings';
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

/** What a reading was made by. A list of bibs stands for the chips that their wearers carry. */
function carriersOf(read: Read, participant: StoredParticipant | undefined): string[] {
  const chip = read.bib ? chipKey(participant?.chip) : '';
  return chip ? [carrierOf(read), chip] : [carrierOf(read)];
}

/**
 * The owner of a new reading, which may come long after its time. Where readings of its chip have gone to others since, by
 * a swap or a mended table, it follows those of its crossing. Where the chip itself has, they tell who wore it then.
 */
export function ownerAtTime(draft: TimingDraft, read: Read): Ownership {
  const owner = ownerOf(draft, read);
  const { participant } = owner;
  const carriers = carriersOf(read, participant);
  const wearers = carriers.flatMap((carrier) => draft.store.wearersOf(carrier));
  const isOwn = (token: string | null) => token === participant?.participant_token;
  if (isTyped(read) || wearers.every(isOwn)) return ownership(owner);

  const at = timeOf(read);
  const distance = (passing: StoredPassing) => Math.abs(timeOf(passing) - at);
  const isWorn = (passing: StoredPassing) =>
    carriers.includes(carrierOf(passing)) &&
    !isTyped(passing) &&
    passing.status !== PASSING_STATUS.RE_PROCESSED;
  const worn = [...new Set(wearers)].flatMap((token) => draft.passingsOf(token)).filter(isWorn);
  worn.sort((a, b) => distance(a) - distance(b));
  const ofCrossing = worn.find((passing) => distance(passing) < bounceAtPlaceOf(draft, read, passing));
  if (ofCrossing) return ofCrossing;
  if (read.bib || hasStarted(draft, participant, at)) return ownership(owner);
  return (
    worn.find((passing) => !isOwn(passing.participant_token) && woreChip(draft, passing, read)) ??
    ownership(owner)
  );
}

/** Of the checkpoint that both serve; 0 without one. */
function bounceAtPlaceOf(draft: TimingDraft, read: Read, passing: StoredPassing): number {
  const place = choiceOfStored(read)?.find((token) => choiceOfStored(passing)?.includes(token));
  return place === undefined ? 0 : bounceMillis(draft.checkpoints.get(place));
}

/**
 * Whether the owner of a passing still wore its chip at the time of a reading: he was racing, and if the chip was replaced,
 * he had not been read by the new one.
 */
function woreChip(draft: TimingDraft, { participant_token }: StoredPassing, read: Read): boolean {
  const participant = draft.participant(participant_token);
  const at = timeOf(read);
  const isOfOther = (passing: StoredPassing) => !isTyped(passing) && carrierOf(passing) !== carrierOf(read);
  const isReplaced = draft
    .passingsOf(participant_token!)
    .some((passing) => isOfOther(passing) && timeOf(passing) <= at);
  // Who has no chip at all was not given another one: his was taken from him.
  const isTaken = !participant?.chip && !draft.participantByChip(read.chip ?? read.epc);
  return !isReplaced && !isTaken && hasStarted(draft, participant, at);
}
