import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { isOfEarlierRace, ownerOf, ownership, type Owner } from './owners';
import type { TimingDraft } from './timingDraft';

/** Whether readings may be a participant's by what changed about him: see `claimReadings`. */
export const mayOwnMore = (old: StoredParticipant, next: StoredParticipant): boolean =>
  (['bib', 'chip', 'race_token'] as const).some((field) => next[field] !== old[field]);

/**
 * After bibs or chips were given to these participants: moves the readings that are theirs now, by their own chip or by
 * the chip-to-bib table. A reading leaves its participant only when its chip has a new owner, so that replacing a broken
 * chip loses nothing; one that was typed by bib stays where it is.
 */
export function claimReadings(draft: TimingDraft, participants: readonly StoredParticipant[]): void {
  if (participants.length === 0) return;
  const tokens = new Set(participants.map(({ participant_token }) => participant_token));
  const bibs = new Set(participants.map(({ bib }) => bib));
  const referred = [...draft.store.chipReferences.values()].filter(({ bib }) => bib && bibs.has(bib));
  const worn = [...participants.map(({ chip }) => chip), ...referred.map(({ chip_code }) => chip_code)];
  const chips = new Set(worn.map(chipKey).filter(Boolean));
  const carriesNewChip = ({ chip, epc }: StoredPassing) => chips.has(chip ?? '') || chips.has(epc ?? '');

  for (const passing of draft.store.passings.values()) {
    if (passing.has_fixed_owner) continue;
    const mayMove = passing.participant_token === null || (!passing.bib && carriesNewChip(passing));
    if (!mayMove) continue;
    const owner = ownerOf(draft, passing);
    const token = owner.participant?.participant_token;
    const isNew = token !== undefined && token !== passing.participant_token && tokens.has(token);
    if (isNew && (passing.participant_token === null || mayTake(draft, passing, owner))) {
      draft.putPassing({ ...passing, ...ownership(owner) });
    }
  }
}

/**
 * Whether a reading that somebody has may go to the one who owns its chip now. A new table gives chips to the next race:
 * by it nobody takes results of the race before who has just been entered, or only changes his race.
 */
function mayTake(draft: TimingDraft, passing: StoredPassing, owner: Owner): boolean {
  if (isOfEarlierRace(draft, passing, owner)) return false;
  if (!owner.resolved_via_chip_bib_reference) return true;
  const next = owner.participant!;
  const old = draft.store.participants.get(next.participant_token);
  const hasOnlyMoved = old?.race_token && old.bib === next.bib && old.chip === next.chip;
  return !hasOnlyMoved && (Boolean(old?.bib) || next.race_token === passing.race_token);
}

/** A deleted participant's readings stay and belong to nobody; starts that were made for him go. */
export function deleteParticipant(draft: TimingDraft, participantToken: string): void {
  for (const passing of draft.passingsOf(participantToken)) {
    if (passing.type === PASSING_TYPE.SYSTEM) draft.removePassing(passing.passing_token);
    else
      draft.putPassing({
        ...passing,
        participant_token: null,
        has_fixed_owner: undefined,
        owner_fixed_at: undefined,
      });
  }
  draft.removeParticipant(participantToken);
}

/** Bib and chip change hands, and the readings go with them; each stays in his race. */
export function swapBibs(draft: TimingDraft, first: StoredParticipant, second: StoredParticipant): void {
  exchangeReadings(draft, first, second, {});
  draft.putParticipant({ ...first, bib: second.bib, chip: second.chip });
  draft.putParticipant({ ...second, bib: first.bib, chip: first.chip });
}

/** Each gets the other's readings for good; bibs and chips stay. */
export function swapTimes(draft: TimingDraft, first: StoredParticipant, second: StoredParticipant): void {
  exchangeReadings(draft, first, second, { has_fixed_owner: true, owner_fixed_at: wallClockNow() });
}

function exchangeReadings(
  draft: TimingDraft,
  first: StoredParticipant,
  second: StoredParticipant,
  fixed: Pick<StoredPassing, 'has_fixed_owner' | 'owner_fixed_at'>,
) {
  const readings = [first, second].map(({ participant_token }) => draft.passingsOf(participant_token));
  for (const [index, owner] of [second, first].entries()) {
    for (const passing of readings[index] ?? []) {
      const { participant_token } = owner;
      draft.putPassing({ ...passing, participant_token, ...fixed });
    }
  }

  // Who crossed the line with the flag is now the other one.
  const race = draft.race(first.race_token);
  const winner = [first, second].find(({ participant_token }) => participant_token === race?.checkered_by);
  if (!race || !winner || first.race_token !== second.race_token) return;
  const next = winner === first ? second : first;
  draft.putRace({ ...race, checkered_by: next.participant_token });
}
