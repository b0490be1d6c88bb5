import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { chipKey } from '../../renderer/domain/rules/chipKey';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant, StoredPassing } from '../storage/records';
import { wasOpenAt } from '../storage/switches';
import type { FormerWearer } from '../storage/timingFacts';
import { EARLY_MS, waveStart } from './ownStart';
import type { TimingDraft } from './timingDraft';

/** The fields in which a passing keeps its owner. */
export type Ownership = Pick<
  StoredPassing,
  'participant_token' | 'resolved_via_chip_bib_reference' | 'reference_chip_code'
>;

/** Whose reading it is. A bib means its person, and a chip whoever wore it when it was read. */
export function ownerOf(
  draft: TimingDraft,
  { bib, chip, epc, timestamp }: Pick<StoredPassing, 'bib' | 'chip' | 'epc' | 'timestamp'>,
): Ownership {
  const person = draft.participantByBib(bib);
  const wearer = person ?? wearerAt(draft, chip, timestamp) ?? wearerAt(draft, epc, timestamp);
  const isByTable = !person && wearer && (draft.referenceOfChip(chip) ?? draft.referenceOfChip(epc));
  return {
    participant_token: wearer?.participant_token ?? null,
    resolved_via_chip_bib_reference: isByTable ? true : undefined,
    reference_chip_code: isByTable ? (chip ?? epc ?? undefined) : undefined,
  };
}

/** Now or at any time before. */
export const isWorn = (event: EventStore | TimingDraft, chip: string): boolean =>
  wearerNow(event, chip) !== undefined || event.formerWearersOf(chipKey(chip)).length > 0;

/** By the chip-to-bib table, or else by the participants' own chips, unless the operator has said otherwise since. */
export function wearerNow(
  event: Pick<EventStore, 'participantByBib' | 'participantByChip' | 'referenceOfChip'>,
  chip: string | null | undefined,
): StoredParticipant | undefined {
  const owner = event.participantByChip(chip);
  const bib = event.referenceOfChip(chip)?.bib;
  if (!bib || owner?.chip_taken_from === bib) return owner;
  const bearer = event.participantByBib(bib);
  if (!bearer) return owner;
  return bearer.given_up_chip === chipKey(chip) ? undefined : bearer;
}

/** What the chip read by then stays his. */
export const keptBy = ({ kept_until = '', counted_until = '' }: FormerWearer): string =>
  kept_until > counted_until ? kept_until : counted_until;

interface Wearer {
  /** Undefined: he was deleted. What was his is nobody's. */
  participant: StoredParticipant | undefined;
  /** When he got the chip. */
  since: string;
}

/**
 * Who wore a chip at a time. Chips are given out long before a race, and tables are stored or mended long after its start:
 * so the chip is his who has started last with it, and once his race is closed, his who has got it since.
 */
function wearerAt(
  draft: TimingDraft,
  chip: string | null | undefined,
  timestamp: string,
): StoredParticipant | undefined {
  if (!chip) return undefined;
  const history = draft.formerWearersOf(chip);
  if (history.length === 0) return wearerNow(draft, chip);
  const wearers = wearersOf(draft, chip);
  let first = 0;
  for (const [index, former] of history.entries()) {
    const { participant } = wearers[index]!;
    if (isKept(draft, former, wearers.slice(index), timestamp)) {
      if (participant) return lastOnHisWay(draft, wearers.slice(first, index + 1), timestamp);
      // Who was deleted and is added again still has what he read before he got a spare chip.
      if (!former.replaced_by) return undefined;
    }
    if (!former.replaced_by || timestamp <= former.until) continue;
    if (hadOther(draft, former, wearers.slice(index), timestamp)) return undefined;
    first = index + 1;
  }
  return lastOnHisWay(draft, wearers.slice(first), timestamp);
}

/** Everybody who has worn a chip, the first one first. */
function wearersOf(draft: TimingDraft, chip: string): Wearer[] {
  const wearers: Wearer[] = [];
  let since = '';
  for (const { participant_token, until, back_at } of draft.formerWearersOf(chip)) {
    wearers.push({ participant: draft.participant(participant_token), since });
    since = back_at ?? until;
  }
  const participant = wearerNow(draft, chip);
  return participant ? [...wearers, { participant, since }] : wearers;
}

/** Who went on with another chip has worn this one until then, or until a later race was run with it. */
function isKept(
  draft: TimingDraft,
  former: FormerWearer,
  [wearer, ...others]: readonly Wearer[],
  timestamp: string,
): boolean {
  const { until, counted_until = '', replaced_by } = former;
  const race = draft.race(wearer!.participant?.race_token);
  // Whoever gets it from a table after that race, and is moved there, has run with another one.
  const isOfRace = race && others[0]?.participant?.race_token === race.race_token;
  if (counted_until && isOfRace && timestamp <= until && !wasOpenAt(race, until)) return true;
  if (timestamp > keptBy(former)) return false;
  if (!replaced_by || timestamp <= counted_until) return true;
  return !others.some((other) => isInLaterRace(draft, other, wearer!, timestamp));
}

/**
 * Whether he had not got his own chip back yet: it lay somewhere, if the other one was not given to him by mistake, and
 * nobody of a later race has worn it since.
 */
function hadOther(
  draft: TimingDraft,
  { participant_token, replaced_by, back_at }: FormerWearer,
  [former, ...others]: readonly Wearer[],
  timestamp: string,
): boolean {
  if (!replaced_by || !back_at || timestamp > back_at) return false;
  if (others.some((other) => isInLaterRace(draft, other, former!, timestamp))) return false;
  const wearer = lastOnHisWay(draft, wearersOf(draft, replaced_by), timestamp);
  return wearer?.participant_token === participant_token;
}

function lastOnHisWay(
  draft: TimingDraft,
  wearers: readonly Wearer[],
  timestamp: string,
): StoredParticipant | undefined {
  const runner = wearers.findLast(
    (wearer, index) =>
      isOnHisWay(draft, wearer, timestamp) && !isTooLate(draft, wearer, wearers.slice(0, index), timestamp),
  )?.participant;
  const holding = wearers.findLastIndex(({ since }) => since <= timestamp);
  const holder = wearers[holding]?.participant;
  if (!runner) return holder;
  // While another had it he has worn it only if his race was open, also if he gets it back.
  const first = wearers.findIndex(({ participant }) => participant === runner);
  const race = draft.race(runner.race_token);
  return holding <= first || (race && wasOpenAt(race, timestamp)) ? runner : holder;
}

/** Whether his wave has started, or will so soon that he may be read with it. */
const isOnHisWay = (draft: TimingDraft, { participant }: Wearer, timestamp: string): boolean =>
  (wallClockMillis(timestamp) ?? NaN) >= (startOf(draft, participant) ?? Infinity) - EARLY_MS;

/** Whether another was on his way with the chip in a race that began after the wearer's own. */
const isInLaterRace = (draft: TimingDraft, other: Wearer, wearer: Wearer, timestamp: string): boolean =>
  other.participant?.race_token !== wearer.participant?.race_token &&
  (startOf(draft, other.participant) ?? Infinity) > (startOf(draft, wearer.participant) ?? -Infinity) &&
  isOnHisWay(draft, other, timestamp);

/** Who got the chip when a later race had been run with it has not worn it there; nor has who got it back by then. */
function isTooLate(
  draft: TimingDraft,
  wearer: Wearer,
  before: readonly Wearer[],
  timestamp: string,
): boolean {
  if (wearer.since <= timestamp) return false;
  const isBack = before.some(({ participant }) => participant === wearer.participant);
  return before.some((other) => {
    if (!isInLaterRace(draft, other, wearer, timestamp)) return false;
    const race = draft.race(other.participant?.race_token);
    return isBack || (race && !wasOpenAt(race, wearer.since));
  });
}

/** The start of his wave, in wall-clock milliseconds; null: his race has none yet. */
export function startOf(draft: TimingDraft, participant: StoredParticipant | undefined): number | null {
  const race = draft.race(participant?.race_token);
  return race && participant ? waveStart(race, participant, draft.groupOffsetOf(participant)) : null;
}
