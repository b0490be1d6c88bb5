import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import { bibKey } from '../storage/bibs';
import type { EventStore } from '../storage/eventStore';
import { MAX_WEARERS } from '../storage/ranges';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import type { FormerWearer } from '../storage/timingFacts';
import { wallClockNow } from '../storage/wallClockNow';
import { yieldToReadings } from '../yieldToReadings';
import { isCounted } from './course';
import { hasStarted, isAbsent, ownerOf, startOf, wearerNow } from './readingOwner';
import { TimingDraft } from './timingDraft';

/** Live readings are processed between the steps. */
const STEP_SIZE = 1000;

/** The key of a bib in a set that also contains chips. */
const bibCarrier = (bib: string | null | undefined): string => `#${bibKey(bib)}`;

/**
 * Records the former wearers of all chips that the draft gives to other participants. Returns the chips and bibs whose
 * readings may now have another owner. This includes chips of participants with a new start time.
 */
export function recordWearers(draft: TimingDraft): ReadonlySet<string> {
  const { store } = draft;
  const { chips, bibs } = changedCarriers(draft);
  const given = [...chips].flatMap((chip): GivenChip[] => {
    const [from, to] = [wearerNow(store, chip), wearerNow(draft, chip)];
    if (from?.participant_token === to?.participant_token) return [];
    return [{ chip, from, to, left_to_list: isLeftToList(draft, chip, to) }];
  });
  const until = wallClockNow();
  const others = otherChips(draft, given);
  for (const { chip, from, to, left_to_list } of given) {
    const wearers = [...draft.formerWearersOf(chip)];
    if (from) {
      const { participant_token } = from;
      const other = others.get(participant_token);
      // A participant may wear two chips. They only wear the other one if this one was removed, or if a mistake is
      // corrected: somebody else had one of the two chips before, and the new wearer has already started.
      const hadOtherWearers = [chip, other ?? ''].some((each) => draft.formerWearersOf(each).length > 0);
      const isCorrected = hadOtherWearers && !left_to_list && hasStarted(draft, to, until);
      // The chip was not removed if the table of the next race assigns it to a bib that nobody has yet.
      const isRemoved = !to && !draft.referenceOfChip(chip);
      wearers.push({ participant_token, until, replaced_by: isRemoved || isCorrected ? other : undefined });
    }
    const last = wearers.pop();
    if (!last) continue;
    const isBack = last.participant_token === to?.participant_token;
    if (!isBack) {
      const record = left_to_list ? { ...last, left_to_list } : last;
      wearers.push(to ? handedTo(draft, chip, record, to) : record);
    }
    // Participants who get their own chip back are treated as if they had always worn it, unless they were read with
    // another chip in between.
    else if (hasRunWithOther(draft, last)) wearers.push({ ...last, back_at: until });
    draft.putFormerWearers(chip, wearers);
  }
  for (const chip of chips) confirmWearer(draft, chip);
  for (const chip of recordReplaced(draft, given, until)) chips.add(chip);
  for (const chip of chipsWithNewStarts(draft)) chips.add(chip);
  // Participants who got another chip by mistake keep the later readings of their own chip. Whether it was a mistake
  // depends on who owns the other chip. If that owner changes, the readings of the participant's own chip must
  // therefore be checked, too.
  for (const { chip, wearers } of chips.size > 0 ? store.chipHistories.values() : [])
    if (wearers.some(({ back_at, replaced_by = '' }) => back_at && chips.has(replaced_by))) chips.add(chip);
  return new Set([...chips, ...bibs]);
}

interface GivenChip {
  chip: string;
  from: StoredParticipant | undefined;
  to: StoredParticipant | undefined;
  /** If so, no mistake is corrected, because the list may contain last year's chips. */
  left_to_list: boolean;
}

/** Whether a new table assigns the chip to nobody, so that it goes to the participant who has it in an imported list. */
function isLeftToList(draft: TimingDraft, chip: string, to: StoredParticipant | undefined): boolean {
  if (!to || !draft.changedReferences.has(chip)) return false;
  return to.chip_taken_from === undefined && !draft.participantByBib(draft.referenceOfChip(chip)?.bib);
}

/** Removes the mark `left_to_list` once the table assigns the chip to the participant who has it in the list. */
function confirmWearer(draft: TimingDraft, chip: string): void {
  const wearers = draft.formerWearersOf(chip);
  const last = wearers.at(-1);
  if (!last?.left_to_list) return;
  const assigned = draft.participantByBib(draft.referenceOfChip(chip)?.bib);
  if (assigned && assigned === wearerNow(draft, chip))
    draft.putFormerWearers(chip, wearers.with(-1, { ...last, left_to_list: undefined }));
}

/** Returns, for each participant who lost one of several chips, a chip that they still wear. */
function otherChips(draft: TimingDraft, given: readonly GivenChip[]): ReadonlyMap<string, string> {
  const losers = given.flatMap(({ from }) => from ?? []);
  const others = new Map<string, string>();
  if (losers.length === 0) return others;
  const changed = new Set(given.map(({ chip }) => chip));
  const own = losers.map(({ participant_token }) => draft.participant(participant_token)?.chip);
  const rows = [...draft.store.chipReferences.values()].map(({ chip_code }) => chip_code);
  for (const chip of [...rows, ...own].map(chipKey)) {
    const wearer = changed.has(chip) ? undefined : wearerNow(draft, chip);
    if (wearer) others.set(wearer.participant_token, chip);
  }
  return others;
}

/** Whether the participant was read with the chip that replaced their own, and has since given that chip back. */
function hasRunWithOther(draft: TimingDraft, { participant_token, replaced_by }: FormerWearer): boolean {
  if (!replaced_by || wearerNow(draft, replaced_by)?.participant_token === participant_token) return false;
  return readingsOf(draft, participant_token, replaced_by).length > 0;
}

/** Returns the chips and bibs that were entered or removed, either in the chip-to-bib table or for a participant. */
function changedCarriers({ store, changedParticipants, changedReferences }: TimingDraft) {
  const chips = new Set(changedReferences.keys());
  const bibs = new Set<string>();
  for (const [token, next] of changedParticipants) {
    const old = store.participants.get(token);
    const hasNewChip = chipKey(old?.chip) !== chipKey(next.chip);
    if (!hasNewChip && (old?.bib ?? null) === (next.bib ?? null)) continue;
    for (const { bib, chip } of [old ?? next, next]) {
      bibs.add(bibCarrier(bib));
      if (hasNewChip) chips.add(chipKey(chip));
    }
  }
  chips.delete('');
  for (const { chip_code, bib } of bibs.size > 0 ? store.chipReferences.values() : []) {
    if (bibs.has(bibCarrier(bib))) chips.add(chipKey(chip_code));
  }
  return { chips, bibs };
}

/**
 * Records which chips have been replaced by new ones, and returns the old chips. If nobody has worn the new chip since
 * the participant's start, it is a spare chip, and the participant keeps the readings of the old chip. Otherwise, the
 * participant had the old chip by mistake.
 */
function* recordReplaced(draft: TimingDraft, given: readonly GivenChip[], now: string): Generator<string> {
  const isAssigned = ({ to, left_to_list }: GivenChip) =>
    !left_to_list && draft.store.participants.has(to?.participant_token ?? '');
  const newChips = new Map(given.filter(isAssigned).map((each) => [each.to!.participant_token, each.chip]));
  if (newChips.size === 0) return;
  const spares = spareChips(draft, given);
  const changed = new Set(given.map(({ chip }) => chip));
  for (const [chip, wearers] of draft.chipHistories()) {
    const updated = wearers.map((wearer, index): FormerWearer => {
      const { participant_token, until, replaced_by } = wearer;
      const next = newChips.get(participant_token);
      const isMistaken = changed.has(replaced_by ?? '');
      if (!next || next === chip || (replaced_by && !isMistaken)) return wearer;
      const lastOther = wearers.slice(index + 1).at(-1)?.participant_token;
      const nextWearer = wearerNow(draft, chip) ?? draft.participant(lastOther);
      // The table of the next race may have assigned the chip to somebody else long before, but the participant wore it
      // until now.
      const isOfRace = nextWearer?.race_token === draft.participant(participant_token)?.race_token;
      const kept_until = replaced_by || isOfRace ? until : now;
      if (spares.has(next)) return { ...wearer, replaced_by: next, kept_until };
      return { ...wearer, replaced_by: next, kept_until: isMistaken ? undefined : wearer.kept_until };
    });
    if (updated.every((wearer, index) => wearer === wearers[index])) continue;
    draft.putFormerWearers(chip, updated);
    yield chip;
  }
}

/**
 * Returns the chips that participants get after their start, and that nobody in their race has worn since that start.
 */
function spareChips(draft: TimingDraft, given: readonly GivenChip[]): ReadonlySet<string> {
  const now = wallClockMillis(wallClockNow()) ?? 0;
  const starts = new Map<string, number>();
  for (const { chip, from, to } of given) {
    const start = startOf(draft, to) ?? Infinity;
    const isRival = ({ participant_token, until }: FormerWearer) =>
      draft.participant(participant_token)?.race_token === to?.race_token &&
      (wallClockMillis(until) ?? Infinity) >= start;
    if (!from && start <= now && !draft.store.formerWearersOf(chip).some(isRival)) starts.set(chip, start);
  }
  for (const { chip, epc, timestamp } of readingsBy(draft.store, new Set(starts.keys()))) {
    const code = chip ?? epc ?? '';
    if ((wallClockMillis(timestamp) ?? 0) >= (starts.get(code) ?? Infinity)) starts.delete(code);
  }
  return new Set(starts.keys());
}

/**
 * Returns the record of a chip's last wearer when the chip goes to another participant. If the new wearer must not take
 * readings that already count for the last wearer, the record protects these readings.
 */
function handedTo(draft: TimingDraft, chip: string, last: FormerWearer, to: StoredParticipant): FormerWearer {
  const from = draft.participant(last.participant_token);
  if (!from || mayTakeCounted(draft, from, to)) return last;
  const counted = readingsOf(draft, from.participant_token, chip).filter(({ status }) => isCounted(status));
  const times = counted.map(({ timestamp }) => timestamp).sort();
  return { ...last, counted_until: times.at(-1) };
}

/**
 * Whether readings that already count may move to the chip's next wearer. They may if a mistake is corrected, or if the
 * chip-to-bib table was stored late. They may not if the chip is simply reused in another race: the start time of that
 * race may still be wrong, and nobody must lose results because of it.
 */
function mayTakeCounted(draft: TimingDraft, from: StoredParticipant, to: StoredParticipant): boolean {
  const old = draft.store.participants.get(to.participant_token);
  const isCorrected = old && (old.bib !== to.bib || chipKey(old.chip) !== chipKey(to.chip));
  if (isCorrected) return true;
  if (!draft.race(from.race_token)?.process_passings) return false;
  const startsLater = (startOf(draft, to) ?? 0) > (startOf(draft, from) ?? Infinity);
  return startsLater || (old !== undefined && from.race_token === to.race_token);
}

/**
 * Returns the chips with a former or current wearer who now starts at another time, in another race or not at all, or
 * who starts after all.
 */
function* chipsWithNewStarts(draft: TimingDraft): Generator<string> {
  const { store, changedParticipants, movesStarts } = draft;
  if (store.chipHistories.size === 0) return;
  const before = new TimingDraft(store);
  const tokens = (movesStarts ? store.participants : changedParticipants).keys();
  const hasNewStart = (token: string) => {
    const [old, next] = [before.participant(token), draft.participant(token)];
    if (old?.race_token !== next?.race_token || isAbsent(old) !== isAbsent(next)) return true;
    return startOf(before, old) !== startOf(draft, next);
  };
  const moved = new Set<string | undefined>([...tokens].filter(hasNewStart));
  if (moved.size === 0) return;
  for (const { chip, wearers } of store.chipHistories.values()) {
    const isMoved = ({ participant_token }: FormerWearer) => moved.has(participant_token);
    if (wearers.some(isMoved) || moved.has(wearerNow(draft, chip)?.participant_token)) yield chip;
  }
}

const isBy = ({ chip, epc, bib }: StoredPassing, carriers: ReadonlySet<string>) =>
  carriers.has(chip ?? '') || carriers.has(epc ?? '') || carriers.has(bibCarrier(bib));

function readingsOf({ store }: TimingDraft, participantToken: string, chip: string): StoredPassing[] {
  const carriers = new Set([chip]);
  return [...store.passingsOf(participantToken).values()].filter((passing) => isBy(passing, carriers));
}

/** Returns the readings of these chips and bibs, grouped by participant. */
export function readingsBy(store: EventStore, carriers: ReadonlySet<string>): StoredPassing[] {
  if (carriers.size === 0 || store.passings.size === 0) return [];
  const owners = new Set<string | null>([null]);
  for (const carrier of carriers) {
    owners.add(wearerNow(store, carrier)?.participant_token ?? null);
    for (const { participant_token } of store.formerWearersOf(carrier)) owners.add(participant_token);
  }
  return [...owners].flatMap((owner) =>
    [...store.passingsOf(owner).values()].filter((passing) => isBy(passing, carriers)),
  );
}

/**
 * Converts chip histories of the previous version. That version stored the time of the last counted reading in
 * `kept_until`, and did not mark participants who had given up a chip. The conversion also runs for copies of current
 * events, but does not change them.
 */
function convertHistories(store: EventStore): void {
  const histories = [...store.chipHistories.values()];
  const chipHistories = histories.map(({ chip, wearers }) => ({
    chip,
    wearers: wearers.map((wearer) => {
      const { kept_until, ...others } = wearer;
      const isLeftByTable = kept_until && kept_until < wearer.until && !wearer.replaced_by;
      return isLeftByTable ? { ...others, counted_until: kept_until } : wearer;
    }),
  }));
  const participants = histories.flatMap(({ chip, wearers }) => {
    const bearer = store.participantByBib(store.referenceOfChip(chip)?.bib);
    const last = wearers.at(-1);
    const isGivenUp = bearer?.participant_token === last?.participant_token && last?.replaced_by;
    return bearer && isGivenUp === chipKey(bearer.chip) ? { ...bearer, given_up_chip: chip } : [];
  });
  if (histories.length > 0) store.save({ put: { chipHistories, participants } });
}

/**
 * Creates the chip histories of an event from an older version that had none. If a participant has counted readings of
 * a chip that now belongs to somebody else, they wore the chip until the last of these readings. If they got the
 * readings through a swap of times, they wore the chip until the swap.
 */
export async function createChipHistories(store: EventStore): Promise<void> {
  convertHistories(store);
  const draft = new TimingDraft(store);
  const now = wallClockNow();
  const histories = new Map<string, Map<string, FormerWearer>>();
  /** By participant token. */
  const firstReads = new Map<string, string | undefined>();
  let count = 0;
  for (const passing of store.passings.values() as Iterable<StoredPassing & FormerFacts>) {
    if (++count % STEP_SIZE === 0) await yieldToReadings();
    const { participant_token, bib, chip, epc, status, timestamp, owner_fixed_at } = passing;
    const code = chip ?? epc;
    if (!participant_token || bib || !code || !isCounted(status)) continue;
    const owner = ownerOf(draft, passing).participant_token;
    // If nobody wears this chip now, its late readings still belong to the participant who lost it.
    const replaced_by = owner ? undefined : chipKey(store.participants.get(participant_token)?.chip);
    // If the chip's history already contains the participant, the current rules can decide.
    const isKnown = store.formerWearersOf(code).some((each) => each.participant_token === participant_token);
    if (owner === participant_token || replaced_by === '' || isKnown) continue;
    const wearers = histories.get(code) ?? new Map<string, FormerWearer>();
    histories.set(code, wearers);
    const known = wearers.get(participant_token);
    if (known && (owner_fixed_at ?? timestamp) <= keptUntil(known)) continue;
    if (replaced_by && !firstReads.has(participant_token))
      firstReads.set(participant_token, firstReadBy(store, participant_token, replaced_by));
    const until = owner_fixed_at ?? (replaced_by && firstReads.get(participant_token)) ?? now;
    const kept = owner_fixed_at ? { kept_until: owner_fixed_at } : { counted_until: timestamp };
    wearers.set(participant_token, { participant_token, until, replaced_by, ...kept });
  }
  const chipHistories = [...histories].map(([chip, former]) => {
    const wearers = [...former.values()].reduce(withWearer, store.formerWearersOf(chip));
    return { chip, wearers: wearers.slice(-MAX_WEARERS) };
  });
  if (chipHistories.length > 0) store.save({ put: { chipHistories } });
}

const keptUntil = ({ kept_until = '', counted_until = '' }: FormerWearer): string =>
  kept_until > counted_until ? kept_until : counted_until;

/**
 * Wearers are sorted by the time until which they keep readings. This order prevents later wearers from taking the
 * readings of earlier ones.
 */
function withWearer(history: readonly FormerWearer[], wearer: FormerWearer): readonly FormerWearer[] {
  const next = history.findIndex((other) => keptUntil(other) > keptUntil(wearer));
  return history.toSpliced(next < 0 ? history.length : next, 0, wearer);
}

function firstReadBy(store: EventStore, participantToken: string, chip: string): string | undefined {
  const readings = [...store.passingsOf(participantToken).values()].filter((each) => each.chip === chip);
  return readings.map(({ timestamp }) => timestamp).sort()[0];
}

/** Fields that the previous version stored with readings. */
interface FormerFacts {
  owner_fixed_at?: string;
}
