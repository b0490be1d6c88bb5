import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { carrierOf, isTyped } from '../storage/readingIndex';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { bounceMillis } from './crossings';
import { choiceOfStored } from './gates';
import { ownStart } from './ownStart';
import type { TimedPassing, TimingDraft } from './timingDraft';

export interface Owner {
  participant: StoredParticipant | undefined;
  resolved_via_chip_bib_reference?: boolean;
  reference_chip_code?: string;
}

/** The fields in which a passing keeps its owner. */
type Ownership = Pick<
  StoredPassing,
  | 'participant_token'
  | 'resolved_via_chip_bib_reference'
  | 'reference_chip_code'
  | 'has_fixed_owner'
  | 'owner_fixed_at'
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
 * a swap or a mended table, it follows those of its crossing, and what was swapped after its time. Where the chip itself
 * has, they tell who wore it then.
 */
export function ownerAtTime(draft: TimingDraft, read: Read): Ownership {
  const owner = ownerOf(draft, read);
  const { participant } = owner;
  const carriers = carriersOf(read, participant);
  const wearers = carriers.flatMap((carrier) => draft.store.wearersOf(carrier));
  const isOwn = (token: string | null) => token === participant?.participant_token;
  if (isTyped(read) || wearers.every(isOwn)) return ownership(owner);

  const at = timeOf(read);
  const worn = carriers.map((carrier) => draft.readingsBy(carrier));
  for (const place of choiceOfStored(read) ?? []) {
    const isThere = (passing: StoredPassing) => choiceOfStored(passing)?.includes(place) ?? false;
    const ofCrossing = nearest(worn, at, isThere, bounceMillis(draft.checkpoints.get(place)));
    if (ofCrossing) return ofCrossing;
  }
  // Chips of one race are used again in the next.
  const wasSwapped = ({ owner_fixed_at = '', race_token }: StoredPassing) =>
    owner_fixed_at > read.timestamp && race_token === participant?.race_token;
  const swapped = read.bib ? undefined : nearest(worn, at, wasSwapped);
  if (swapped) return swapped;
  if (read.bib || hasStarted(draft, participant, at)) return ownership(owner);
  const former = wearers.filter((token) => !isOwn(token) && woreChip(draft, token, read));
  return nearest(worn, at, (passing) => former.includes(passing.participant_token!)) ?? ownership(owner);
}

function nearest(
  worn: readonly (readonly TimedPassing[])[],
  at: number,
  isMeant: (passing: StoredPassing) => boolean,
  within = Infinity,
): StoredPassing | undefined {
  let found: StoredPassing | undefined;
  for (const readings of worn) {
    for (const each of readings) {
      const distance = Math.abs(each.at - at);
      if (distance >= within || !isMeant(each.passing)) continue;
      found = each.passing;
      within = distance;
    }
  }
  return found;
}

/**
 * Whether somebody still wore the chip at the time of a reading: he was racing, and if the chip was replaced, he had not
 * been read by the new one.
 */
function woreChip(draft: TimingDraft, participantToken: string, read: Read): boolean {
  const participant = draft.participant(participantToken);
  const at = timeOf(read);
  const isOfOther = (passing: StoredPassing) => !isTyped(passing) && carrierOf(passing) !== carrierOf(read);
  const isReplaced = draft
    .passingsOf(participantToken)
    .some((passing) => isOfOther(passing) && timeOf(passing) <= at);
  // Who has no chip at all was not given another one: his was taken from him.
  const isTaken = !participant?.chip && !draft.participantByChip(read.chip ?? read.epc);
  return !isReplaced && !isTaken && hasStarted(draft, participant, at);
}
