import { chipKey } from '../../renderer/domain/rules/chipKey';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { bibKey } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { recordWearers, readingsBy } from './chipHistories';
import { withSwappedWinner } from './checkeredFlag';
import { isOnlyListed, ownerOf, wearerNow, type Ownership } from './readingOwner';
import { decisionTime } from './raceControl';
import type { TimingDraft } from './timingDraft';

/**
 * Moves readings to their new owners after participants' bibs, chips, races or start times have changed in the draft.
 */
export function moveReadings(draft: TimingDraft): void {
  for (const passing of readingsBy(draft.store, recordWearers(draft))) moveToOwner(draft, passing);
}

/**
 * Returns null if the owner stays the same. Readings with a typed bib keep their owner, and so do readings of a chip
 * that nobody wears.
 */
export function newOwnerOf(draft: TimingDraft, passing: StoredPassing): Ownership | null {
  if (passing.type === PASSING_TYPE.SYSTEM || (passing.bib && passing.participant_token)) return null;
  const owner = ownerOf(draft, passing);
  return owner.participant_token && owner.participant_token !== passing.participant_token ? owner : null;
}

export function moveToOwner(draft: TimingDraft, { passing_token }: StoredPassing): void {
  const passing = draft.passing(passing_token);
  const owner = passing ? newOwnerOf(draft, passing) : null;
  if (passing && owner) draft.putPassing({ ...passing, ...owner });
}

/**
 * Allows the current wearer of a chip to get readings that had already counted for a former wearer. Call this when the
 * operator processes a reading of the chip again.
 */
export function releaseChip(draft: TimingDraft, { chip, epc }: StoredPassing): void {
  for (const code of [chip, epc]) {
    const wearers = code ? draft.formerWearersOf(code) : [];
    if (!code || !wearers.some(({ counted_until }) => counted_until)) continue;
    const released = wearers.map((wearer) => ({ ...wearer, counted_until: undefined }));
    draft.putFormerWearers(code, released);
    for (const reading of readingsBy(draft.store, new Set([code]))) moveToOwner(draft, reading);
  }
}

/** The participant's readings remain, without an owner. */
export function deleteParticipant(draft: TimingDraft, participantToken: string): void {
  for (const passing of draft.passingsOf(participantToken)) {
    if (passing.type === PASSING_TYPE.SYSTEM) draft.removePassing(passing.passing_token);
    else draft.putPassing({ ...passing, participant_token: null });
  }
  draft.removeParticipant(participantToken);
}

const carriersOf = ({ bib, chip, given_up_chip, chip_taken_from }: StoredParticipant) => ({
  bib,
  chip,
  given_up_chip,
  chip_taken_from,
});

/** Swaps bibs and chips together with their readings. Both participants stay in their races. */
export function swapBibs(draft: TimingDraft, first: StoredParticipant, second: StoredParticipant): void {
  exchangeReadings(draft, first, second);
  draft.putParticipant({ ...first, ...carriersOf(second) });
  draft.putParticipant({ ...second, ...carriersOf(first) });
  moveSwappedReadings(draft, first, second);
}

/**
 * Swaps the readings of two participants permanently, but not their bibs and chips. Each participant is therefore
 * recorded as having worn the other's chips until now.
 */
export function swapTimes(draft: TimingDraft, first: StoredParticipant, second: StoredParticipant): void {
  exchangeReadings(draft, first, second);
  const now = wallClockNow();
  const race = draft.race(first.race_token);
  const until = race ? decisionTime(draft, race, now) : now;
  for (const [wearer, other] of [
    [first, second],
    [second, first],
  ] as const) {
    const { participant_token } = other;
    for (const chip of chipsOf(draft.store, wearer)) {
      if (isOnlyListed(draft, chip)) continue;
      const former = { participant_token, until, kept_until: until };
      draft.putFormerWearers(chip, [...draft.formerWearersOf(chip), former]);
    }
  }
  moveSwappedReadings(draft, first, second);
}

/**
 * Determines the owners of all readings of the swapped chips again. A swap may give a wearer a new start time, which
 * also affects everyone who has worn the same chips before.
 */
function moveSwappedReadings(draft: TimingDraft, ...swapped: StoredParticipant[]): void {
  const chips = new Set(swapped.flatMap((each) => [...chipsOf(draft.store, each)]));
  const tokens = swapped.map(({ participant_token }) => participant_token);
  for (const [chip, wearers] of draft.chipHistories())
    if (wearers.some(({ participant_token }) => tokens.includes(participant_token))) chips.add(chip);
  for (const passing of readingsBy(draft.store, chips)) moveToOwner(draft, passing);
}

function chipsOf(store: EventStore, { participant_token, bib, chip }: StoredParticipant): Set<string> {
  const byTable = [...store.chipReferences.values()].filter(
    (reference) => bibKey(reference.bib) === bibKey(bib),
  );
  const chips = [chip, ...byTable.map(({ chip_code }) => chip_code)].map(chipKey).filter(Boolean);
  return new Set(chips.filter((each) => wearerNow(store, each)?.participant_token === participant_token));
}

function exchangeReadings(draft: TimingDraft, first: StoredParticipant, second: StoredParticipant) {
  const others = new Map([
    [first.participant_token, second.participant_token],
    [second.participant_token, first.participant_token],
  ]);
  const readings = [...others].map(([owner, other]) => ({ other, passings: draft.passingsOf(owner) }));
  for (const { other, passings } of readings) {
    for (const passing of passings) draft.putPassing({ ...passing, participant_token: other });
  }
  for (const { chip, wearers } of draft.store.chipHistories.values()) {
    if (!wearers.some(({ participant_token }) => others.has(participant_token))) continue;
    const exchanged = wearers.map((wearer) => ({
      ...wearer,
      participant_token: others.get(wearer.participant_token) ?? wearer.participant_token,
    }));
    draft.putFormerWearers(chip, exchanged);
  }

  const race = first.race_token === second.race_token ? draft.race(first.race_token) : undefined;
  const exchanged = race && withSwappedWinner(race, others);
  if (exchanged) draft.putRace(exchanged);
}
