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
  const present = wearerNow(draft, chip);
  const history = draft.formerWearersOf(chip);
  if (history.length === 0) return present;
  let wearers: Wearer[] = [];
  let since = '';
  for (const former of history) {
    const { participant_token, until, replaced_by } = former;
    const participant = draft.participant(participant_token);
    wearers.push({ participant, since });
    const isKept = timestamp <= keptBy(former);
    if (isKept && participant) return lastOnHisWay(draft, wearers, timestamp);
    // Who was deleted and is added again still has what he read before he got a spare chip.
    if (isKept && !replaced_by) return undefined;
    if (replaced_by && timestamp > until) wearers = [];
    since = until;
  }
  if (present) wearers.push({ participant: present, since });
  return lastOnHisWay(draft, wearers, timestamp);
}

function lastOnHisWay(
  draft: TimingDraft,
  wearers: readonly Wearer[],
  timestamp: string,
): StoredParticipant | undefined {
  const at = wallClockMillis(timestamp) ?? NaN;
  const startAt = ({ participant }: Wearer) => (startOf(draft, participant) ?? Infinity) - EARLY_MS;
  const isOver = ({ participant }: Wearer, by: Wearer) => {
    const race = draft.race(participant?.race_token);
    return race && race.race_token !== by.participant?.race_token && !wasOpenAt(race, by.since);
  };
  // Who gets a chip when a later race has been run with it has not worn it there, nor has who gets it back by then.
  const isTooLate = (wearer: Wearer, index: number) => {
    if (wearer.since <= timestamp) return false;
    const before = wearers.slice(0, index);
    const isBack = before.some(({ participant }) => participant === wearer.participant);
    const isLater = (other: Wearer) => startAt(other) > startAt(wearer) && startAt(other) <= at;
    return before.some((other) =>
      isLater(other) ? isBack || isOver(other, wearer) : isBack && isOver(other, wearer),
    );
  };
  const started = wearers.findLastIndex(
    (wearer, index) => at >= startAt(wearer) && !isTooLate(wearer, index),
  );
  const holding = wearers.findLastIndex(({ since }) => since <= timestamp);
  const runner = wearers[started]?.participant;
  const holder = wearers[holding]?.participant;
  if (holding <= started) return runner;
  const race = draft.race(runner?.race_token);
  return race && wasOpenAt(race, timestamp) ? runner : holder;
}

/** The start of his wave, in wall-clock milliseconds; null: his race has none yet. */
export function startOf(draft: TimingDraft, participant: StoredParticipant | undefined): number | null {
  const race = draft.race(participant?.race_token);
  return race && participant ? waveStart(race, participant, draft.groupOffsetOf(participant)) : null;
}
